using System.Collections;
using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// The lines of a journey in which the player lets the story lead: he reads, and taps what is pointed at.
/// </summary>
static class StorySteps
{
    const float LongestScene = 300, Reading = .5f;
    const int BoxCards = 6;
    const string Boxes = "town_random_box";

    /// <summary>What closes a popup that has only something to tell, the best first.</summary>
    static readonly string[] WaysOn = ["btn_collect", "btn_stars", "btn_ok", "btn_next", "btn_close"];

    static int _pictures;

    static Chapter Story => Chapter.Instance;
    static Vector2 Middle => Screen.Size / 2;

    static bool RunsStage => Chapter.tutorial || Chapter.tutorial_id > 0;

    /// <summary>It goes on as soon as what the last window has paid has landed.</summary>
    public static bool Leads =>
        UI.Flights.UnderWay || RunsStage || Chapter.IsBlocking || Story.isPlay || Story.current_data != null
        || Story.fade.Object.Active || UIPopupRoot.Instance.IsOpen(SceneTownDialogue.Popup);

    [Step("follow the story to stage _")]
    static void ToStage(int stage) => Follow(() => Chapter.tutorial_id == stage && Chapter.tutorial);

    [Step("follow the story to _")]
    static void To(Token what) => Follow(() => Sight.Find(what).Any());

    /// <summary>Until the player is left to himself.</summary>
    [Step("follow the story")]
    public static void ToItsEnd() => Follow(() => !Leads);

    /// <summary>Up to the end of that row. What a mission asks for counts as done, and a level as reached.</summary>
    [Step("live through the story to _")]
    static void LiveThrough(int row)
    {
        const string Board = "town_story_mission2";
        const int MostRounds = 600;
        var me = USER.User.me;
        for (int round = 0; !me.chapter.IsCompleted(row); round++)
        {
            if (round == MostRounds) throw new Refusal($"the story stands at {DueRow()?.id}");
            ToItsEnd();
            if (DueRow() is { } due && due.rank > UserHelper.GetRank()) Step.Play($"have level {due.rank}");
            var mission = DueRow() is { behaviour: CHAPTER_BEHAVIOUR.MISSION } asked ? me.mission.Find(asked.target) : null;
            foreach (var (index, subject) in (mission?.GetData()!.subjects ?? []).Index())
                me.mission.Value(mission!.id, index, subject.count);
            if (UIPopupRoot.Instance.IsOpen(Board) && Sight.Reach(Named($"{Board}/img_reward_btn")) != null)
                Step.Play($"tap {Board}/img_reward_btn");
            else if (UIPopupRoot.Instance.IsOpen()) Hand.Strike(Key.Escape);
            else if (mission != null) Step.Play($"open {Board} with {mission.id}");
            else GameEvent.Publish(GameEvent.BEHAVIOUR.CHAPTER_ADVANCE, count: 1);
            Journey.Seconds(1);
        }

        ChapterData? DueRow() => ChapterHelper.list[row / 10_000 * 10_000 + 1].Find(one => !me.chapter.IsCompleted(one.id));
    }

    static void Follow(Func<bool> arrived) => Journey.Until(() =>
    {
        if (arrived()) return true;
        if (NextTap() == null) return false;
        Journey.Seconds(Reading);
        if (!arrived()) Obey(pictured: true);
        return false;
    }, $"the story does not go on, in stage {Chapter.tutorial_id}", LongestScene);

    public static void Picture() => Step.Play($"shot {Journey.Arguments["stretch"]}-{++_pictures:000}");

    /// <summary>Taps where the screen asks for it; false if it does not.</summary>
    public static bool Obey(bool pictured)
    {
        if (NextTap() is not { } place) return false;
        if (pictured) Picture();
        bool asksName = Sight.Reach(Named("input_name")) == place;
        Hand.Tap(place);
        if (!asksName) return true;
        Step.Play("type \"Robin\"");
        Hand.Strike(Key.Enter);
        return true;
    }

    static Token Named(string path) => new(path, false);

    /// <summary>Where the screen asks for a tap, if it does.</summary>
    static Vector2? NextTap()
    {
        // Cards that have been turned are passed over by trying them all in turn.
        if (UIPopupRoot.Instance.IsOpen(Boxes) && Sight.Reach(Named($"{Boxes}/card_{Time.Frame / 60 % BoxCards}")) is { } card) return card;
        if (Sight.Reach(Named("btn_celebrated")) is { } last) return last;
        if (Story.pointers.Alpha > 0 && Story.finger.main.Active) return MiddleOf(Story.finger.widget);
        if (Story.pointers.Alpha > 0 && Story.select.finger.Object.Active) return MiddleOf(Story.select.finger);
        if (Story.black_building.main.Active) return Story.aim == null && Sight.Reach(Named("service_request")) is { } guest ? guest : Middle;
        if (Story.desc.main.Active || Story.intro.label != null && Story.intro.label.Alpha == 1) return Middle;
        if (World.FindAll<ScriptPlayer>().Any(lines => lines.next.ActiveInTree || lines.finish.ActiveInTree))
            return Middle;
        if (Chapter.IsBlocking || UIPopupRoot.Instance.GetOpenList() is not { } popup) return null;
        if (popup is UIPopupNameSetting) return Sight.Reach(Named("input_name"));
        bool teaches = Chapter.tutorial || Story.isPlay;
        if (popup is UIPopupStoryMissions || teaches && popup is UIPopupShop or UIPopupFactoryBase) return null;
        return WaysOn.Select(button => Sight.Reach(Named($"{popup.Name}/{button}")))
            .FirstOrDefault(place => place != null);
    }

