using Engine;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>The lines of a journey about missions, goals and bingo.</summary>
static class MissionSteps
{
    [Step("have mission _")]
    static void Have(int id)
    {
        User.me.mission.Add(id);
        GameEvent.Publish(GameEvent.BEHAVIOUR.MISSION_NEW, id, 1);
    }

    /// <summary>As the story gives one: its dialogue, then its popup.</summary>
    [Step("receive mission _")]
    static void Receive(int id)
    {
        Have(id);
        var dialogue = UIPopupRoot.Activate<MissionScript>("event")!;
        dialogue.OnComplete(() => UIWidgetMission.OnQuest(id));
        dialogue.Open(GameDatabaseSearch.Mission(id)!.@event);
    }

    /// <summary>Everything before that row of the story has been played.</summary>
    [Step("have the story at _")]
    static void HaveStoryAt(int row_id)
    {
        const int FirstErrand = 1_010_001;
        foreach (var (key, rows) in ChapterHelper.list)
        {
            // The errands beside the story are done up to there too.
            bool errand = row_id < FirstErrand && rows[0].id >= FirstErrand;
            User.me.chapter.SetIndex(key, rows.Count(row => (errand ? rows[0].front : row.id) < row_id));
        }
        TOWN.Chapter.Instance.advance_list.Clear();
        GameEvent.Publish(GameEvent.BEHAVIOUR.CHAPTER_ADVANCE, count: 1);
    }

    [Step("read the dialogue")]
    static void Read()
    {
        var dialogue = UIPopupRoot.Instance.Find("event")!.Get<MissionScript>()!;
        while (dialogue.Running)
        {
            Journey.Until(() => dialogue.next.Active || dialogue.finish.Active, "no line waits");
            Hand.Press(Screen.Size / 2);
            Hand.Release();
            Journey.Seconds(.1);
        }
    }

    /// <summary>A deed that missions count, without the play that leads to it.</summary>
    [Step("do _ _ times")]
    static void Do(string kind, int count) => GameEvent.Publish(Enum.Parse<GameEvent.BEHAVIOUR>(kind), 0, count);

    [Step("finish bingo block _")]
    static void FinishBlock(int index)
    {
        var goal = GameDatabaseSearch.Mission(BuildingWorkDaily.bingo_blocks[index].id)!.subjects[0];
        GameEvent.Publish(goal.behaviour, goal.target, goal.count);
    }

    /// <summary>Every goal of a service pays this scroll, too.</summary>
    [Step("let services bring the scroll _")]
    static void ServicesBring(int id)
    {
        var rates = GameDatabase.Instance.club_scroll_rates;
        rates.RemoveAll(row => row.id != id);
        rates.ForEach(row => row.service = 100);
    }

    /// <summary>So much of what the player's clan task asks for.</summary>
    [Step("do _ percent of the clan task")]
    static void WorkOnClanTask(int percent)
    {
        var goal = User.me.mission.GetClubMission()!.GetData()!.subjects[0];
        GameEvent.Publish(goal.behaviour, goal.target, (int)Math.Ceiling(goal.count * percent / 100.0));
    }

    /// <summary>On the HUD, where its entry is named after whichever task was drawn.</summary>
    [Step("tap the clan task")]
    static void TapClanTask() => Step.Play($"tap {User.me.mission.GetClubMission()!.id}");

    [Step("let bingo line _ pay row _")]
    static void SetPrize(int line, int row_id) => BuildingWorkDaily.bingo_rewards[line].id = row_id;

    [Step("have played _ minutes more")]
    static void Play(int minutes)
    {
        for (int minute = 0; minute < minutes; minute++) World.FindAny<global::PlayTime>()!.DoUpdate();
    }

    /// <summary>As its popup's button does.</summary>
    [Step("follow mission _")]
    static void Follow(int id) => UIWidgetMission.Follow(GameDatabaseSearch.Mission(id)!.subjects[0]);

    [Step("move to map _")]
    static void Move(int map) => Maps.Go(map);

    [Step("expect the marker on _")]
    static void Marker(int building) => Journey.Until(
        () => SceneTown.Instance.focus.Active && SceneTown.Instance.focus_build_id == building
            && !SceneTown.Instance.camera.tween_moving && IsInSight(SceneTown.Instance.focus),
        () => $"it is on {SceneTown.Instance.focus_build_id}, {(IsInSight(SceneTown.Instance.focus) ? "in" : "out of")} sight");

    static bool IsInSight(SceneObject place) =>
        TownSteps.Pixel(place.WorldPosition) is var at && at.X > 0 && at.Y > 0 && at.X < Screen.Width && at.Y < Screen.Height;
}
