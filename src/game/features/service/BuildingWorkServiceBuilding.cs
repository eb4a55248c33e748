using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// A service building that is upgraded step by step: gold starts the work, time passes, materials finish it. Each step is a building of its
/// own in the tables. Nothing is sold here yet.
/// </summary>
public class BuildingWorkServiceBuilding : BuildingWorkServiceOrder
{
    public enum STATE { CLOSE, OPEN, UPGRADE, UPGRADE_COMPLETE }

    public const int FromLevel = 7;

    [Runtime] public STATE state = STATE.OPEN;
    [Runtime] public int sales;
    /// <summary>What the last goal of sales has earned, until it is collected.</summary>
    [Runtime] public List<Item> sale_rewards = [];
    /// <summary>In ticks of the server's clock.</summary>
    [Runtime] public long upgrade_time;
    /// <summary>The step at which it stands, or which is being built.</summary>
    [Runtime] public BuildingServiceUpgradeData? upgrade_data;

    SceneObject? upgrade_model;

    static long Now => SyncTimeControl.Instance.date_time_now;

    public BuildingServiceData Data => (BuildingServiceData)building.data!;
    public BuildingServiceUpgradeData? Next => BuildingHelper.GetNextServiceBuildingUpgrade(building.ID);
    public long UpgradeDuration => upgrade_data!.time * TimeSpan.TicksPerSecond;

    /// <summary>What the step before this one added to the town's style. It counts until the upgrade is unwrapped.</summary>
    public int ScoreBefore => GameDatabaseSearch.Building(Data.upgrades.Find(other => other.step == upgrade_data!.step - 1)?.id ?? 0)?.town_exp ?? 0;

    public bool HasReward() => state == STATE.OPEN && sale_rewards.Count > 0;
    public bool CanUpgrade() => state == STATE.OPEN && Next != null && UserHelper.GetRank() >= upgrade_data!.rank;
    public int GetFullCloseSalesGoal() => upgrade_data?.sale_count ?? int.MaxValue;

    public override bool IsSerialize() => true;
    public override bool CanStorage() => state == STATE.OPEN && base.CanStorage();

    public override void Load()
    {
        upgrade_data = Data.upgrades.Find(step => step.id == building.ID);
        base.Load();
        if (upgrade_data == null) return;
        building.Carry(new ECS.BuildingWorkServiceBuilding(this));
        Show();
    }

    // One that is built in no time is never loaded.
    public override void OnConstruct(bool isRebuild) => Load();

    public override void Save(IData stream) => stream.AddNumber("state", (int)state).AddNumber("close_sales", sales)
        .AddString("close_rewards", string.Concat(sale_rewards.Select(reward => $"[{reward.id},{reward.count}]")))
        .AddNumber("upgrade_time", upgrade_time);

    public override void Load(IData stream)
    {
        state = (STATE)Math.Max((int)STATE.OPEN, stream.GetInt("state") ?? 0);
        (sales, upgrade_time) = (stream.GetInt("close_sales") ?? 0, stream.GetLong("upgrade_time") ?? 0);
        sale_rewards = StringUtility.ConvertToStringArray(stream.GetString("close_rewards")).ConvertAll(reward => new Item(reward));
    }

    protected override void Update()
    {
        if (state == STATE.UPGRADE && Now >= upgrade_time) SetState(STATE.UPGRADE_COMPLETE);
    }

    public override SceneObject? OpenPopup()
    {
        if (upgrade_data == null || UserHelper.GetRank() < FromLevel) return base.OpenPopup();
        if (state == STATE.UPGRADE) return UIPopupRoot.Instance.Open("town_build_quicktime", this);
        if (state == STATE.UPGRADE_COMPLETE) return UIPopupRoot.Instance.Open("town_build_complete", this);
        if (!HasReward()) return UIPopupRoot.Instance.Open("town_service_build", this);
        UIPopupReward.Popup().SetTitle(Data.name).AddList(sale_rewards).Open(false);
        sale_rewards = [];
        SetState(STATE.OPEN);
        GameEvent.Publish(BUILDING_SERVICE_REWARD, building.ID, 1);
        SceneTown.BuildingLandUnselect();
        return null;
    }

    /// <summary>With UPGRADE the building becomes its next step, and another behaviour takes the place of this one.</summary>
    public void SetState(STATE value)
    {
        state = value;
        if (state == STATE.OPEN) sales = 0;
        if (state == STATE.UPGRADE) upgrade_time = SyncTimeControl.Instance.AddSecond(Next!.time);
        Save(true);
        if (state == STATE.UPGRADE) ((Building)building).Become(Next!.id);
        else Show();
    }

    public bool IsNextLevelInstallable()
    {
        if (building is not Building placed || GameDatabaseSearch.Building(Next!.id) is not { } next) return false;
        return SceneTown.Instance.grid.IsBuildingExpandable(next.area, placed.TileLayer, placed.tilePos, placed.Turned(new(next.x, next.y)), placed);
    }

    /// <summary>The rest of the time has been paid for.</summary>
    public void SkipUpgradeTime()
    {
        upgrade_time = Now;
        SetState(STATE.UPGRADE_COMPLETE);
    }

    /// <summary>Takes the step's materials and unwraps the building.</summary>
    public void UpgradeComplete()
    {
        if (state != STATE.UPGRADE_COMPLETE) return;
        var (step, place) = (upgrade_data!, UITools.GetPosition(Object));
        foreach (var need in step.materials) GameEvent.Use(need.id, need.count);
        GameEvent.Publish(EXP_OBTAIN, (int)KZMType.Exp, step.materials.Sum(need => AssetHelper.GetEXP(need.id) * need.count), place);
        SetState(STATE.OPEN);
        building.AnnounceBuilt(scored: ScoreBefore);
        GameEvent.Publish(DECO_SCORE_CALC);
        GameEvent.Publish(BUILDING_SERVICE_UPGRADE_COMPLETE, Data.First, step.step);
        GameEvent.Publish(SERVICE_BUILDING_COUNT, step.step, 1);
        Object.ScaleFrom(new(.7f, .4f, .7f), .9f).Eased(Ease.OutElastic);
        Particles.Make("confetti", building.Object).Object.Destroy(4);
        GuestHelper.SetReactionGuest(building, Dice.Range(4, 8));
        SoundManager2.Instance.Play("upgrade_3");
    }

    void Show()
    {
        if (upgrade_model != null) upgrade_model.Destroy();
        upgrade_model = state < STATE.UPGRADE ? null : BuildingModels.Cover(state == STATE.UPGRADE ? "build" : "ready", Data, Object);
        Get<Model>()!.Enabled = upgrade_model == null;
        UpdateWidget();
    }

    public void UpdateWidget()
    {
        var bubbles = SceneTownWidget.Instance;
        bubbles.Remove(Object);
        if (state == STATE.UPGRADE_COMPLETE) bubbles.Add("building_upgrade_complete", Object, mark, Choose);
        else if (HasReward()) ((NPCWidgetReward)bubbles.Add("building_reward", Object, mark, Choose)!).Set(0);
        else if (state == STATE.UPGRADE) bubbles.AddTimer(Object, mark, upgrade_time, UpgradeDuration, building);

        void Choose(NPCWidget bubble) => SceneTown.Instance.BuildingSelect(building);
    }
}
