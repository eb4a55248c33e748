/// <summary>The list of popular towns. None is kept yet.</summary>
public class GameSparksPopularResort : GameSparksItem;
