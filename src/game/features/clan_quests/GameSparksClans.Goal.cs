using AzureClient;
using Engine;
using TOWN;
using static GameEvent.BEHAVIOUR;

// The clan's goal, the log of its tasks, and why a task was lost.
public partial class GameSparksClans
{
    const int RunningGoal = 1;

    /// <summary>Null until it has been loaded for the first time.</summary>
    [Runtime] public PURPOSE? purpose;
    [Runtime] public List<LOG> log = [];
    /// <summary>Null when there is nothing to tell.</summary>
    [Runtime] public TASK_FAILED_LOG? task_failed_log;

    /// <summary>A back end whose clock is behind still names the goal that is over here.</summary>
    readonly NextLook _goalEnd = new();

    /// <summary>A reward that was asked for without an answer. It may have been taken, and then only this game knows that the player has not got it.</summary>
    PURPOSE.REWARD? _goalUnanswered;

    public class PURPOSE
    {
        public int score;
        public bool IsPlay;
        /// <summary>When the goal ends or, while none runs, when the next begins, in epoch milliseconds.</summary>
        public long time;
        /// <summary>Waits to be collected.</summary>
        public REWARD? reward;
        public bool IsNeedReload;

        public class REWARD
        {
            public int league_id, score;
        }
    }

    public enum LOG_STATE { add, remove, cancel, finish }

    /// <summary>What a member has done for the quests.</summary>
    public class LOG
    {
        public string token = "";
        public List<STAT> stats = [];
        public List<DETAIL> details = [];
        /// <summary>The details are fresh until then, in epoch milliseconds.</summary>
        public long time;

        public int CountOf(LOG_STATE state) => stats.Find(stat => stat.state == state)?.count ?? 0;

        public class STAT
        {
            public LOG_STATE state;
            public int count;
        }

        public class DETAIL
        {
            public LOG_STATE state;
            /// <summary>A scroll that was added or removed, a mission that was given up or finished.</summary>
            public int id;
            public long time;
        }
    }

    public enum TASK_FALE_STATE { DESTROY, OUT_OWNER }

    public class TASK_FAILED_LOG
    {
        public string name = "", name_owner = "";
        public int id;
        public TASK_FALE_STATE type;

        public TASK_FAILED_LOG(AZData record)
        {
            name = record.GetString("name") ?? "";
            name_owner = record.GetString("name_owner") ?? "";
            id = record.GetIntOrDefault("id", GameDatabase.Instance.club_scrolls.FirstOrDefault()?.id ?? 0);
            type = (TASK_FALE_STATE)record.GetIntOrDefault("reason");
        }
    }

    public void ClearTaskFailedLog() => task_failed_log = null;

    public static TownGlobalSetting.CLAN.PURPOSE? GoalOf(int id) => Rules.purpose.Find(row => row.id == id);

    /// <summary>The steps that a score has reached.</summary>
    public static int StepsReached(TownGlobalSetting.CLAN.PURPOSE goal, int score) =>
        goal.step_values.Count(step => step * goal.max <= score);

    static PURPOSE.REWARD? RewardFor(int league_id, int score) =>
        GoalOf(league_id) is { } goal && StepsReached(goal, score) > 0
            ? new() { league_id = league_id, score = Math.Min(score, goal.max) } : null;

    public void LOAD_CLAN_PURPOSE(Action? callback = null)
    {
        if (!IsJoinClan())
        {
            IsLoadComplete = true;
            return;
        }
        LoadQuests(GoalRequest, view: false, reply => ReadPurpose(reply, callback));
    }

    /// <summary>How the goal stands by now, while the player looks at it.</summary>
    public void RENEW_CLAN_PURPOSE(Action callback) => Look(GoalRequest, reply => ReadPurpose(reply, callback));

    static LogEventRequest GoalRequest => QuestRequest("LOAD_CLAN_QUEST_GOAL");

