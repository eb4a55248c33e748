/// <summary>The league of the clans. None is held yet.</summary>
public class GameSparksClansLeague : GameSparksItem;
