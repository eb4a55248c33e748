/// <summary>Whom the player follows. Nobody can be followed yet.</summary>
public class GameSparksFollow : GameSparksItem;
