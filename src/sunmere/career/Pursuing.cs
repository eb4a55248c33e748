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

    public static bool CollectReward() =>
        Held.list.Find(mission => !mission.reward && mission.IsComplete()) is { } done
        && Try.Tap($"wdg_missions/{done.id}") && Try.Tap($"{Board}/img_reward_btn");
}
