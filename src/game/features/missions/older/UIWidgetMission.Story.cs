/*
 * Measures how far the player has come in the story's missions. Refresh shows the entry for the
 * mission that chapter step 0 targets and hides it while the player does not hold that mission.
 * The static methods answer for any mission or set, and the story popup builds its cards and locks
 * on them.
 */
using Engine;

namespace TOWN;

// What the story's sets of missions ask, and the gauge of the story's first step.
public partial class UIWidgetMission
{
    /// <summary>An entry like the main one, which only <see cref="Refresh"/> shows.</summary>
    public SceneObject story = null!;

    public void Refresh()
    {
        var first = GameDatabase.Instance.chapter.Find(step => step.id == 0);
        var mission = first == null ? null : Missions.Find(first.target)?.GetData();
        story.Active = mission != null;
        if (mission == null) return;
        float gauge = GetCurrentMissionGauge(mission);
        story.Name = $"{mission.id}";
        story.GetWidgetHelper().SetAtlasImage("img_npc", mission.resource).SetText("txt_name", mission.title)
            .SetImageVisible("img_icon_on", gauge >= 1).SetActive("wdg_clear", gauge >= 1)
            .SetImageFill("img_gauge", gauge).SetText("txt_gauge", $"{MathF.Round(gauge * 100)}%");
    }

    /// <summary>
    /// Each value is capped at its own count, so a surplus cannot make up for another subject.
    /// Counts of 10 and 30 with values 25 and 15 give (10 + 15) / 40 = 0.625. The Max keeps a total
    /// of zero from dividing.
    /// </summary>
    public static float GetCurrentMissionGauge(MissionData mission) =>
        mission.subjects.Select((subject, index) => Math.Min(Missions.GetValue(mission.id, index), subject.count)).Sum()
        / (float)Math.Max(1, mission.subjects.Sum(subject => subject.count));

    /// <summary>
    /// The first in the set's order that is held and not yet rewarded, or null.
    /// </summary>
    public static MissionData? GetCurrentMission(StoryMissionData story) =>
        story.missions.Select(Missions.Find).FirstOrDefault(item => item is { reward: false })?.GetData();

    /// <summary>
    /// Stays true for a finished mission until its reward is taken.
    /// </summary>
    public static bool IsPlaying(StoryMissionData story) => GetCurrentMission(story) != null;
    public static bool IsRewardAble(StoryMissionData story) =>
        story.missions.TrueForAll(id => MissionHelper.Gauge(id) >= 1);
}
