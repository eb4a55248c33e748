using Engine;
using R3;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// What the airport and the heliport share: boxes that stand in the open, a flight with its timer, and the facts that
/// hints read. Entering a state saves nothing: whoever moves it does.
/// </summary>
public abstract class BuildingWorkAirlift : BuildingWorkBoxes
{
    /// <summary>The boxes that a flight cannot leave without, and for which help can be asked.</summary>
    public const int FullLoad = 3;
    const int OrderHours = 24, Reserves = 6;

    /// <summary>The numbers are saved. Only the heliport has a guest.</summary>
    public enum STATE
    {
        CLOSE, READY, DELIVERY, REWARD, BONUS_REWARD,
        VIP_COMING = 9, VIP_ARRIVAL, VIP_READY, VIP_WAITING, VIP_REWARD, VIP_LEAVING,
    }

    public class BOX
    {
        public readonly ITEM recipe = new(), reward = new();
        public bool open;
        /// <summary>With so many friends it opens by itself; 0 for never.</summary>
        public int open_cost;
        /// <summary>From this level on, hints point at it while it is closed.</summary>
        public int rank;
    }

    public MODEL_BOX[] model_boxs = [];
    /// <summary>What carries the boxes "in" to the aircraft and "out" again.</summary>
    public Animator[] model_lines = [];

    [Runtime] public STATE state;
    [Runtime] public BOX[] boxs = [];
    /// <summary>The goods noted for each box.</summary>
    public readonly int[] reserves = new int[Reserves];
    /// <summary>Seconds.</summary>
    [Runtime] public int delivery_duration;
    /// <summary>In ticks of the server's clock.</summary>
    [Runtime] public long delivery_time, reset_time;
    /// <summary>The open popup follows the state by this.</summary>
    [Runtime] public Action? onMoveState;
    /// <summary>Help can be asked for once an order.</summary>
    [Runtime] public bool isHelpUsed;
    /// <summary>A flight is shortened once.</summary>
    [Runtime] public bool buff_applied;
    [Runtime] public bool ready_to_flight = true;

    protected bool initialize;

    /// <summary>The facts of one building stand in this order, from <see cref="FirstFact"/> on.</summary>
    enum Fact { CHECK, REWARD, EXTEND, RESET_ONE_HOUR_REMAIN, RESET, READY }

    protected abstract TownStateID FirstFact { get; }
    /// <summary>The row of the reminder that it is back.</summary>
    protected abstract int ReturnNotification { get; }
    /// <summary>Under which <see cref="buff_applied"/> is saved.</summary>
    protected abstract string BuffKey { get; }

    public bool IsLoaded => boxs.Take(FullLoad).All(box => box.recipe.complete);

    public override bool TakesGoods => state == STATE.READY;

    public override ITEM Order(int index) => boxs[index].recipe;
    public int GetBoxIndex(BOX box) => Array.IndexOf(boxs, box);

    /// <summary>Draws the next order, in the own town only.</summary>
    public abstract void SelectRecipe();
    /// <summary>Enters a state, with all that follows from it.</summary>
    public abstract void MoveState(STATE next);

    public void OnHelpRequest(BOX box, Action done)
    {
        int index = GetBoxIndex(box);
        if (index >= 0) AskForHelp(index, box.recipe, done);
    }

    protected abstract void AskForHelp(int index, ITEM goods, Action done);

    /// <summary>Puts the aircraft where the state has it.</summary>
    public abstract void UpdateAnimator();