    static Vector2 MiddleOf(Widget widget) => widget.Canvas!.MiddleOf(widget);

    /// <summary>Between the taps that it asks for: taps anywhere, drags, the wheel and Escape.</summary>
    [Step("fight the story to stage _")]
    static void Fight(int stage) => Journey.Until(() =>
    {
        if (Chapter.tutorial_id >= stage) return true;
        var anywhere = Screen.Size * new Vector2(Dice.Range(0f, 1), Dice.Range(0f, 1));
        switch (Dice.Range(0, 12))
        {
            case 0: Obey(pictured: false); break;
            case 1 or 2: Hand.Strike(Key.Escape); break;
            case 3: Hand.Drag(anywhere, Middle - anywhere); break;
            case 4: Step.Play($"wheel {Dice.Range(-2, 3)}"); break;
            case 5 or 6 when Sight.WithinReach.ToList() is [_, ..] buttons:
                Hand.Tap(MiddleOf(buttons[Dice.Range(0, buttons.Count)]));
                break;
            default: Hand.Tap(anywhere); break;
        }
        return false;
    }, $"the story does not go on, in stage {Chapter.tutorial_id}", seconds: 60);

    /// <summary>Outside its place in the story, which stays where it is.</summary>
    [Step("play scene _")]
    static void Play(int scene) => Story.PlayCutScene(new() { target = scene, map = UIWidgetMission.AnyMap });

    /// <summary>Likewise, with its scripts one after the other.</summary>
    [Step("play stage _")]
    static void PlayStage(int stage) => Story.StartRoutine(Chapter.tutorial_stage[stage][0]);

    /// <summary>By single steps: for a parcel, a building by its number or its kind, somebody by the job.</summary>
    [Step("let a lesson ask for the _ _")]
    static void AskFor(string kind, int id) => Story.StartRoutine(Ask(kind, id));

    static IEnumerator Ask(string kind, int id)
    {
        const string Here = "This one, please.", Board = "bottom";
        var somebody = SceneTownNpc.Instance.npcs.Find(npc => npc.job == (KZMJob)id);
        (IEnumerator Way, IEnumerator Tap) steps = kind switch
        {
            "parcel" => (Story.WaitForCameraMoveToLand(id), Story.WaitForLandSelect(id, Here, Board)),
            "building" => (Story.WaitForCameraMoveToBuildingIndex(id), Story.WaitForBuildingIndexSelect(id, Here, Board)),
            "kind" => (Story.WaitForCameraMoveToBuilding(id), Story.WaitForBuildingSelect(id, Here, Board)),
            _ => (Story.WaitForCameraMoveTo(somebody!.Object.WorldPosition), Story.WaitForNpcSelect((KZMJob)id, Here, Board)),
        };
        yield return steps.Way;
        yield return steps.Tap;
        Story.BlockActive(false);
        SceneTown.Instance.input_update = true;
    }

    [Step("tap what the lesson asks for")]
    static void TapAsked() => Journey.Until(() => Obey(pictured: false), "it asks for no tap");

    [Step("offer _ of _ for leaving out a lesson")]
    static void OfferToSkip(int count, int id)
    {
        var offer = new TutorialSkipData
        {
            title = "The mine",
            desc = "You have dug before. Shall we leave this out?",
            resource = "building_50018",
            reward = [new(id, count)],
        };
        UIPopupTutorialSkip.Set(offer, () => Chapter.SkipObtainReward(offer));
    }

    [Step("watch scene _")]
    static void Watch(int scene)
    {
        Play(scene);
        ToItsEnd();
        Free();
    }

    [Step("skip scene _")]
    static void Skip(int scene)
    {
        Play(scene);
        Step.Play("tap btn_skip_scene");
        Step.Play("tap message_system/btn_ok");
        Free();
    }

    /// <summary>The story has given back all that it takes.</summary>
    [Step("expect the town free")]
    static void Free()
    {
        var town = SceneTown.Instance;
        var eye = town.camera.Value;
        var props = CutSceneManager.Instance.Object.Children;
        (string Name, Func<bool> Holds)[] taken =
        [
            ("the screen", () => Leads || Story.letter_box.Active || Story.fence.gap.Object.Active),
            ("the town's input", () => !town.input_update || town.tutorialEscLock || Chapter.IsWidgetLock),
            ("the camera", () => !town.camera.control_update || SceneTown.objectFollow != null
                || town.camera.ZoomRatio() < 0),
            ("the buildings", () => !eye.Shows(Layers.Building) || !eye.Shows(Layers.Guest)),
            ("the bubbles", () => SceneTownWidget.Instance.canvas.Alpha < 1 || !town.camera.world_ui.Active),
            ("a prop", () => props.Any(prop => prop.Active && prop.Name != NPCTed.Bed)),
            ("the saving", () => !USER.Archive.Instance.Run),
            ("the prices", () => UIPopupBase.IsTutorial),
        ];
        foreach (var (name, holds) in taken) Journey.Until(() => !holds(), $"the story still holds {name}");
    }
}
