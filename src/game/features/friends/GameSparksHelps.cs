/// <summary>Requests for help, asked and given. Nobody can ask yet.</summary>
public class GameSparksHelps : GameSparksItem;
