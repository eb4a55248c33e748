using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

// Playing a cut scene, and the commands that scenes are written with. The y of a place counts from the ground there.
public partial class Chapter
{
    const float FadeSeconds = 1.5f, MotionBlend = .15f;
    const string RewardPopup = "town_popup_reward";

    /// <summary>Scenes are staged for a low view from the south-west, however the player has turned the town.</summary>
    static readonly Vector3 StageAngles = new(30, 45, 0);

    public SceneObject letter_box = null!, skip_button = null!;
    /// <summary>The music of most scenes.</summary>
    public string bg = "BG_0_01";

    [Runtime] public ChapterData? current_data;
    /// <summary>What the running scene clears up when it is skipped: before its routines stop, and after.</summary>
    [Runtime] public Action? skip, skip_action;
    [Runtime] public bool is_cutscene_reward_obtain;
    /// <summary>Cleared by a scene that gives the town back while its last fade still runs.</summary>
    [Runtime] public bool WaitFadeoutForEndCutScene = true;

    /// <summary>The town's hour, which it gets back after the scene.</summary>
    float? _hourBefore;

    static SceneTownNpc Cast => SceneTownNpc.Instance;

    public void PlayCutScene(ChapterData data) => StartRoutine(nameof(UpdateBehaviourCutScene), data);

    IEnumerator UpdateBehaviourCutScene(ChapterData data)
    {
        current_data = data;
        yield return WaitForStage(data);
        if (StartRoutine($"Scene{data.target}") is { } scene) yield return scene;
        // Only a scene that has failed still holds the town.
        if (tutorial) CutShort();
        else FinishCutScene();
    }

    void FinishCutScene()
    {
        int id = current_data!.id;
        current_data = null;
        BGMManager.Instance.PlayMain(true);
        Next(id);
    }

    IEnumerator BeginCutScene(bool fade_in = true)
    {
        ForgetSkip();
        BlockActive(true);
        // A celebration that began during the fade would be closed unseen at its end.
        StopNudge();
        UIPopupRankup2.delay = true;
        SceneTownWidget.Instance.canvas.Alpha = 0;
        Popups.Close();
        SceneTown.BuildingLandUnselect();
        if (fade_in) yield return WaitForFadeIn(FadeSeconds);
        Begin();
        letter_box.Active = true;
        Cast.Stop();
        ShowEverydayLife(false);
        HoldHour(true);
        ShowSet(true);
        Town.camera.root.Angles = StageAngles;
    }

    /// <summary>What the lines of a scene speak of stands there while it plays: "1001_set" for the scene 1001.</summary>
    void ShowSet(bool shown)
    {
        if (CutSceneManager.Instance.Find($"{current_data?.target}_set") is { } set) set.Active = shown;
    }

    // A scene keeps one hour from its first word to its last. By night it has an evening's light, in which faces can be read, unless the
    // story itself has chosen the hour.
    void HoldHour(bool held)
    {
        const float morning = 7, evening = 17;
        var clock = SceneTownTimeOfDay.Instance;
        if (held)
        {
            _hourBefore ??= SceneTownTimeOfDay.value;
            if (USER.User.me.play_time.hour == 0 && _hourBefore is < morning or > evening) SceneTownTimeOfDay.value = evening;
        }
        else if (_hourBefore is { } hour)
        {
            SceneTownTimeOfDay.value = hour;
            _hourBefore = null;
        }
        clock.run = !held;
    }

