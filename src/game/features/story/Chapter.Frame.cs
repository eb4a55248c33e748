using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;
using static KZMEvent;

namespace TOWN;

// The frame of a tutorial stage: taking the town over, giving it back, and the ways to skip.
public partial class Chapter
{
    const int FirstLessonStage = 2, FirstTipStage = 14, CrowdedLevel = 5;
    const string TutorialCompleteCode = "tutcmp", NamePopup = "town_name_setting";

    static readonly KZMEvent[] StartPopups =
    [
        EVENT_NOTICE, EVENT_GAME, TIME_SALE_PKG, GOLD_DISCOUNT_SALE, TIP_DISCOUNT_SALE, STAR_DISCOUNT_SALE, EVENT_SHOP,
        EVENT_ISLAND, RETENTION_REWARD, EVENT_FACEBOOK, SOCIAL_WARNING,
    ];

    /// <summary>The names of the scripts of each stage.</summary>
    public static readonly Dictionary<int, List<string>> tutorial_stage = new()
    {
        [1] = ["Clean"],
        [2] = ["CleanEnd"],
        [3] = ["BuildSunbed"],
        [4] = ["BuildDeco"],
        [5] = ["Guest"],
        [6] = ["RecipeOrder"],
        [7] = ["GuestService"],
        [8] = ["Restaurant"],
        [14] = ["FirstObtainTip"],
        [15] = ["RichFriend"],
        [16] = ["Anniversary"],
        [17] = ["Helipad"],
        [18] = ["MoveIsland"],
        [19] = ["LobbyRenewal"],
        [20] = ["Heliport"],
        [21] = ["VipGuest"],
        [22] = ["BuildingReform"],
        [23] = ["VipCoinGuide"],
        [24] = ["Outro"],
    };

    /// <summary>Covers the screen and takes every tap.</summary>
    public SceneObject block = null!;
    public SceneObject skip_dialogue_button = null!;
    /// <summary>Seconds of rest between two steps of a lesson.</summary>
    public float guide_term = .4f;

    /// <summary>What the one step that is waiting waits for: a tap, the end of a dialogue or of a zoom.</summary>
    [Runtime] public bool complete;
    /// <summary>The script of the running stage, until it has called <see cref="End"/>.</summary>
    [Runtime] public Routine? current;
    [Runtime] public List<SUBJECT> subjects = [];
    /// <summary>The running stage shows a new town rank as a part of its lesson.</summary>
    [Runtime] public bool awaits_town_rank;
    public static bool AwaitsTownRank => Instance != null && Instance.awaits_town_rank;

    /// <summary>Escape has gone down where there is a scene to skip.</summary>
    bool _escaped;

    /// <summary>Counts game events for a step that waits for them.</summary>
    public class SUBJECT : MissionData.SUBJECT
    {
        public int value;
    }

    static UIPopupRoot Popups => UIPopupRoot.Instance;
    static UIPageManager Pages => UIPageManager.Instance;

    void StartTutorial() => GameEvent.Receive().Subscribe(Count).AddTo(this);

    void Count(GameEvent happened)
    {
        foreach (var subject in subjects)
            if (subject.behaviour == happened.behaviour && subject.value < subject.count)
                subject.value += Math.Max(0, CompareEvent(subject, happened));
    }

    IEnumerator UpdateBehaviourTutorial(ChapterData row)
    {
        yield return WaitForQuiet(row);
        if (!tutorial_stage.TryGetValue(row.target, out var scripts)) yield break;
        if (row.target == FirstTipStage)
        {
            yield return WaitForFirstTip();
            yield return WaitForQuiet(row);
        }
        tutorial_id = row.target;
        if (tutorial_id == FirstLessonStage) LogEvent.Send("TutorialBegin");
        foreach (string script in scripts)
        {
            current = StartRoutine(script);
            yield return Attend(current);
            if (tutorial)
            {
                Abandon();
                End(false);
            }
            if (tutorial_id != FirstTipStage) continue;
            LogEvent.Send("TutorialComplete");
            LogEvent.SendAction("TutorialComplete", TutorialCompleteCode);
        }
        tutorial_id = -1;
        Next(row.id);
    }

