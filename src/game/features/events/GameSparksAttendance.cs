/// <summary>The attendance boards. None is running yet.</summary>
public class GameSparksAttendance : GameSparksItem
{
    public bool IsPlayingNew() => false;
    public bool IsPlayingReturn() => false;
    public bool IsGetAbleForRenew() => false;
    /// <summary>Today's reward of the board is taken.</summary>
    public bool GetCheck(KZMEvent kind) => false;
    /// <summary>How many rewards of the board are taken.</summary>
    public int GetCount(KZMEvent kind) => 0;
}
