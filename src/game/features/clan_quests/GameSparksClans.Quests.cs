using AzureClient;
using Engine;

/// <summary>The clan's quests: its scrolls, its slots and its goal. None can be begun yet.</summary>
public partial class GameSparksClans
{
    /// <summary>From how many of a quest's missions a slot draws; 0 is all.</summary>
    public static int mission_count;

    [Runtime] public QUEST_CONFIG config = new();
    /// <summary>When a slot was emptied, by its index.</summary>
    [Runtime] public AZData slot_lock_data = new();
    /// <summary>What runs when a message of the quests arrives, by its code.</summary>
    public readonly Dictionary<string, Action<AZData>> quest_events = [];

    /// <summary>What the clan's masters have settled about its quests.</summary>
    public class QUEST_CONFIG
    {
        public GRADE grade_for_drop = GRADE.SEMI_MASTER;
        public int mission_cancel, lock_time_for_last_user, banned_scolls = 99000;

        public void SetData(AZData? record)
        {
            if (record == null) return;
            grade_for_drop = (GRADE)record.GetIntOrDefault("required_grade_for_drop", (int)GRADE.SEMI_MASTER);
            mission_cancel = record.GetIntOrDefault("mission_cancel", (int)GRADE.MASTER);
            lock_time_for_last_user = record.GetIntOrDefault("lock_time_for_last_user");
            banned_scolls = record.GetIntOrDefault("banned_scroll", 99000);
        }

        /// <summary>The key of the text for a setting's value.</summary>
        public static string GetLocalization(int value) => value switch
        {
            10 or 99000 => "28",
            20 => "1343",
            30 => "1342",
            40 => "1341",
            99001 => "1347",
            99002 => "1346",
            99003 => "1345",
            99004 => "1344",
            _ => "",
        };
    }

    public bool UpdateConfig(AZData record)
    {
        if (record.GetObject("clan_config") is not { } changed) return false;
        config = new();
        config.SetData(changed);
        return true;
    }

    /// <summary>In epoch milliseconds, until when an emptied slot is kept for whoever emptied it.</summary>
    public long GetPrivateLockTime(int index) =>
        slot_lock_data.GetLongOrDefault($"{index}") + config.lock_time_for_last_user * TimeControl.echoTickPerSecond;

    public void LOAD_CLAN_BOX_STORAGE(bool load_quest, bool view, Action? callback = null) =>
        Fetch(ClanRequest("LOAD_CLAN_BOX_STORAGE", "ID", "CLAN_TASK_EVENTS").SetEventAttribute("VIEW", view ? 1 : 0), _ =>
        {
            if (load_quest) LOAD_CLAN_QUEST(goal: true, view: false);
            else callback?.Invoke();
        });

    public void LOAD_CLAN_QUEST(bool goal, bool view, Action? callback = null) =>
        Fetch(ClanRequest("LOAD_CLAN_QUEST", "ID", "CLAN_TASK_EVENTS").SetEventAttribute("VIEW", view ? 1 : 0), _ =>
        {
            if (goal) LOAD_CLAN_PURPOSE();
            else callback?.Invoke();
        });

    public void LOAD_CLAN_PURPOSE(Action? callback = null)
    {
        if (!IsJoinClan()) IsLoadComplete = true;
        else Fetch(ClanRequest("LOAD_CLAN_QUEST_GOAL", "playerID", "CLAN_TASK_EVENTS"), _ =>
        {
            IsLoadComplete = true;
            callback?.Invoke();
        });
    }

    public void ADD_BOX(int id, int count, Action? callback) { }

    /// <summary>The list of what members have done is out of date.</summary>
    void ClearLog() { }

    void QuestEventSetting() { }
    void FailedTaskCheck() { }
    void PurposeUpdate() { }
    void TaskUpdate() { }
}