    IEnumerator EndCutScene(bool fade_out = true)
    {
        ForgetSkip();
        skip_button.Active = skip_dialogue_button.Active = false;
        Cast.Init();
        SceneTownWidget.Instance.canvas.Alpha = 1;
        ShowEverydayLife(true);
        HoldHour(false);
        ShowSet(false);
        Town.camera.UpdateRotation();
        // Scenes look closer than a player can.
        if (Town.camera.ZoomRatio() < 0) Town.camera.SetZoom(StoryView.Distance(StoryView.Usual));
        End(false);
        Town.camera.control_update = Town.input_update = false;
        BlockActive(true);
        Popups.Close();
        if (fade_out && WaitFadeoutForEndCutScene) yield return WaitForFadeOut(FadeSeconds);
        else if (fade_out) StartRoutine(WaitForFadeOut(FadeSeconds));
        WaitFadeoutForEndCutScene = true;
        Town.camera.control_update = Town.input_update = true;
        BlockActive(false);
        letter_box.Active = false;
    }

    void ForgetSkip()
    {
        is_cutscene_reward_obtain = false;
        skip = skip_action = null;
    }

    static void ShowEverydayLife(bool shown)
    {
        Town.camera.Overlay.Enabled = shown;
        Town.camera.Value.Show(shown, "Guest");
        Town.camera_height.above = shown ? 1 : 0;
        LookAt(Town.camera.root.Position);
    }

    public void OnSkip() => AskToSkipScript(() =>
    {
        if (skip_button.Active) CutShort();
    });

    void CutShort()
    {
        StopRoutines();
        // With the scene's own routines end those that have nothing to do with it: rows and lessons that wait for the stage, and the mine's watchers.
        advance_list.RemoveAll(id => id != current_data?.id);
        _due.Clear();
        WatchMineTools();
        SceneTownDialogue.Instance.Exit();
        Town.camera.root.KillTweens();
        Town.camera.child.KillTweens();
        skip?.Invoke();
        skip_action?.Invoke();
        StartRoutine(EndSkippedScene());
    }

    // The next row begins only when this scene has given the town back, or its end would undo that row's beginning.
    IEnumerator EndSkippedScene()
    {
        yield return EndCutScene();
        FinishCutScene();
    }

    /// <summary>Makes a gift part of the scene: skipping before <see cref="WaitForGift"/> gives it, too.</summary>
    void PromiseGift(List<TownGlobalSetting.GAME_REWARD.ITEM> gift) => skip_action = () =>
    {
        if (is_cutscene_reward_obtain) return;
        foreach (var item in gift)
        {
            UI.BaseObjectMovement.delay = 0;
            GameEvent.Obtain(item.id, item.count, new(UITools.Half, 0));
        }
    };

    /// <summary>Ends with the blocker on. The popup pays as it opens.</summary>
    IEnumerator WaitForGift(List<TownGlobalSetting.GAME_REWARD.ITEM> gift, string title)
    {
        GiftPopup(gift, Localization.Get(title)).Open(false, false);
        is_cutscene_reward_obtain = true;
        yield return WaitForPopupClose(RewardPopup);
    }

    // It is saved with the row that gives it, so that a restart cannot bring it twice.
    static UIPopupReward GiftPopup(List<TownGlobalSetting.GAME_REWARD.ITEM> gift, string title) =>
        UIPopupReward.Popup(RewardPopup).SetTitle(title).SetSave(false)
            .AddList(gift.Select(item => new Item(item.id, item.count)));

    // ------- commands

    void PlaySceneMusic() => BGMManager.Instance.PlaySub(bg, true);

    public static void SetCameraPositionAndZoom(float x, float z, float zoom)
    {
        LookAt(new(x, 0, z));
        Town.camera.SetZoom(StoryView.Distance(zoom));
    }

    public static void SetCameraRotation(float x, float y, float z) =>
        Town.camera.root.WorldRotation = Turn.FromAngles(new(x, y, z));

    public static void MoveCamera(float x, float z, float time) =>
        Town.camera.root.MoveTo(new(x, 0, z), time, Axes.X | Axes.Z).Eased(Ease.Linear);

    public static void ZoomCamera(float zoom, float time) => StoryView.ZoomIn(zoom, time);

    /// <summary>Clears the stage of what the player has built on it, and of what grows on closed land.</summary>
    public static void HideBuilding() => ShowOnStage(false);
    public static void ShowBuilding() => ShowOnStage(true);

