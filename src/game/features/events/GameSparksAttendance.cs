using AzureClient;
using static KZMEvent;

/// <summary>
/// The attendance boards: whether today is checked, and how many days are. The back end owns the rewards' days; the caller books a
/// reward and sends its receipt.
/// </summary>
public class GameSparksAttendance : GameSparksItem
{
    /// <summary>How long the board of new players stays. It, the launch's and that of returning players go by the device's days, the others by the server's.</summary>
    const int DaysOfNewBoard = 9;
    const long LongestBoard = AttendanceRules.DaysOfReturn * TimeSpan.SecondsPerDay;

    static readonly KZMEvent[] Kinds = [NEWBE, RETURN, EVENT_1, DAILY, PLAY_TIME, DAY_BUFF, ANNIVERSARY_ATTENDANCE];

    public class INFO(KZMEvent type)
    {
        public readonly KZMEvent type = type;
        public bool is_check;
        public int check_count;
    }

    /// <summary>The board of fourteen days that never ends. A round keeps the player level of its first day.</summary>
    public sealed record RENEW(int index, long time, int rank, int version)
    {
        public const int Days = AttendanceRules.DaysOfBoard, Version = 2;

        public static RENEW First => new(0, 0, RankNow, Version);
        public RENEW Next => index + 1 < Days
            ? this with { index = index + 1, time = Clock.epoch_now }
            : First with { time = Clock.epoch_now };

        static int RankNow =>
            GameDatabase.Instance.attendance_renew_rewards.FindLast(row => row.rank <= UserHelper.GetRank())?.rank ?? 0;
    }

    public readonly List<INFO> infos = [.. Kinds.Select(kind => new INFO(kind))];
    public RENEW? renew;
    /// <summary>Epoch seconds at which the board of a player who came back begins; 0 without one.</summary>
    public long return_time => USER.User.me.achievement.return_time / TimeSpan.MillisecondsPerSecond;

    static SyncTimeControl Clock => SyncTimeControl.Calendar;
    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static long CreateTime => USER.User.me.info.create_time;
    static long DeviceSeconds => TimeControl.GetUtcDate();
    static long DeviceDay(long seconds) => seconds / TimeSpan.SecondsPerDay;
    static long ServerDay(long milliseconds) => milliseconds / TimeSpan.MillisecondsPerDay;

    public bool GetCheck(KZMEvent type) => InfoOf(type)?.is_check ?? false;
    public int GetCount(KZMEvent type) => InfoOf(type)?.check_count ?? 0;
    INFO? InfoOf(KZMEvent type) => infos.Find(info => info.type == type);

    public void Check(KZMEvent type)
    {
        if (InfoOf(type) is not { } info) return;
        info.is_check = true;
        info.check_count++;
    }

    public bool AllObtainReward(KZMEvent type) =>
        type is DAILY or NEWBE or ANNIVERSARY_ATTENDANCE && GetCount(type) >= EventHelper.GetTotalRewardCount(type);

    public bool IsGetAbleForRenew() => renew is { } board && ServerDay(board.time) != ServerDay(Clock.epoch_now);

    public bool IsPlayingNew() => DeviceDay(DeviceSeconds) - DeviceDay(CreateTime) <= Tables.attendance_launch.day;

    /// <summary>The days that are left on the board of new players; negative once it is over.</summary>
    public int GetEndNew() => (int)(DeviceDay(CreateTime) - DeviceDay(DeviceSeconds)) + DaysOfNewBoard;

    public string GetLeftTime() => UntilDay(DeviceDay(CreateTime) + DaysOfNewBoard + 1);

    public string GetLeftTimeOfReturn() => UntilDay(DeviceDay(return_time) + AttendanceRules.DaysOfReturn);

    /// <summary>A board goes with the end of its last day, however late on the first it began. More is left only by a date that stands wrong.</summary>
    static string UntilDay(long day) => StringUtility.toTime((int)Math.Clamp(day * TimeSpan.SecondsPerDay - DeviceSeconds, 0, LongestBoard));

    public bool IsPlayingReturn() =>
        return_time >= 1 && DeviceDay(DeviceSeconds) - DeviceDay(return_time) is >= 0 and < AttendanceRules.DaysOfReturn;

