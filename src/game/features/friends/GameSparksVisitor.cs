/// <summary>Who has visited the town. Nobody can yet.</summary>
public class GameSparksVisitor : GameSparksItem;
