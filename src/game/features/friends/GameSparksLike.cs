/// <summary>The likes of towns. None can be given yet.</summary>
public class GameSparksLike : GameSparksItem;