    /// <summary>Shows a loaded state; nothing follows from it.</summary>
    public virtual void SetState(STATE loaded)
    {
        state = loaded;
        UpdateAnimator();
        UpdateBox();
        ChangeState();
    }

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        foreach (var fact in Enum.GetValues<Fact>()) TownState.Instance.GetHandle((int)FirstFact + (int)fact, 0);
    }

    public override void Load()
    {
        base.Load();
        GameEvent.onStorageUpdate.Where(_ => state == STATE.READY).Subscribe(_ => ShowBoxes()).AddTo(this);
        GameEvent.Receive(FRIEND_ACCEPT, FRIEND_ACCEPT_MESSAGE, FRIEND_INVITE, FRIEND_INVITE_MESSAGE)
            .Subscribe(_ => OpenBoxes()).AddTo(this);
        GameEvent.onBuffUpdate.Where(buff => buff.behaviour == BuildingUpgradeBuff.TIME_REDUCE)
            .Subscribe(_ => Shorten()).AddTo(this);
    }

    /// <summary>Starts the building in a host's town.</summary>
    protected void Visit(GameEvent.BEHAVIOUR helped)
    {
        base.Load();
        initialize = true;
        UpdateAnimator();
        WatchHelps(helped);
    }

    // There is one call at a time, so it has been answered.
    protected override void OnHelped() => RemoveBubble();

    public override void Save(IData stream) => stream.AddNumber("state", (int)state)
        .AddNumber("delivery_duration", delivery_duration).AddNumber("delivery_time", delivery_time)
        .AddNumber("reset_time", reset_time).AddBoolean("isHelpUsed", isHelpUsed).AddBoolean(BuffKey, buff_applied)
        .AddDataList("boxs", [.. boxs.Select(Write)]);

    protected virtual IData Write(BOX box, int index) => box.recipe
        .Write(new GameSparksData().AddNumber("index", index), "recipe_")
        .AddBoolean("open", box.open).AddNumber("reserves", reserves[index]);

    public override void Load(IData stream)
    {
        var before = state;
        state = (STATE)(stream.GetInt("state") ?? 0);
        delivery_duration = stream.GetInt("delivery_duration") ?? 0;
        delivery_time = stream.GetLong("delivery_time") ?? 0;
        reset_time = stream.GetLong("reset_time") ?? 0;
        isHelpUsed = stream.GetBoolean("isHelpUsed") ?? false;
        buff_applied = stream.GetBoolean(BuffKey) ?? false;
        foreach (var (index, record) in SavedBoxes(stream, boxs.Length))
        {
            boxs[index].recipe.Read(record, "recipe_");
            boxs[index].reward.Read(record, "reward_");
            boxs[index].open = record.GetBoolean("open") ?? false;
            reserves[index] = record.GetInt("reserves") ?? 0;
        }
        OpenBoxes();
        // Its owner has sent it off, or has it back, while a guest looks on.
        if (!initialize || SceneTown.owner || state == before) return;
        UpdateAnimator();
        if (TakesGoods || SceneTown.objectSelected.Value != building) return;
        UIToast.Message(Localization.Get("trips.boxes_gone"));
        SceneTown.BuildingLandUnselect();
    }

    protected void NoteNewOrder()
    {
        reset_time = SyncTimeControl.Instance.AddHour(OrderHours);
        delivery_time = 0;
    }

    protected void StartFlight()
    {
        int seconds = BuffHelper.ReduceTimeInAirport(User.me, delivery_duration, Now);
        delivery_time = SyncTimeControl.Instance.AddSecond(seconds);
        buff_applied = seconds < delivery_duration;
        isHelpUsed = false;
    }

    void Shorten()
    {
        if (state != STATE.DELIVERY || buff_applied) return;
        int seconds = BuffHelper.ReduceTimeInAirport(User.me, delivery_duration, Now);
        // A buff for something else must not use the one shortening up.
        if (seconds == delivery_duration) return;
        buff_applied = true;
        delivery_time -= (delivery_duration - seconds) * TimeSpan.TicksPerSecond;
        delivery_duration = seconds;
        Save(false);
    }

    void OpenBoxes()
    {
        BoxOpenCheckForFriendCount();
        BoxActiveSetting();
        if (initialize && SceneTown.owner) ShowBoxes();
    }

    public void BoxOpenCheckForFriendCount()
    {
        if (!SceneTown.owner) return;
        int friends = GameSparksContents.Instance.friends.me.GetConnectCount();
        var earned = Array.FindAll(boxs, box => !box.open && box.open_cost > 0 && friends >= box.open_cost);
        if (earned.Length == 0) return;
        foreach (var box in earned) box.open = true;
        Save(false);
        onMoveState?.Invoke();
    }

    public void BoxActiveSetting()
    {
        foreach (var (model, box) in model_boxs.Zip(boxs)) model.ShowPlace(box.open);
    }

    public virtual void UpdateBox()
    {
        foreach (var (model, box) in model_boxs.Zip(boxs).Where(pair => pair.Second.open))
        {
            // Until the aircraft has landed there is no parcel for a picture to float over.
            int pictured = ready_to_flight && !box.reward.complete ? box.reward.id : 0;
            if (state <= STATE.DELIVERY) model.ShowOrder(box.recipe.complete, box.recipe.CanBeFilled);
            else if (state <= STATE.BONUS_REWARD) model.ShowReward(box.recipe.complete, pictured, SelectBuilding);
        }
    }

    /// <summary>Brings the models and the facts up to date.</summary>
    public void ShowBoxes()
    {
        UpdateBox();
        ChangeState();
    }

    public bool HasCheck() => Array.Exists(model_boxs, model => model.check.Active);
    public bool CanExtend() => Array.Exists(boxs, box => !box.open && Level >= box.rank);

    public void ChangeState()
    {
        Set(Fact.REWARD, state == STATE.REWARD);
        Set(Fact.CHECK, state == STATE.READY && HasCheck());
        Set(Fact.EXTEND, state == STATE.READY && CanExtend());
        Set(Fact.READY, ready_to_flight);

        void Set(Fact fact, bool value) => TownState.Instance.SetValue((int)FirstFact + (int)fact, 0, value);
    }

    protected void PlayLines(string motion)
    {
        foreach (var line in model_lines) line.Play(motion);
    }

    public override void SetNotification() => RemindOf(state, delivery_time);
    public override void SetNotification(IData record) => RemindOf((STATE)(record.GetInt("state") ?? 0), record.GetLong("delivery_time") ?? 0);

    void RemindOf(STATE state, long back)
    {
        if (state == STATE.DELIVERY) Remind(ReturnNotification, back);
    }
}
