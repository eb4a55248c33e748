/// <summary>The goods that friends have left to be taken. There are none.</summary>
public class GameSparksTake : GameSparksItem;
