using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// The cruise port. The ship waits some hours for its boxes and leaves when it is sent, with the rewards that they have
/// earned, or when its time is over; they then come by mail. The next order is drawn as it leaves.
/// </summary>
public partial class BuildingWorkCruise : BuildingWorkBoxes
{
    const int Chapter = 780001, OpeningStep = 2, OpeningLevel = 20, Boxes = 12;
    /// <summary>The target of the buffs that shorten trips.</summary>
    const int Trips = 4;
    const int LeavesSoonNotification = 13, WarningMinutes = 90, IsBackNotification = 15, PatienceMinutes = 60;

    public enum STATE { NONE, WAIT, TRAVEL }

    public class BOX
    {
        public readonly ITEM item = new();
    }

    public Animator animator = null!;

    /// <summary>Of the voyage; 0 before the first.</summary>
    [Runtime] public int id;
    [Runtime] public STATE state;
    /// <summary>When the state began, in ticks of the server's clock.</summary>
    [Runtime] public long time;
    /// <summary>How often help has been asked for this order.</summary>
    [Runtime] public int help_count;
    /// <summary>All are drawn; the voyage says how many of them count.</summary>
    public readonly BOX[] boxs = [.. Enumerable.Range(0, Boxes).Select(_ => new BOX())];
    [Runtime] public List<int> past_recipes = [];
    /// <summary>The open popup follows the timer by this.</summary>
    [Runtime] public Action? onStateChange;
    /// <summary>Minutes; 0 for the usual length.</summary>
    [Runtime] public int travel_time;
    /// <summary>The popup has not unveiled this order yet.</summary>
    [Runtime] public bool IsRefreshRecipe;

    bool init;

    static JsonData.CRUISE Settings => Tables.json_data.cruise;
    static long FillTicks => Settings.fill_time * TimeSpan.TicksPerMinute;

    public CruiseData? Data => field?.id == id ? field : field = Tables.cruise_normal.Find(row => row.id == id);
    public int TravelTime => travel_time > 0 ? travel_time : Settings.travel_time;
    /// <summary>The boxes that count on this voyage.</summary>
    public IEnumerable<BOX> Cargo => boxs.Take(Data?.box_count ?? 0);

    protected override bool IsIntroduced => HasReached(Chapter, OpeningStep);

    public override bool TakesGoods => state == STATE.WAIT;

    public override ITEM Order(int index) => boxs[index].item;

    public override IEnumerable<GameSparksHelps.BASE> Helps =>
        (SceneTown.owner ? Service.cruise : Service.current_help_data?.cruise ?? [])
        .Where(help => !help.isWait && !help.IsExpiry());

    public long GetEndTime() => state switch
    {
        STATE.WAIT => time + FillTicks,
        STATE.TRAVEL => time + TravelTime * TimeSpan.TicksPerMinute,
        _ => long.MaxValue,
    };

    public int GetClearCount() => Cargo.Count(box => box.item.total != 0 && box.item.complete);
    public bool IsAllClear() => Data != null && GetClearCount() >= Data.box_count;
    public int GetHelpRequestableCount() => Data?.help_count ?? 0;
    public bool Contains(int id) => past_recipes.Contains(id) || Array.Exists(boxs, box => box.item.id == id);

    /// <summary>The clock stands still until the player has first looked at the order.</summary>
    public static bool AlreadyTrigger() => TOWN.Chapter.IsCompleteNormalTrigger(TOWN.Chapter.TRIGGER.CRUISE_OPEN);

    public void SetRefreshRecipe(bool unseen, bool need_save)
    {
        IsRefreshRecipe = unseen;
        if (need_save) Save(false);
    }

    public override void Load()
    {
        base.Load();
        if (!SceneTown.owner) return;
        TownState.Instance.GetHandle(TownStateID.CRUISE_FILLABLE);
        GameEvent.onBuffUpdate.Subscribe(Shorten).AddTo(this);
        if (Level < OpeningLevel) return;
        if (state == STATE.NONE)
        {
            SelectCruise();
            state = STATE.WAIT;
            IsRefreshRecipe = true;
            Save(true);
        }
        building.Carry(new ECS.BuildingWorkCruise(building as Building, this));
        Begin();
        PostFormerParcels();
    }

    public override void Visit()
    {
        base.Load();
        Begin();
        WatchHelps(GameEvent.BEHAVIOUR.SOCIAL_CRUISE_HELP);
    }

    void Begin()
    {
        init = true;
        animator.Play(state == STATE.TRAVEL ? "off" : "idle");
        animator.SetBool("dock", state != STATE.TRAVEL);
    }

    public override void Save(IData stream) => stream.AddNumber("ID", id).AddNumber("state", (int)state)
        .AddNumber("time", time).AddNumber("help_count", help_count).AddBoolean("is_refresh_recipe", IsRefreshRecipe)
        .AddDataList("boxs", [.. boxs.Select(Write)])
        .AddNumberList("past_recipes", past_recipes.ToList()).AddNumber("travel_time", TravelTime);