    /// <summary>The mark of the menu's attendance entry.</summary>
    public bool HasCheckableNotCheck() => IsLoadComplete && (IsGetAbleForRenew()
        || IsPlayingNew() && GetEndNew() >= 0 && !AllObtainReward(NEWBE) && !GetCheck(NEWBE));

    public override void Load() => Load(null);

    void Load(Action? then)
    {
        if (!NetworkHelper.Available())
        {
            then?.Invoke();
            return;
        }
        state = STATE.RUNNING;
        new LogEventRequest_LOAD_ATTENDANCE().Set__auth_token(GameSparksHelpers.GetPlayerID()).Send(reply =>
        {
            state = STATE.WAIT;
            if (!reply.HasErrors) Take(reply.ScriptData ?? new());
            then?.Invoke();
        }, NetworkHelper.Patience);
    }

    void Take(AZData reply)
    {
        IsLoadComplete = true;
        foreach (var info in infos)
        {
            info.is_check = false;
            info.check_count = 0;
        }
        foreach (var board in reply.GetObject("data")?.GetGSDataList("list") ?? [])
            if (InfoOf((KZMEvent)board.GetIntOrDefault("type")) is { } info)
                (info.is_check, info.check_count) = (board.GetBooleanOrDefault("check"), board.GetIntOrDefault("count"));
        TakeRenewed(reply.GetObject("renew"));
        if (reply.GetObject("anniversary_3rd") is { } anniversary) TakeAnniversary(anniversary);
        GameEvent.Publish(GameEvent.BEHAVIOUR.LOAD_ATTENDANCE_INFO, count: 1);
    }

    void TakeRenewed(AZData? board)
    {
        renew = new(board.GetIntOrDefault("index"), board.GetNumberOrDefault("time"), board.GetIntOrDefault("rank"),
            board.GetIntOrDefault("version"));
        if (renew.version < RENEW.Version) renew = RENEW.First;
    }

    void TakeAnniversary(AZData board)
    {
        var info = InfoOf(ANNIVERSARY_ATTENDANCE)!;
        long time = board.GetNumberOrDefault("time");
        bool earlier = time != 0 && ServerDay(time) != ServerDay(Clock.epoch_now);
        (info.is_check, info.check_count) = (board.GetBooleanOrDefault("check") && !earlier, board.GetIntOrDefault("count"));
    }

    /// <summary>Checks in for today.</summary>
    /// <param name="event">Runs when the day counts; its reward is then to be paid.</param>
    /// <param name="event_2">Runs when it does not, for whatever reason.</param>
    public void OnReward(KZMEvent type, Action @event, Action? event_2 = null)
    {
        var request = new LogEventRequest_CHECK_ATTENDANCE()
            .Set__auth_token(GameSparksHelpers.GetPlayerID()).Set__type((int)type);
        bool sent = Send(request, reply =>
        {
            if (!reply.HasErrors && reply.ScriptData.GetIntOrDefault("return_code", -1) is var code and 0)
            {
                Check(type);
                @event();
                if (BehaviourOf(type) is { } behaviour) GameEvent.Publish(behaviour);
                return;
            }
            Notice(Localization.Get(reply.HasErrors ? "net.no_answer" : reply.ScriptData.GetIntOrDefault("return_code") switch
            {
                AttendanceAnswer.BoardFinished => "851 This board is finished.",
                AttendanceAnswer.CheckedToday => "359 Today's gift is yours.",
                _ => "553 Not found.",
            }));
            event_2?.Invoke();
        });
        if (!sent) event_2?.Invoke();
    }

    static GameEvent.BEHAVIOUR? BehaviourOf(KZMEvent type) => type switch
    {
        NEWBE => GameEvent.BEHAVIOUR.ATTENDANCE_REWARD_NEW,
        EVENT_1 => GameEvent.BEHAVIOUR.ATTENDANCE_REWARD_EVENT,
        DAILY => GameEvent.BEHAVIOUR.ATTENDANCE_REWARD_DAILY,
        _ => null,
    };

