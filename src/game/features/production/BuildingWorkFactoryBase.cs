using ECS;
using Engine;
using R3;
using USER;
using Job = TOWN.ECS.Product.Item;

namespace TOWN;

/// <summary>The places that a building has, and that it can ever have.</summary>
[Record]
public class CAPACITY
{
    public int count, total;
}

/// <summary>
/// What factories and workshops share: recipes, the busy look, the balloon of finished goods, and the way from a
/// finished job into the barn. Times are epoch seconds of the server's clock.
/// </summary>
public abstract class BuildingWorkFactoryBase : BuildingWork
{
    /// <summary>What one sandglass takes off a job.</summary>
    protected const int SandglassSeconds = 1800;

    [Record]
    public class ACTION
    {
        public TOWN.ACTION.ActionCollection? @default, idle, play;

        public void Init()
        {
            foreach (var actions in new[] { @default, idle, play })
                if (actions != null) actions.Init();
        }
    }

    public ACTION action = new();
    [InjectDependency, Runtime] public ECS.EntityManager entity_manager = null!;
    /// <summary>What its popup offers, in that order.</summary>
    [Runtime] public List<RecipeData> recipes = [];

    BuildingProductComplete2? ui_complete;

    public BuildingProductData Data => (BuildingProductData)building.data!;
    public abstract bool HasFinishedGoods { get; }

    /// <summary>Null in a friend's town, and for a building that runs inside the work center.</summary>
    public BuildingProductComplete2? CompleteWidget
    {
        get
        {
            if (!SceneTown.owner || building.goCenter == null || building.do_not_load_model) return null;
            if (ui_complete != null && ui_complete.target == Object) return ui_complete;
            var widget = SceneTownWidget.Instance.Add("product_complete", Object, mark, _ => OnSelectWidget());
            return ui_complete = (BuildingProductComplete2?)widget;
        }
    }

    protected static long Now => SyncTimeControl.Instance.EpochSeconds;

    protected override void Awake() => InjectionManager.ResolveDependency(this);

    public override bool IsSerialize() => true;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        BuildingHelper.LowBatteryMode(Object);
        action.Init();
    }

    public override void Load()
    {
        SceneTown.objectSelected.Subscribe(_ => ChangeState()).AddTo(this);
        base.Load();
        ChangeState();
    }

    /// <summary>Brings the town's flags and the building's look up to date.</summary>
    public abstract void ChangeState();

    /// <summary>Its time option has just been raised: the running jobs gain by it too.</summary>
    public abstract void ShortenForUpgrade();

    public void OnSelectWidget()
    {
        if (!UIPopupRoot.Instance.IsOpen()) SceneTown.Instance.BuildingSelect(building);
    }

    /// <summary>The seconds that the last raise of the time option has taken off a recipe.</summary>
    public long GetDurationForUpgradeTimeRemove(RecipeData? recipe) => GainOfRaise(Data.id, recipe);

    public static long GainOfRaise(int maker, RecipeData? recipe)
    {
        int whole = recipe?.make_time ?? 0;
        int now = BuffHelper.GetUpgradeValue(User.me, maker, BuildingUpgradeBuff.TIME_REDUCE);
        int before = BuffHelper.GetPrevUpgradeValue(User.me, maker, BuildingUpgradeBuff.TIME_REDUCE);
        return (long)(now * .01f * whole) - (long)(before * .01f * whole);
    }

    /// <summary>Takes one sandglass; false, and the player is told, when he has none.</summary>
    protected static bool SpendSandglass()
    {
        if (User.me.info.Point < 1)
        {
            UIToast.Message(Localization.Get("527 No sandglass left."));
            return false;
        }
        GameEvent.Publish(GameEvent.BEHAVIOUR.POINT_USE, count: 1);
        return true;
    }

    /// <summary>The cash that ends a job now. The tutorial shows it for nothing.</summary>
    public static int PriceToFinish(Job job) =>
        UIPopupBase.IsTutorial ? 0 : SyncTimeControl.Instance.toCash(job.Remaining(Now));

    protected static int Reduced(RecipeData? recipe, int percent)
    {
        int whole = recipe?.make_time ?? 0;
        return whole - (int)MathF.Round(percent * .01f * whole);
    }

    /// <summary>Buffs and reminders count in ticks.</summary>
    public static long TicksOf(long epochSeconds) =>
        TimeControl.toDateTime(epochSeconds * TimeControl.echoTickPerSecond) + TimeControl.HOUR_9;

    protected static bool Lucky(int percent) => Dice.Range(1, 101) <= percent;

    protected static void Execute(TOWN.ACTION.ActionCollection? actions)
    {
        if (actions != null) actions.Execute();
    }

    protected int HandleOf(TownStateID flag) => TownState.Instance.GetHandle(flag, building.ID);

    protected static Job ReadJob(IData record)
    {
        int id = record.GetInt("ID") ?? 0;
        return new()
        {
            id = id,
            count = record.GetInt("Count") ?? 0,
            duration = record.GetInt("Duration") ?? 0,
            start_time = record.GetLong("StartTime") ?? 0,
            time = SyncTimeControl.Instance.GetDateTimeTicksToEpochSeconds(record.GetLong("Time") ?? 0),
            data = GameDatabaseSearch.Recipe(id),
        };
    }

    protected static IData NewRecord() => new GameSparksData();

    protected static void TellWorkCenter() =>
        BuildingWorkWorkCenter.GetNewMessage().Send(BuildingWorkWorkCenter.MESSAGE_ACTION.REFRESH_WIDGET);
}

public class BuildingWorkFactoryBase<T> : BuildingWorkProxy<T> where T : BuildingWorkFactoryBase<T>, new();
