/// <summary>The league of the clans. None is held yet.</summary>
public class GameSparksClansLeague : GameSparksItem
{
    public void LOAD_CLAN_QUEST_LEAGUE(Action? callback) => callback?.Invoke();

    /// <summary>The player is in no clan any more.</summary>
    public void LeaveSetting() { }

    public int GetTier() => 1;

    /// <summary>The tasks that a member may take without paying until more come back, one in each interval.</summary>
    public int GetFreeTaskCount() => TaskCount.count;
    public int GetTaskCountIntervalTime() => TaskCount.interval_minute;

    TOWN.TownGlobalSetting.CLAN.TASK_COUNT TaskCount =>
        TOWN.TownGlobalSetting.Instance.clan.task_counts.Find(row => row.tier == GetTier()) ?? TOWN.TownGlobalSetting.Instance.clan.task_counts[0];

    /// <summary>Of the last season, to be collected.</summary>
    [Engine.Runtime] public object? reward;

    /// <summary>Whether the clan's tier allows a style of its mark.</summary>
    public bool IsStyleAbleCheck(int id) => GameDatabase.Instance.club_mark_style.Find(style => style.id == id)?.count <= GetTier();

    public NEWS news = new();

    /// <summary>Whether a style of the clan's mark has become usable since the player last chose one.</summary>
    public class NEWS
    {
        public bool IsNewIcon() => false;
        public void ReleaseNewIcon() { }
    }
}