    /// <summary>
    /// Until the script of a stage or a lesson has ended. One that waits for what cannot come, behind the blocker, would lock the player in for good.
    /// It is stopped, and its runner gives the town back.
    /// </summary>
    IEnumerator Attend(Routine? script)
    {
        const float LongestStandstill = 30;
        float still = 0;
        while (script is { Ended: false } running)
        {
            still = LeavesPlayerWaiting ? still + Time.Delta : 0;
            if (still > LongestStandstill)
            {
                Log.Warning($"The story waits for what does not come, in stage {tutorial_id}");
                running.Stop();
            }
            yield return null;
        }
    }

    /// <summary>There is nothing to tap and nothing to read.</summary>
    bool LeavesPlayerWaiting => (tutorial || isPlay) && IsBlocking && !SceneLoader.Instance.run && !IsTelling;

    bool IsTelling => desc.main.Active || popup.main.Active || black.main.Active || Popups.IsOpen(SceneTownDialogue.Popup) || Popups.IsOpen(LinesPopup)
        || SceneTownDialogue.Instance != null && SceneTownDialogue.Instance.current_data != null;

    // A script that stopped short of its end must not keep the town.
    void Abandon()
    {
        HidePointers();
        StopRoutine(nameof(LoopEvent));
        fade.Object.Active = UIPopupBase.IsTutorial = IsWidgetLock = awaits_town_rank = false;
        SceneTown.objectFollow = null;
        UIEventSystem.IsOverUI = true;
        phase = 0;
        Town.tutorialSelectId = 0;
        EndFree();
    }

    // At one level several popups follow each other, with a frame between them.
    IEnumerator WaitForQuiet(ChapterData row)
    {
        int frames = UserHelper.GetRank() == CrowdedLevel ? 3 : 1;
        for (int quiet = IsStageFree(row) ? 1 : 0; quiet < frames; quiet = IsStageFree(row) ? quiet + 1 : 0) yield return null;
    }

    /// <summary>Also until what the last popup has paid has landed: it would fly across the stage.</summary>
    IEnumerator WaitForStage(ChapterData row)
    {
        do
        {
            yield return WaitForQuiet(row);
            yield return UI.Flights.Landing();
        }
        while (!IsStageFree(row));
    }

    /// <summary>The player is free, on the map of the row, with nothing else to follow.</summary>
    bool IsStageFree(ChapterData row) => !IsTaken && Quiet.IsFree && AppliesHere(row);

    /// <summary>
    /// Takes the town over. Nothing is saved until the row ends, so a stage that is cut off begins anew.
    /// </summary>
    public void Begin()
    {
        tutorial = advance = OwnsScreen = true;
        SceneTownActions.Instance.Stop();
        Pages.Open(-1);
        UIPopupBase.RestorePage = false;
        UIPopupRankup2.delay = true;
        BlockActive(true);
        Popups.Close();
        SceneTown.BuildingLandUnselect();
        LockTown(true);
        Town.camera.control_update = false;
        Archive.Instance.Run = false;
    }

    public void End(bool _play_sound)
    {
        tutorial = OwnsScreen = false;
        BlockActive(false);
        SceneTownActions.Instance.Resume();
        Pages.Default();
        UIPopupBase.RestorePage = true;
        UIPopupRankup2.delay = false;
        current = null;
        LockTown(false);
        Town.camera.control_update = true;
        if (_play_sound) PlaySound("good_1");
    }

    /// <summary>The back key and the town's own input.</summary>
    static void LockTown(bool locked)
    {
        Town.tutorialEscLock = locked;
        Town.input_update = !locked;
    }

    static void PlaySound(string key) => SoundManager2.Instance.Play(key);

    public void BlockActive(bool _isActive) => block.Active = IsBlocking = _isActive;

    /// <summary>The building, staff member or play with this id costs nothing until <see cref="EndFree"/>.</summary>
    public static void BeginFree(int id) => SceneTown.free_object = id;
    public static void EndFree() => SceneTown.free_object = 0;

    public void OnComplete() => complete = true;

    // Not called OnClick and OnPress: the pointer would send these messages to the runner's own object.
    void OnAnyClick(SceneObject go) => complete = go == finger.current;
    void OnAnyPress(SceneObject go, bool state) => complete = state && go == finger.current;

    public static void PopupOpen(string name)
    {
        if (Popups.Find(name) != null) Popups.Open(name);
    }

    public static void PopupTutorialSetting(bool on) => UIPopupBase.IsTutorial = on;

    /// <summary>Waits for so many moments without a popup, a frame apart.</summary>
    public static IEnumerator WaitForAllPopupClose(int _loop_count)
    {
        for (int pass = 0; pass < _loop_count; pass++)
        {
            if (pass > 0) yield return null;
            while (Popups.IsOpen()) yield return null;
        }
    }

