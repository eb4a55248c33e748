using System.Collections;
using System.Numerics;
using Engine;
using R3;
using USER;
using static CHAPTER_BEHAVIOUR;
using static GameEvent;

namespace TOWN;

/// <summary>
/// Runs the story: it walks the table of chapters against the player's progress and performs each row that is due.
/// Its scripts are routines, started by name. It lives with the interface, across map moves and visits.
/// </summary>
public partial class Chapter : Component
{
    public const int OpeningId = 10001;
    /// <summary>From here on events greet the player when his town opens.</summary>
    public const int StartPopupsLevel = 5;
    const int AnyMap = 999, IdsPerChapter = 10_000;

    public static Chapter Instance { get; private set; } = null!;

    /// <summary>A story script holds the town.</summary>
    public static bool tutorial;
    /// <summary>The stage that runs; -1 once it has ended.</summary>
    public static int tutorial_id;
    /// <summary>1 while the story visits the rich friend.</summary>
    public static int phase;
    /// <summary>While either is set, nothing in the town answers a tap.</summary>
    public static bool IsBlocking, IsWidgetLock;

    /// <summary>Clouds that part while the view comes down on the town.</summary>
    public SceneObject cloud = null!;
    /// <summary>Seconds between two calls of <see cref="LoopDelayEvent"/>.</summary>
    public float loop_delay = 1;

    [Runtime] public bool load_complete, initialize, advance = true;
    /// <summary>The rows that have begun and not ended, open missions among them.</summary>
    [Runtime] public List<int> advance_list = [];

    int CHAPTER_ADVANCE;

    static SceneTown Town => SceneTown.Instance;
    static USER.Chapter Progress => User.me.chapter;

    bool OwnsScreen { set => TownState.Instance.SetValue(CHAPTER_ADVANCE, value); }

    protected override void Awake()
    {
        Instance = this;
        tutorial = IsBlocking = IsWidgetLock = false;
        tutorial_id = phase = 0;
        CHAPTER_ADVANCE = TownState.Instance.GetHandle(TownStateID.CHAPTER_ADVANCE);
    }

    // The game may be loaded anew in the middle of a script, and these switches would outlive it.
    protected override void OnDestroy()
    {
        tutorial = IsBlocking = IsWidgetLock = false;
        UIPopupBase.IsTutorial = UIPopupRankup2.delay = false;
        UIPopupBase.RestorePage = true;
        SceneTown.objectFollow = null;
        EndFree();
    }

    protected override void Start() => StartRoutine(StartUp());

    IEnumerator StartUp()
    {
        bool visiting = !SceneTown.owner;
        Listen();
        while (!load_complete) yield return null;
        if (!visiting && UserHelper.GetRank() >= StartPopupsLevel) yield return OpenStartPopup();
        if (!visiting && Progress.list.Count == 0) KeepLinaInTheWings();
        StartTutorial();
        StartMission();
        // The view is at home, or where one of those windows has led the player.
        while (!SceneTown.done) yield return null;
        if (Progress.list.Count > 0) yield return ComeDownThroughClouds();
        else Town.camera.SetZoom(StoryView.Distance(StoryView.Usual));
        OwnsScreen = false;
        BlockActive(false);
        Town.input_update = true;
        UIPageManager.Instance.Reset();
        Advance();
        initialize = true;
    }

    void Listen()
    {
        Receive(BEHAVIOUR.SWITCH_USER).Subscribe(_ => TriggerSetting()).AddTo(this);
        TriggerSetting();
        if (SceneTown.owner) OwnsScreen = true;
        onLoadComplete.Where(_ => !load_complete).Subscribe(_ => OnFirstTown()).AddTo(this);
        onMapMoveComplete.Where(_ => SceneTown.owner).Subscribe(_ => OnMapMoved()).AddTo(this);
        onLoadFinish.Where(_ => SceneTown.owner).Subscribe(_ => OnBackInTown()).AddTo(this);
        Receive(BEHAVIOUR.CHAPTER_ADVANCE).Where(_ => initialize).Subscribe(_ => Advance()).AddTo(this);
    }

