using TOWN;

namespace Sunmere;

/// <summary>The story's mission, for which the other habits work, and the rewards of all that are done.</summary>
static class Pursuing
{
    public const string Board = "town_story_mission2";

    static USER.Mission Held => USER.User.me.mission;

    /// <summary>The story's mission; null while it gives none.</summary>
    public static USER.Mission.ITEM? Mission => Held.Find(UIWidgetMission.MAIN_MISSION_ID);

    /// <summary>What it still asks for.</summary>
    public static MissionData.SUBJECT? Goal => Mission is { } mission && !mission.IsComplete() ? mission.GetData()!.subjects[0] : null;

    public static bool Asks(params GameEvent.BEHAVIOUR[] kinds) => Goal is { } goal && kinds.Contains(goal.behaviour);

    static IEnumerable<USER.Mission.ITEM> OnTheHud => Mission is { } main ? [main, .. MissionHelper.Ordinary()] : MissionHelper.Ordinary();

    public static bool CollectReward() =>
        OnTheHud.FirstOrDefault(mission => mission.IsComplete()) is { } done
        && Try.Tap($"wdg_missions/{done.id}") && Try.Tap($"{Board}/img_reward_btn");

    /// <summary>Small jobs that are new lie behind the first of their kind.</summary>
    public static bool ReadNews()
    {
        if (!Held.HasNormalNew() || MissionHelper.Ordinary() is not [var first, ..] || !Try.Tap($"wdg_missions/{first.id}")) return false;
        for (int page = 0; Held.HasNormalNew() && page < Held.list.Count && Try.Tap($"{Board}/btn_next"); page++) { }
        return true;
    }

    /// <summary>Somebody has something to remind the player of, and shows him the way.</summary>
    public static bool FollowReminder()
    {
        if (Collecting.Bubbles.Find(bubble => bubble is NPCWidgetNudge && bubble.Object.ActiveInTree) is not { } marker) return false;
        if (!Try.Tap(marker)) return false;
        Journey.Seconds(6);
        return true;
    }
}