    static IEnumerator OpenStartPopup()
    {
        Town.force_esc = true;
        yield return OpenEventPopup();
        yield return OpenNamePopup();
        Town.force_esc = false;
    }

    static IEnumerator OpenEventPopup()
    {
        GameEvent.onOpenEventPopup.OnNext(new() { check_reward = true, types = StartPopups });
        while (SceneTownEventPopup.IsShowing || Popups.IsOpen()) yield return null;
    }

    static IEnumerator OpenNamePopup()
    {
        string name = UserHelper.GetName();
        if (name != "")
        {
            if (User.me.NameIsBanned || SlangFilter.IsContain(name, isMessage: false)) GameSparksContents.Instance.utility.Rename(true);
            yield break;
        }
        PopupOpen(NamePopup);
        yield return WaitForAllPopupClose(1);
    }

    /// <summary>Where a lesson could be offered for skipping. None is: every lesson runs in full.</summary>
    public static IEnumerator WaitForSkipCheck(TutorialSkipData data)
    {
        yield break;
    }

    /// <param name="type">0 for a stage, 1 for a trigger.</param>
    static IEnumerator SkipCheck(int type, int id)
    {
        if (GameDatabase.Instance.tutorial_skips.Find(row => row.type == type && row.id == id) is { } offer)
            yield return WaitForSkipCheck(offer);
    }

    public static void SkipObtainReward(TutorialSkipData data)
    {
        // From the middle of the screen, since a counter rises only with a flight.
        foreach (var item in data.reward) GameEvent.Obtain(item.id, item.count, new(UITools.Half, 0));
    }

    public void OnSkipDialogue() => AskToSkipScript(() => SceneTownDialogue.Instance.Exit());

    // The question must answer to the back key.
    void AskToSkipScript(Action confirmed)
    {
        LockTown(false);
        AskToSkip(confirmed, afterwards: () =>
        {
            if (tutorial || isPlay) LockTown(true);
        });
    }

    static void AskToSkip(Action confirmed, Action? afterwards = null) =>
        UIPopupMessageSystem.Set(Localization.Get("1 Skip"), "", Localization.Get("2 Skip this scene?"),
            (int)UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, confirmed, afterwards, need_cancel: false);

    // In a dialogue Space and Enter are a tap; Escape, once it is let go, is one on the button that skips.
    protected override void Update()
    {
        if (Input.WentDown(Key.Space) || Input.WentDown(Key.Enter))
        {
            Tap(block);
            Tap(Popups.Find(SceneTownDialogue.Popup)!.Find("btn_touch")!);
        }
        var skip = skip_button.Active ? skip_button : skip_dialogue_button;
        if (Input.WentDown(Key.Escape)) _escaped = Pointer.Reaches(skip.Get<Engine.Widget>()!);
        if (!_escaped || Input.Held(Key.Escape) || Input.WentUp(Key.Escape)) return;
        _escaped = false;
        Tap(skip);
    }

    static void Tap(SceneObject shown) => Pointer.Click(shown.Get<Engine.Widget>()!);

    /// <summary>A tap on the blocker moves a dialogue on.</summary>
    public void OnScriptSkip()
    {
        if (Popups.Find(SceneTownDialogue.Popup) is { Active: true } popup) popup.Send("OnTouchScreen");
        if (SceneTownDialogue.Instance != null) SceneTownDialogue.Instance.OnTouchScreen();
    }

    public static void StopNudge()
    {
        if (ActionTownNudge.Instance != null) ActionTownNudge.Instance.Stop();
    }

    public static void ResumeNudge()
    {
        if (ActionTownNudge.Instance != null) ActionTownNudge.Instance.Resume();
    }

    public static string GetTutorialScript(string key) =>
        GameDatabase.Instance.tutorial_scripts.Find(row => row.id == key)?.script ?? key;

    /// <summary>The ground that the camera sees behind a point: looking there puts the point in the middle.</summary>
    public static Vector3 GetGridPositionByTarget(Vector3 point)
    {
        const float Reach = 9000, StepBack = 10;
        var view = Town.camera.child.Forward;
        return Physics.Cast(new(point, view), out var hit, Town.gridMask, Reach)
            || Physics.Cast(new(point - view * StepBack, view), out hit, Town.gridMask, Reach) ? hit.Point : point;
    }
}