    void OnFirstTown()
    {
        if (SceneTown.owner) CatchUp();
        if (User.current.chapter.list.Count == 0) UIPageManager.Instance.Open(-1);
        load_complete = true;
        Town.input_update = false;
        TriggerTutorialChangState();
    }

    /// <summary>
    /// For a record from before the story, or from before some of its rows: what lies behind stays behind.
    /// </summary>
    static void CatchUp()
    {
        if (Progress.list.Count == 0 && HasPlayedBefore()) PassOpening();
        foreach (var (key, rows) in ChapterHelper.list)
        {
            if (Progress.GetIndex(key) == 0) continue;
            if (rows[0].front > 0 && !Progress.IsCompleted(rows[0].front)) ChapterHelper.Next(rows[0].front);
            // Rows that were added in the middle would give again what the player has done before the open mission.
            int open = rows.FindLastIndex(row => row.behaviour == MISSION && User.me.mission.Find(row.target) != null);
            for (int index = Progress.GetIndex(key); index < open; index++)
            {
                Apply(rows[index]);
                Progress.SetIndex(key, index + 1);
            }
        }
        bool hasMetLina = Progress.IsCompleted(ChapterHelper.list[OpeningId][^1].id);
        if (hasMetLina && User.me.npc.Find(SceneTownNpc.LinaId) == null) PostLinaAndGerold();
    }

    // The opening needs an untouched island: its first sunbed must be the first thing that was ever built.
    static bool HasPlayedBefore() => UserHelper.GetRank() > 1 || Town.FindBuilding(FirstSunbedIndex) != null;

    /// <summary>Gives the player what the opening would have left, but for its gift.</summary>
    static void PassOpening()
    {
        Progress.SetIndex(OpeningId, ChapterHelper.list[OpeningId].Count);
        User.me.tutorial.Service = Math.Max(User.me.tutorial.Service, TownTutorial.Instance?.service.Length ?? 0);
        UnlockWidget(FirstWidgets);
        UnlockWidget(SecondWidgets);
        Archive.Instance.GuestEnter(true);
    }

    static void KeepLinaInTheWings()
    {
        var lina = Cast.Lina;
        lina.WorldPosition = StoryView.OnGround(LinasEntrance);
        lina.Active = false;
    }

    static void LookAtHome() => LookAt(SceneTown.Home);

    static void LookAt(Vector3 point) => Town.camera.MoveTo2(point, 0);

    IEnumerator ComeDownThroughClouds()
    {
        Town.camera.SetZoom(StoryView.Distance(StoryView.Far));
        cloud.Active = true;
        yield return WaitForCameraZoom(StoryView.Usual, speed: 30, _block: false);
        cloud.Active = false;
    }

    void OnMapMoved()
    {
        var first = SceneTown.first_look_building_index > 0
            ? Town.FindBuilding(SceneTown.first_look_building_index)
            : null;
        SceneTown.first_look_building_index = 0;
        if (first != null) LookAt(GetGridPositionByTarget(first.Object.WorldPosition));
        else if (!Town.camera.tween_moving) LookAtHome();       // it is on its way to what the player came for
    }

    // From the other map, or from a neighbour, with whom a mission may have been finished.
    void OnBackInTown()
    {
        SelectFirstBuilding();
        if (initialize) Advance();
    }

    static void SelectFirstBuilding()
    {
        if (SceneTown.first_select_building_index < 1) return;
        var building = Town.FindBuilding(SceneTown.first_select_building_index);
        SceneTown.first_select_building_index = 0;
        Town.BuildingSelect(building, false, true);
    }

    /// <summary>What becomes of a row that was due.</summary>
    enum Outcome { Consumed, ChapterWaits, RoutineRuns }

