using System.Collections;
using System.Numerics;
using Engine;
using USER;

namespace TOWN;

// Rows that other features end: a mission by its reward, an event's building with the event.
public partial class Chapter
{
    const int BuildingEvents = 1;

    /// <summary>Missions need nothing at the start: their rows find them in the record.</summary>
    static void StartMission() { }

    static void BeginMission(int id) => SettleView();

    static void EndMission(int id)
    {
        SettleView();
        Cast.Init();
    }

    /// <summary>Not while it glides: the player may have been quick to follow the mission's "Go".</summary>
    static void SettleView()
    {
        if (!Town.camera.tween_moving) Town.camera.Sleep();
    }

    IEnumerator UpdateBehaviourMission(ChapterData row)
    {
        yield return WaitForQuiet(row);
        // What the player does meanwhile counts already.
        var mission = AddMission(row.target);
        var data = mission.GetData()!;
        bool isTold = mission.accept;
        Save();
        yield return WaitForStage(row);
        BeginMission(row.id);
        while (fade.Object.Active && fade.Alpha > 0) yield return null;
        if (!isTold && !mission.reward)
        {
            Save();
            GameEvent.Publish(GameEvent.BEHAVIOUR.MISSION_UPDATE, 0, 1);
            int script = mission.IsComplete() && data.end_script != 0 ? data.end_script : data.@event;
            // Whoever has opened the board meanwhile has read a single line there.
            if (ScriptPlayer.Find(script) is { } words && !(mission.accept && words.list.Count == 1)) yield return TellMission(data, script);
            else Advance();
        }
        EndMission(row.id);
    }

    /// <summary>What the town has already counts from the start.</summary>
    static USER.Mission.ITEM AddMission(int id)
    {
        var missions = User.current.mission;
        if (missions.Find(id) is { } given) return given;
        missions.Add(id);
        var mission = missions.Find(id)!;
        foreach (var (index, subject) in mission.GetData()!.subjects.Index())
            if (MissionHelper.Measure(subject) is > 0 and var reached) missions.Value(id, index, reached);
            // The bubble of somebody who asks for goods may have been answered before the mission was told.
            else if (subject.behaviour == GameEvent.BEHAVIOUR.CHAPTER_NPC_ORDER_RESPONSE && UserHelper.GetNpc().GetOrder(subject.target) == 0)
                missions.Value(id, index, subject.count);
        return mission;
    }

    IEnumerator TellMission(MissionData mission, int script)
    {
        const float HeadHeight = .8f;
        // First, since a reminder that is cut short lets go of the level-ups.
        SceneTownActions.Instance.Stop();
        HoldForMission(true);
        // Now, not with the first line: buttons that can be seen would be tapped while the camera travels.
        Pages.Open(-1);
        // Somebody who is not on this map speaks from off the stage.
        if (Cast.FindShown(mission.npc) is { } giver)
            yield return WaitForCameraMoveTo(
                GetGridPositionByTarget(giver.WorldPosition + Vector3.UnitY * HeadHeight));
        else BlockActive(false);
        var popup = Popups.Find(SceneTownDialogue.Popup)!;
        popup.Active = true;
        UIPopupStoryMission.auto_current_select = true;
        popup.Send("OnComplete", (Action)(() =>
        {
            // What shows nothing would stay due until the mission's popup is closed, which leads nowhere while the story has a next step.
            Advance(unseen: true);
            CenterPage.OnQuest(mission.id);
        }));
        popup.Send("CloseOtherPopup", true);
        popup.Send("Open", script);
        Town.camera.Sleep();
        while (popup.Active) yield return null;
        SceneTownActions.Instance.Resume();
        HoldForMission(false);
    }

    void HoldForMission(bool held)
    {
        BlockActive(held);
        Town.input_update = !held;
        UIPopupRankup2.delay = OwnsScreen = held;
    }

    static UIPageCenter CenterPage => Pages.pages[0]!.Get<UIPageCenter>()!;

    /// <summary>An event may begin while the town is open. The rest of the story waits for its own occasions.</summary>
    public void FollowCalendar()
    {
        if (!initialize || !SceneTown.owner) return;
        foreach (var (key, rows) in ChapterHelper.list)
            if (rows.ElementAtOrDefault(Progress.GetIndex(key)) is { behaviour: CHAPTER_BEHAVIOUR.EVENT_TRIGGER } row
                && AppliesHere(row) && CanBePlayed(UserHelper.GetRank(), row)) AdvanceEventTrigger(row);
    }

    /// <summary>
    /// Puts the building of a running event on its spot. Never true: the row stays while the event lasts.
    /// </summary>
    public static bool AdvanceEventTrigger(ChapterData row)
    {
        var calendar = EventManager.Instace;
        if (calendar == null || Town == null) return false;
        long now = SyncTimeControl.Calendar.DateTimeUtc;
        calendar.SetActive(now, UserHelper.GetRank());
        int id = row.target < 0 ? calendar.GetLatestActiveEvent(BuildingEvents) : row.target;
        if (id < 0 || !calendar.CheckEvent(id, now, UserHelper.GetRank())) return false;
        if (IslandStages.Of(id) is [var first, ..]) EventSquare.Begin(first);
        return false;
    }
}
