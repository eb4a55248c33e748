using AzureClient;

/// <summary>The attendance boards. None is running yet.</summary>
public class GameSparksAttendance : GameSparksItem
{
    readonly HashSet<KZMEvent> _checked = [];

    public bool IsPlayingNew() => false;
    public bool IsPlayingReturn() => false;
    public bool IsGetAbleForRenew() => false;
    /// <summary>Today's reward of the board is taken.</summary>
    public bool GetCheck(KZMEvent kind) => _checked.Contains(kind);

    /// <summary>Notes, without a reward, that the player has seen today's notice.</summary>
    public void OnCheck(KZMEvent type) => Send(new LogEventRequest_CHECK_ATTENDANCE2().Set__type((int)type), reply =>
    {
        if (!reply.HasErrors) _checked.Add(type);
    });

    public override void DayRefresh() => _checked.Clear();

    /// <summary>How many rewards of the board are taken.</summary>
    public int GetCount(KZMEvent kind) => 0;
}
