using Engine;
using USER;

namespace TOWN;

/// <summary>The way to the other map. Until the story of Coral Hill has come so far, a tap leads to its next mission.</summary>
public class BuildingWorkIslandGate : BuildingWork
{
    const int Story = 950001, StepsBeforeOpening = 4, MissionStep = 950002;
    const string Picture = "building_50032";

    public SceneObject? helicopter;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BuildingBase.RemoveWidgets(b.Object);
    }

    /// <summary>It has been built: a marker leads the camera there.</summary>
    public override void Ready()
    {
        base.Ready();
        if (SceneTownWidget.Instance == null) return;
        SceneTownWidget.Instance.Add("building_nudge", building.Object, building.goWork!.mark, _ =>
        {
            StartRoutine(UIWidgetMission.WaitForCameraMoveToBuildingIndex(building.Index));
            SceneTownWidget.Instance.Remove(building.Object);
        }, marker => ((NPCWidgetBuildingNudge)marker).Set(building.ID, Picture));
    }

    public override bool HasCompletedWork() =>
        !(User.current.chapter.Exists(Story) && User.current.chapter.GetIndex(Story) > StepsBeforeOpening);

    /// <summary>Only a tap opens the mission; the HUD asks whether there is one without wanting to see it.</summary>
    public override void CompletedWork()
    {
        if (UserHelper.GetRank() < building.data!.level)
        {
            UIToast.Message(Localization.Format("220 Opens at level {0}.", building.data.level));
            return;
        }
        var step = GameDatabase.Instance.chapter.Find(row => row.id == MissionStep);
        if (step is not { behaviour: CHAPTER_BEHAVIOUR.MISSION } || !User.current.own) return;
        // The story may be behind the player's level, or wait for him after that mission.
        if (User.me.mission.Find(step.target) != null) UIWidgetMission.OnQuest(step.target);
        else UIToast.Message(Localization.Get("476 Continue the story first."));
    }

    public override SceneObject? OpenPopup()
    {
        UIPopupRoot.Instance.Open("town_map_change");
        // The window is not the gate's own. Left selected, the gate would keep the town's bubbles hidden.
        SceneTown.BuildingLandUnselect();
        return null;
    }
}