    /// <summary>Performs every row that is due, up to the first that takes time.</summary>
    /// <param name="unseen">Only rows that show nothing.</param>
    public void Advance(bool unseen = false)
    {
        int level = UserHelper.GetRank();
        foreach (var (key, rows) in ChapterHelper.list)
            for (int index = Progress.GetIndex(key); index < rows.Count; index++)
            {
                var row = rows[index];
                if (!AppliesHere(row) || !CanBePlayed(level, row) || unseen && !IsUnseen(level, row)) break;
                var outcome = IsOutgrown(level, row) ? Outcome.Consumed : Perform(row, level);
                if (outcome == Outcome.RoutineRuns) return;
                if (outcome == Outcome.ChapterWaits) break;
                Progress.SetIndex(key, index + 1);
                Publish(BEHAVIOUR.CHAPTER_NEXT, row.id, 1);
            }
    }

    static bool AppliesHere(ChapterData row) =>
        (row.map == AnyMap || row.map == SceneTown.map_id) && row.version <= Progress.version;

    public bool CanBePlayed(int level, ChapterData row) =>
        level >= row.rank && (row.front <= 0 || Progress.IsCompleted(row.front)) && !advance_list.Contains(row.id) && !IsAskedAlready(level, row);

    /// <summary>A character asks for one thing at a time: the next errand waits until this one is done, or until it runs out itself.</summary>
    static bool IsAskedAlready(int level, ChapterData row) =>
        row.behaviour == NPC_ORDER && !IsOutgrown(level, row) && UserHelper.GetNpc().GetOrder(row.target) > 0;

    static bool IsOutgrown(int level, ChapterData row) => row.max_rank > 0 && level >= row.max_rank;

    static bool IsUnseen(int level, ChapterData row) => IsOutgrown(level, row)
        || row.behaviour is NONE or NUDGE_ACTIVE or WIDGET_ACTIVE or BUILDING_SELECTABLE
        || row.behaviour == PACKAGE_START_OPEN && !OffersStartPackage(row, level);

    /// <summary>
    /// Whether the story has something to show now. A chapter that waits on the other map ends the search.
    /// </summary>
    public bool HasNext()
    {
        foreach (var (key, rows) in ChapterHelper.list)
        {
            if (rows.ElementAtOrDefault(Progress.GetIndex(key)) is not { } row) continue;
            if (!AppliesHere(row)) return false;
            bool isGiven = row.behaviour == MISSION && User.me.mission.Find(row.target) is { accept: true };
            if (CanBePlayed(UserHelper.GetRank(), row) && row.behaviour != EVENT_TRIGGER && !isGiven) return true;
        }
        return false;
    }

    /// <summary>
    /// What the story waits for before its next mission: that the player comes to the other map, or else a level of his. That is 0 while it has
    /// something for him now, or no more missions.
    /// </summary>
    public static (int Level, int? Map) WaitsFor()
    {
        int next = int.MaxValue;
        foreach (var (key, rows) in ChapterHelper.list)
        {
            int index = Progress.GetIndex(key);
            if (rows.ElementAtOrDefault(index) is not { } row || row.version > Progress.version || row.behaviour == EVENT_TRIGGER) continue;
            if (row.front > 0 && !Progress.IsCompleted(row.front)) continue;
            // The story does not wait for an errand.
            if (rows.Skip(index).FirstOrDefault(one => one.behaviour == MISSION
                && GameDatabaseSearch.Mission(one.target)!.type == MissionData.TYPE.EVENT) is not { } mission) continue;
            bool isDue = row.rank <= UserHelper.GetRank();
            if (AppliesHere(row)) next = Math.Min(next, isDue ? 0 : mission.rank);
            else if (isDue && Maps.IsOpen(row.map)) return (0, row.map);
        }
        return (next == int.MaxValue ? 0 : next, null);
    }

