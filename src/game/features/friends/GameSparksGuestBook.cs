/// <summary>The town's guest book. Nobody can write in it yet.</summary>
public class GameSparksGuestBook : GameSparksItem;