    /// <summary>Says that the reward of the latest day is booked, so that the back end need not keep it for the mailbox.</summary>
    public void Receipt(KZMEvent type) => GameSparksContents.Instance.save.Receipt([ClaimOf(type)]);

    /// <summary>The back end's name for that reward.</summary>
    public string ClaimOf(KZMEvent type) => type switch
    {
        DAILY_RENEW => $"renew {renew?.index}",
        ANNIVERSARY_ATTENDANCE => $"anniversary_3rd {GetCount(type)}",
        _ => $"attendance {(int)type} {GetCount(type)}",
    };

    /// <summary>Notes, without a reward, that the player has seen today's notice.</summary>
    public void OnCheck(KZMEvent type) => SendInTurn(new LogEventRequest_CHECK_ATTENDANCE2()
        .Set__auth_token(GameSparksHelpers.GetPlayerID()).Set__type((int)type), reply =>
    {
        if (!reply.HasErrors) Check(type);
    });

    /// <summary>Claims today's day of the renewed board.</summary>
    /// <param name="isForce">Writes the board as it stands, behind the player's back.</param>
    public void OnRenewUpdate(Action? success, Action? fail, bool isForce = false)
    {
        if (renew is not { } before) return;
        var next = isForce ? before : before.Next;
        var data = new AZRequestData().AddNumber("index", next.index).AddNumber("time", next.time)
            .AddNumber("rank", next.rank).AddNumber("version", next.version);
        Update("renew", data, isForce, () =>
        {
            renew = next;
            success?.Invoke();
        }, fail, () => OnRenewUpdate(success, fail));
    }

    /// <summary>Claims today's day of the anniversary's board.</summary>
    /// <param name="isForce">Writes the board as it stands, without a day of its own.</param>
    public void OnAnniversaryUpdate(KZMEvent type, Action? success, Action? fail, bool isForce = false)
    {
        var info = InfoOf(type)!;
        var data = new AZRequestData().AddNumber("time", isForce ? 0 : Clock.epoch_now)
            .AddBoolean("check", !isForce || info.is_check).AddNumber("count", info.check_count + (isForce ? 0 : 1));
        Update("anniversary_3rd", data, isForce, () =>
        {
            Check(type);
            success?.Invoke();
        }, fail, () => OnAnniversaryUpdate(type, success, fail));
    }

    /// <summary>The day was refused, and the boards have been loaded anew before it is asked for once more.</summary>
    bool _isSecondTry;

    // A board moves on only once the back end has it: a failed request must not cost the day.
    void Update(string board, AZData data, bool isForce, Action moved, Action? failed, Action again)
    {
        if (!IsWait() || !NetworkHelper.Available())
        {
            _isSecondTry = false;
            failed?.Invoke();
            return;
        }
        var request = GameSparksHelpers.Request("ATTENDANCE_UPDATE")
            .SetEventAttribute("data", new AZRequestData().AddString("type", board).AddObject("data", data));
        if (isForce)
        {
            request.Send(_ => { }, NetworkHelper.Patience);
            return;
        }
        SendBlocking(request, 0, reply =>
        {
            bool gone = reply.ErrorWord() == "gone";        // this day is claimed already
            // It may have been on an earlier date, and its answer lost. Then today's gift still waits.
            _isSecondTry = gone && !_isSecondTry;
            if (!reply.HasErrors) moved();
            else if (_isSecondTry)
            {
                NetBlockOn(0, 0);
                Load(() =>
                {
                    NetBlockOff();
                    again();
                });
            }
            else
            {
                Notice(Localization.Get(gone ? "359 Today's gift is yours." : "net.no_answer"));
                failed?.Invoke();
            }
        });
    }

    public override void DayRefresh()
    {
        foreach (var info in infos.FindAll(info => info.type != ANNIVERSARY_ATTENDANCE))
        {
            info.is_check = false;
            if (info.type is DAILY or NEWBE && info.check_count >= AttendanceRules.DaysOfDailyBoard) info.check_count = 0;
        }
    }

    /// <summary>The anniversary's board counts the days of the server.</summary>
    public override void DayRefreshUtc() => InfoOf(ANNIVERSARY_ATTENDANCE)!.is_check = false;
}
