using AzureClient;
using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The tree of a subscription: one fruit on each day (UTC) of its month, after which it stays as a decoration.</summary>
public class BuildingWorkCurrencyTree : BuildingWork
{
    const long Day = 86_400;
    const int Cash = (int)KZMType.BlueStone;

    /// <summary>When its month began and its last fruit was picked, in epoch seconds; 0 before the first.</summary>
    [Runtime] public long start_time, obtain_time;
    /// <summary>By how many seconds the clock of the waits led the date when the month began.</summary>
    [Runtime] public long lead;
    /// <summary>The fruit come out of the leaves: when the tree or the town appears, and once a picked one has been collected.</summary>
    public Timeline start = null!;

    NPCWidget? widget;
    bool _loaded;

    static long Now => SyncTimeControl.Calendar.EpochSeconds;
    static long Lead => SyncTimeControl.Instance.EpochSeconds - Now;
    long LastDay => start_time / Day + TownGlobalSetting.Instance.purchase.month_subscribe_max_day - 1;

    public SubscribePurchaseData? Package => GameDatabase.Instance.subscribe_packages.Find(row => row.values.Get(0)?.id == building.ID);
    public long DaysLeft => Math.Max(1, LastDay - Now / Day);

    public bool IsObtainAble() => obtain_time / Day != Now / Day && obtain_time / Day != DayCount.UtcDay;
    public bool CheckIsLast() => Now / Day >= LastDay;

    /// <summary>It has borne its last fruit. A date beyond its month may only have stood wrong, so then the tree waits for the next day.</summary>
    bool IsSpent => obtain_time / Day == LastDay || obtain_time / Day > LastDay && Now / Day > obtain_time / Day;

    public override bool IsSerialize() => true;
    public override bool CanStorage() => false;
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_month_subscribe_obtain_popup", this);

    protected override void Start() => GameEvent.onPostLoadComplete.Subscribe(_ => start.Play()).AddTo(this);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        (start_time, lead) = (Now, Lead);
        obtain_time = 0;
    }

    public override void OnConstruct(bool isRebuild)
    {
        (start_time, lead) = (Now, Lead);
        obtain_time = 0;
        _loaded = true;
        Save(true);
    }

    public override void Load()
    {
        base.Load();
        _loaded = true;
        if (!User.me.work.Exists(building.Index)) Save(false);      // its month begins now
        else FollowDate();
    }

    /// <summary>A date that stood back when the month began has been put right: the month moves along, since no time has passed.</summary>
    void FollowDate()
    {
        long skipped = lead - Lead;
        if (skipped <= 0) return;
        // Long nights use the lead up, too, but by hours.
        if (skipped > Day) start_time = Math.Min(start_time + skipped, Now);
        lead = Lead;
        Save(false);
    }

    public override void Save(IData stream) => stream.AddNumber("start_time", start_time).AddNumber("obtain_time", obtain_time).AddNumber("lead", lead);
    public override void Load(IData stream) =>
        (start_time, obtain_time, lead) = (stream.GetLong("start_time") ?? 0, stream.GetLong("obtain_time") ?? 0, stream.GetLong("lead") ?? 0);

    protected override void Update()
    {
        if (!_loaded || !SceneTown.done) return;
        // Not in the reply's handler: a tree whose last reply was lost changes too.
        if (IsSpent && building.Landed) ChangeNextBuild();
        else RefreshWidget(IsObtainAble());
    }

    public void RefreshWidget(bool value)
    {
        if (!value) SceneTownWidget.Instance.Dispose(ref widget);
        else if (widget == null) ShowFruit();
    }

    void ShowFruit() => widget = SceneTownWidget.Instance.Add("building_reward", Object, mark, _ => SceneTown.Instance.BuildingSelect(building),
        bubble => ((NPCWidgetReward)bubble).Set(Cash));

    /// <summary>Picks today's fruit. Cash is paid by the back end.</summary>
    public void Send()
    {
        if (Package is not { fruit_value: var fruit } || !IsObtainAble()) return;
        if (fruit.id == Cash) SendToServer(Package);
        else Picked(fruit, Now);
    }

    void SendToServer(SubscribePurchaseData package)
    {
        var data = new AZRequestData().AddNumber("index", building.Index)
            .AddNumber("start_time", start_time).AddNumber("obtain_time", obtain_time);
        if (CheckIsLast())
            data.AddNumber("building_id_deco", package.next).AddNumber("building_id_system", building.ID)
                .AddString("town_key", UserHelper.GetTown().key);
        var request = GameSparksHelpers.Request("CASH_OBTAIN").SetEventAttribute("cash", package.fruit_value.count)
            .SetEventAttribute("key", CheckIsLast() ? "CURRENCY_TREE_COMPLETE" : "CURRENCY_TREE")
            .SetEventAttribute("data", data);
        ServerPayment.Ask(request, reply => Paid(reply, package.fruit_value));
    }

    void Paid(LogEventResponse reply, Item fruit)
    {
        ServerPayment.BookCash(reply, flying: fruit.count);
        start_time = reply.ScriptData.GetNumberOrDefault("start_time", start_time);
        Picked(fruit, reply.ScriptData.GetNumberOrDefault("obtain_time", Now));
        global::Cash.Gain(fruit.count, "블루젬나무 보상", this).AddNumber("rt_code", 0).AddNumber("index", fruit.id)
            .AddID(building.Index).Send(immediate: true);
    }

    void Picked(Item fruit, long time)
    {
        obtain_time = time;
        Save(true);
        UIPopupReward.Popup().SetTitle(building.data!.name).Add(fruit).SetComplete(Bear).Open(_isView: fruit.id == Cash);
    }

    // By then it may have become a decoration.
    void Bear()
    {
        if (start != null) start.Play();
    }

    public void ChangeNextBuild()
    {
        _loaded = false;
        if (Package is not { } package || building is not Building tree) return;
        tree.Become(package.next);
        Archive.Instance.WorkRemove(tree.Index);
        if (Town2.IsDecoration(tree.ID)) tree.Index = -1;
        tree.AnnounceBuilt();
        Particles.Make("sparkle", tree.Object).Object.Destroy(3);
    }
}