    static void ShowOnStage(bool shown)
    {
        Town.camera.Value.Show(shown, "Building");
        if (Ground.Current != null) Ground.Current.ShowThickets(shown);
    }

    public static void SetNpcPositionAndRotation(SceneObject npc, float x, float y, float z, float rotation,
        string motion = "")
    {
        npc.KillTweens();
        npc.WorldPosition = StoryView.OnGround(new(x, y, z));
        RotateNpc(npc, rotation);
        if (motion != "") SceneTownNpc.PlayMotion(npc, motion);
    }

    public static void RotateNpc(SceneObject npc, float rotation) =>
        npc.WorldRotation = Turn.FromAngles(new(0, rotation, 0));

    public static void Face(SceneObject npc, float x, float z) => npc.LookAt(new(x, npc.WorldPosition.Y, z));

    public static void CrossFadeNpcMotion(SceneObject npc, string motion) =>
        npc.Get<Animator>()!.CrossFadeNormalized(motion, MotionBlend);

    /// <summary>Evenly, up and down with the ground.</summary>
    public static Tweener MoveNpc(SceneObject npc, float x, float z, float time, string motion = "")
    {
        if (motion != "") CrossFadeNpcMotion(npc, motion);
        return npc.MoveTo(new(x, 0, z), time, Axes.X | Axes.Z).Eased(Ease.Linear)
            .OnStep(() => npc.WorldPosition = StoryView.OnGround(npc.WorldPosition with { Y = 0 }));
    }

    /// <summary>The same, facing where it goes.</summary>
    public static Tweener Walk(SceneObject npc, float x, float z, float time, string motion = "walk")
    {
        Face(npc, x, z);
        return MoveNpc(npc, x, z, time, motion);
    }

    static SceneObject Prop(string name) =>
        CutSceneManager.Instance.Find(name) ?? throw new InvalidDataException($"There is no prop '{name}'");

    public static SceneObject TurnOnCutSceneObject(string name) => Switch(name, true);
    public static SceneObject TurnOffCutSceneObject(string name) => Switch(name, false);

    static SceneObject Switch(string name, bool on)
    {
        var prop = Prop(name);
        prop.Active = on;
        return prop;
    }

    public static SceneObject PlayCutSceneParticle(string name)
    {
        var prop = TurnOnCutSceneObject(name);
        prop.GetBelow<Particles>(inactive: true)!.Play();
        return prop;
    }

    public static SceneObject PlayCutSceneMotion(string name, string motion)
    {
        var prop = Prop(name);
        foreach (var animator in prop.GetAllBelow<Animator>()) animator.Play(motion);
        return prop;
    }

    // ------- waits

    /// <summary>A dialogue that ends with the blocker on.</summary>
    public IEnumerator WaitForCutSceneScript(int id)
    {
        BlockActive(false);
        yield return WaitForDialogue(id);
        BlockActive(true);
    }

    /// <summary>Says on the covered screen that time passes.</summary>
    public IEnumerator WaitMessage(float time)
    {
        fade_label.Active = true;
        yield return time;
        fade_label.Active = false;
    }

    public static IEnumerator WaitForMoveNpc(SceneObject npc, float x, float z, float speed, string motion = "walk") =>
        WaitForMoveNpcs([npc], [new(x, z)], speed, motion);

    /// <summary>All walk to their x and z; it ends when the last of the list has arrived.</summary>
    public static IEnumerator WaitForMoveNpcs(SceneObject[] npcs, Vector2[] places, float speed, string motion)
    {
        Tweener? last = null;
        foreach (var (npc, place) in npcs.Zip(places))
        {
            float way = Vector2.Distance(new(npc.WorldPosition.X, npc.WorldPosition.Z), place);
            last = Walk(npc, place.X, place.Y, way / speed, motion);
        }
        while (last is { Playing: true }) yield return null;
    }
}
