/// <summary>The weekly league of promoted towns. None is held yet.</summary>
public class GameSparksPromotionLeague : GameSparksItem;
