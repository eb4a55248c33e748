using R3;
using USER;

namespace TOWN;

/// <summary>The rewards of a place's missions, and the news that the place has just opened.</summary>
[BadgeLeaf("game_event", "game_event_airport", 94100, 20, BuildingIds.Airport)]
[BadgeLeaf("game_event", "game_event_fishing", 94700, 22, BuildingIds.FishingPort)]
[BadgeLeaf("game_event", "game_event_pond", 94500, 23, BuildingIds.AlchemyTent)]
[BadgeLeaf("game_event", "game_event_cruise", 94300, 25, BuildingIds.Cruise)]
[BadgeLeaf("game_event", "game_event_mine", 94200, 7, BuildingIds.Mine)]
public class BadgeInGameEvnet : BadgeFlag
{
    public readonly int trigger;
    public readonly IDisposable observer;
    readonly int group, building;

    /// <param name="trigger">The tutorial at whose end the place is open.</param>
    /// <param name="building">Without it the hub does not offer the rewards, which help at a neighbour's place earns, too.</param>
    public BadgeInGameEvnet(string name, int first_achievement, int trigger, int building) : base(name)
    {
        this.trigger = trigger;
        this.building = building;
        group = first_achievement / BadgeAchievementGroup.Size;
        observer = GameEvent.Receive(GameEvent.BEHAVIOUR.TRIGGER_TUTORIAL_END)
            .Subscribe(ended => IsNewOpen |= ended.id == trigger);
    }

    public bool IsNewOpen { get; private set; }

    protected override bool IsSet => IsNewOpen || BadgeAchievementGroup.CountGroup(group) > 0 && Maps.Find(building) != null;

    /// <summary>The player has looked into the hub.</summary>
    public void NoteSeen() => IsNewOpen = false;
}

/// <summary>An attendance board has a reward for today.</summary>
[BadgeLeaf("game_event", "attendance_new", KZMEvent.NEWBE, 1)]
[BadgeLeaf("game_event", "attendance_renew", KZMEvent.DAILY_RENEW, 1)]
[BadgeLeaf("game_event", "attendance_anniversary", KZMEvent.ANNIVERSARY_ATTENDANCE, 1)]
public class BadgeCheckEvent(string name, KZMEvent @event, int rank = 0) : BadgeFlag(name)
{
    protected override bool IsSet => Level >= rank && EventHelper.Check(@event) && !EventHelper.CheckReward(@event);
}

/// <summary>Counts the rewards that wait in one group of an event's missions.</summary>
public abstract class BadgeAchievementGroup(string name) : Badge(name)
{
    /// <summary>An achievement's id is its group times this, plus its step.</summary>
    public const int Size = 100;

    public static int CountGroup(int group)
    {
        int waiting = 0, taken = 0;
        USER.Achievement.ITEM? final = null;
        foreach (var item in User.me.achievement.data)
        {
            if (item.id / Size != group) continue;
            if (EventMissionGroups.IsFinal(item.id)) final = item;
            else if (item.reward) taken++;
            else if (item.IsComplete()) waiting++;
        }
        bool finalWaits = final is { reward: false } && final.GetData()?.subjects is [var goal, ..]
            && taken >= goal.count;
        return finalWaits ? waiting + 1 : waiting;
    }
}

[BadgeLeaf("game_event", "game_event_featured", 948)]
[BadgeLeaf("game_event", "game_event_club", 952)]
[BadgeLeaf("game_event", "game_event_heart", 951)]
[BadgeLeaf("game_event", "game_event_950", 950)]
[BadgeLeaf("game_event", "game_event_960", 960)]
public class BadgeRemoteAchievementEvent(string name, int group_id) : BadgeAchievementGroup(name)
{
    protected override int Count() => Calendar.CheckRemoveEvent(group_id) ? CountGroup(group_id) : 0;
}

[BadgeLeaf("game_event", "new_achievement", NewPlayer)]
[BadgeLeaf("game_event", "return_achievement", ByReturnRank)]
[BadgeLeaf("game_event", "anniversary_achievement", Anniversary)]
[BadgeLeaf("game_event", "theme_achievement", ByTheme)]
public class BadgeAchievementEvent(string name, int group_id) : BadgeAchievementGroup(name)
{
    const int ByReturnRank = EventMissionGroups.ByReturnRank, ByTheme = EventMissionGroups.ByTheme;
    const int Anniversary = EventMissionGroups.Anniversary, NewPlayer = EventMissionGroups.NewPlayer;

    public static int SetGroupId() => EventMissionGroups.OfReturn();

    protected override int Count()
    {
        int group = group_id is ByReturnRank or ByTheme ? EventMissionGroups.Resolve(group_id) : group_id;
        return EventMissionGroups.IsOpen(group) ? CountGroup(group) : 0;
    }
}

/// <summary>The island's pass is on sale, and the player has not looked at it.</summary>
public class BadgeEventShopPass(int event_id, string name) : BadgeFlag(name)
{
    readonly string seen = "open_pass_" + event_id;

    protected override bool IsSet => Calendar.GetEvent(event_id) is { } run && run.Runs(SyncTimeControl.Calendar.DateTimeUtc, Level)
        && !run.IsSeen(seen) && EventHelper.HasPass(event_id);
}