    Outcome Perform(ChapterData row, int level)
    {
        if (row.time != -1) PinHour(row);
        if (Town != null) Town.camera.root.CompleteTweens();
        return row.behaviour switch
        {
            TUTORIAL => Run(nameof(UpdateBehaviourTutorial), row),
            MISSION => GiveMission(row),
            CUTSCENE => Run(nameof(UpdateBehaviourCutScene), row),
            CHAPTER_BEHAVIOUR.INTRO => Run(nameof(Intro), row),
            EVENT_TRIGGER => AdvanceEventTrigger(row) ? Outcome.Consumed : Outcome.ChapterWaits,
            PACKAGE_START_OPEN => OfferStartPackage(row, level),
            > PACKAGE_START_OPEN => Outcome.ChapterWaits,
            _ => Apply(row),
        };
    }

    static void PinHour(ChapterData row)
    {
        User.me.play_time.SetHour(row.id / IdsPerChapter, row.time);
        SceneTownTimeOfDay.Instance.SetHour(User.me.play_time.hour, row.time_interpolation);
    }

    Outcome Run(string routine, ChapterData row)
    {
        advance_list.Add(row.id);
        StartRoutine(routine, row);
        // The first tip may be long in coming, and nothing tells the player that the story waits for it.
        return row.behaviour == TUTORIAL && row.target == FirstTipStage ? Outcome.ChapterWaits : Outcome.RoutineRuns;
    }

    Outcome GiveMission(ChapterData row)
    {
        // One that is not accepted has not been told: the game ended, or a scene was skipped, before its turn came.
        if (User.me.mission.Find(row.target) is not { } given || !given.accept && !given.reward) return Run(nameof(UpdateBehaviourMission), row);
        if (given.reward) return Outcome.Consumed;
        advance_list.Add(row.id);
        return Outcome.ChapterWaits;
    }

    static bool OffersStartPackage(ChapterData row, int level) => level == row.rank && EventHelper.special.Check();

    Outcome OfferStartPackage(ChapterData row, int level)
    {
        if (OffersStartPackage(row, level)) PopupOpen("town_event_shop");
        return Outcome.Consumed;
    }

    static Outcome Apply(ChapterData row)
    {
        switch (row.behaviour)
        {
            case BUILDING_REPAIR:
                Publish(BEHAVIOUR.BUILDING_REPAIRS_AVAILABLE, row.target, 1);
                break;
            case NPC_LOCATION:
                UserHelper.GetNpc().SetIndex(row.target, row.value);
                Publish(BEHAVIOUR.CHAPTER_NPC_LOCATION_START, row.target);
                break;
            case NPC_ORDER:
                UserHelper.GetNpc().SetOrder(row.target, row.value);
                Publish(BEHAVIOUR.CHAPTER_NPC_ORDER_START, row.target);
                break;
            case WIDGET_ACTIVE:
                User.me.widget.Add(row.target);
                Publish(BEHAVIOUR.CENTER_WIDGET_ACTIVE);
                Save();
                break;
            case NUDGE_ACTIVE:
                User.me.tutorial.SetNudge(true);
                break;
            case MAP_OPEN:
                User.me.map_state.Open(User.me.map_state.FindMapState(row.target).id, save: true);
                // Whoever comes back from the first flight finds the gate finished, and unwraps it.
                User.me.construct.Add(GateIndex, SyncTimeControl.Instance.date_time_now, true, 0);
                break;
        }
        return Outcome.Consumed;
    }

    /// <summary>Ends a row that took time, saves, and goes on with the story.</summary>
    public void Next(int id)
    {
        advance_list.Remove(id);
        ChapterHelper.Next(id);
        Save();
        Publish(BEHAVIOUR.CHAPTER_NEXT, id, 1);
        if (SceneTown.owner) Advance();
    }

    /// <summary>Sends all that has changed, also what a script has held back. The next row may hold back what follows.</summary>
    public static void Save()
    {
        Archive.Instance.Run = true;
        Archive.Instance.Scan();
        Archive.Instance.Flush();
    }

    /// <summary>Calls in every frame until it is stopped by name.</summary>
    public IEnumerator LoopEvent(Action? call)
    {
        while (true)
        {
            call?.Invoke();
            yield return null;
        }
    }

    public IEnumerator LoopDelayEvent(Action? call)
    {
        while (true)
        {
            call?.Invoke();
            yield return loop_delay;
        }
    }
}