    void ReadPurpose(AZData reply, Action? callback)
    {
        var data = reply.GetObject("data");
        purpose = new()
        {
            score = data.GetIntOrDefault("score"),
            IsPlay = data.GetBooleanOrDefault("isPlay"),
            time = data.GetLongOrDefault("time"),
        };
        bool isUnderFirstStep = false;
        if (reply.GetObject("preview") is { } last && GoalOf(last.GetIntOrDefault("league_id")) is { } goal)
        {
            purpose.reward = RewardFor(goal.id, last.GetIntOrDefault("score"));
            isUnderFirstStep = purpose.reward == null;
        }
        purpose.reward ??= _goalUnanswered;
        callback?.Invoke();
        IsLoadComplete = true;
        if (isUnderFirstStep) REMOVE_PURPOSE_REWARD([], null);
    }

    /// <param name="rewards">What the reached steps give: it is owed to the player until he has booked it.</param>
    /// <param name="failed">The reward still waits.</param>
    public void REMOVE_PURPOSE_REWARD(List<Item> rewards, Action? callback, Action? failed = null)
    {
        var data = new AZRequestData().AddObjectList("rewards", Listed(rewards));
        if (!IsWait() || !NetworkHelper.Available())
        {
            failed?.Invoke();
            return;
        }
        var asked = rewards.Count > 0 ? purpose?.reward : null;
        Fetch(BoxRequest("receive_goal_reward").SetEventAttribute("data", data), _ =>
        {
            _goalUnanswered = null;
            callback?.Invoke();
            if (rewards.Count > 0) GameSparksContents.Instance.save.Receipt(["clan goal"]);
        }, AtOnce, reply =>
        {
            _goalUnanswered = reply.ErrorWord() == "timeout" ? asked : null;
            Apologise(reply);
            failed?.Invoke();
        });
    }

    /// <summary>Runs in every frame: notices the end of the goal, once.</summary>
    public void PurposeUpdate()
    {
        if (purpose is not { IsNeedReload: false } goal || !SceneTown.done || !IsJoinClan() || Now < goal.time || !_goalEnd.TakeTurn()) return;
        goal.IsNeedReload = true;
        if (!goal.IsPlay) return;
        goal.reward = RewardFor(RunningGoal, goal.score) ?? goal.reward;
        // Mates may have earned more than the game has heard of.
        if (goal.reward == null) this.Insist(heard => RENEW_CLAN_PURPOSE(heard + TellReward));
        else TellReward();
    }

    void TellReward()
    {
        if (purpose?.reward != null) GameEvent.Publish(CLUB_PURPOSE_REWARD_NOTICE, count: 1);
    }

    static LogEventRequest LogRequest(string type, string player) =>
        new LogEventRequest().SetEventKey(Family).SetEventAttribute("handler", "LOAD_CLAN_TASK_LOG")
            .SetEventAttribute("type", type).SetEventAttribute("player_id", player);

    void ClearLog() => log = [];

    /// <param name="callback">Runs again when the log that is held has been renewed.</param>
    public void LOAD_LOG(Action callback)
    {
        var request = LogRequest("list", Me);
        if (log.Count > 0) ShowAndLook(request, ReadLog, callback);
        else LoadQuests(request, view: true, reply =>
        {
            ReadLog(reply);
            callback();
        });
    }

    void ReadLog(AZData reply)
    {
        var known = log;
        log = (reply.GetGSDataList("list") ?? []).ConvertAll(member =>
        {
            LOG now = new()
            {
                token = member.GetString("id") ?? "",
                stats = [.. (member.GetIntList("data") ?? []).Select((count, at) => new LOG.STAT { state = (LOG_STATE)at, count = count })],
            };
            // Who has done nothing since keeps his deeds, too.
            return known.Find(one => one.token == now.token && now.stats.TrueForAll(stat => stat.count == one.CountOf(stat.state))) ?? now;
        });
    }

    public void LOAD_LOG_DETAIL(string member, Action callback)
    {
        if (log.Find(one => one.token == member) is not { } found) return;
        Ask(LogRequest("detail", member), reply =>
        {
            found.details = [.. (reply.GetGSDataList("list") ?? []).Select(entry => new LOG.DETAIL
            {
                id = entry.GetIntOrDefault("id"),
                state = (LOG_STATE)entry.GetIntOrDefault("type"),
                time = entry.GetLongOrDefault("ts"),
            })];
            found.stats.ForEach(stat => stat.count = found.details.Count(entry => entry.state == stat.state));
            found.time = Now + TimeControl.echoTickPerHour;
            callback();
        });
    }
}
