/// <summary>The server's notices of events. There are none.</summary>
public class GameSparksEvents : GameSparksItem
{
    public bool Check(string name) => false;
}