    static IData Write(BOX box, int index) => box.item.Write(new GameSparksData().AddNumber("index", index));

    public override void Load(IData stream)
    {
        bool waited = state == STATE.WAIT;
        id = stream.GetInt("ID") ?? 0;
        state = (STATE)(stream.GetInt("state") ?? 0);
        time = stream.GetLong("time") ?? 0;
        help_count = stream.GetInt("help_count") ?? 0;
        IsRefreshRecipe = stream.GetBoolean("is_refresh_recipe") ?? false;
        foreach (var (index, record) in SavedBoxes(stream, Boxes)) Order(index).Read(record);
        past_recipes = [.. stream.GetIntList("past_recipes") ?? []];
        travel_time = stream.GetInt("travel_time") ?? Settings.travel_time;
        if (SceneTown.owner && AlreadyTrigger()) SleepCheck2();
        // Its owner has sent it off, or has it back, while a guest looks on.
        if (!init || SceneTown.owner) return;
        if (waited && state == STATE.TRAVEL && SceneTown.objectSelected.Value == building) LeaveGuestBehind();
        else animator.SetBool("dock", state != STATE.TRAVEL);
    }

    /// <summary>
    /// Catches up on one missed departure and one missed return, however long the player has been away.
    /// </summary>
    public void SleepCheck2()
    {
        if (time < 1) return;
        if (state == STATE.WAIT && Now >= GetEndTime())
        {
            long left = GetEndTime();
            LeaveUnsent();
            time = left;
        }
        if (state == STATE.TRAVEL && Now >= GetEndTime()) Dock();
    }

    protected override void Update()
    {
        if (!init) return;
        if (AlreadyTrigger()) UpdateState();
        // Else it would leave at the very moment at which the player first looks.
        else if (SceneTown.owner && state == STATE.WAIT) time = Now;
    }

    public void UpdateState()
    {
        if (Now < GetEndTime()) return;
        if (!SceneTown.owner)
        {
            if (state == STATE.WAIT && SceneTown.objectSelected.Value == building) LeaveGuestBehind();
            return;
        }
        if (state == STATE.WAIT) LeaveUnsent();
        else Dock();
        onStateChange?.Invoke();
    }

    void LeaveGuestBehind()
    {
        state = STATE.TRAVEL;
        animator.SetBool("dock", false);
        RemoveBubble();
        UIToast.Message(Localization.Get("477 The ship has left."));
        SceneTown.BuildingLandUnselect();
    }

    public void Depart()
    {
        SelectCruise();
        state = STATE.TRAVEL;
        animator.SetBool("dock", false);
        SetRefreshRecipe(true, need_save: true);
        HelpClear();
    }

    void Dock()
    {
        state = STATE.WAIT;
        time = Now;
        animator.SetBool("dock", true);
        Save(false);
        // Calls that could not be withdrawn when it left would stand in the way of new ones.
        HelpClear();
    }

    void Shorten(BuffData buff)
    {
        if (state != STATE.TRAVEL || buff.behaviour != BuildingUpgradeBuff.TIME_REDUCE || buff.target != Trips) return;
        if (TravelTime < Settings.travel_time) return;
        SetTravelTime();
        Save(false);
    }

    /// <summary>The usual length, less what the running buffs save.</summary>
    public void SetTravelTime() => travel_time = BuffHelper.ReduceTimeInCruise(User.me, Settings.travel_time, Now);

    public void OnHelpRequest(BOX box, int index, Action done) =>
        Service.AddCruiseHelp(building, index, box.item.id, box.item.total, GetEndTime(), done);

    public void HelpClear()
    {
        if (Service.cruise.Count > 0) Service.Clear(building, null);
    }

    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_cruise", this);

    public override void SetNotification()
    {
        if (!HasCompletedWork()) RemindOf(state, time, TravelTime);
    }

    public override void SetNotification(IData record)
    {
        if (IsIntroduced) RemindOf((STATE)(record.GetInt("state") ?? 0), record.GetLong("time") ?? 0, record.GetInt("travel_time") ?? Settings.travel_time);
    }

    static void RemindOf(STATE state, long began, int travelMinutes)
    {
        if (began < 1) return;
        if (state == STATE.WAIT && AlreadyTrigger()) RemindAt(LeavesSoonNotification, began + FillTicks, -WarningMinutes);
        if (state == STATE.TRAVEL) RemindAt(IsBackNotification, began + travelMinutes * TimeSpan.TicksPerMinute, PatienceMinutes);

        static void RemindAt(int notification, long end, int minutes) =>
            Remind(notification, end + minutes * TimeSpan.TicksPerMinute);
    }
}
