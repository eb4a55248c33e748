/// <summary>Who has helped in the town. Nobody can yet.</summary>
public class GameSparksHelper : GameSparksItem;
