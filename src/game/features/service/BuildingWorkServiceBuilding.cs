using Engine;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// A service building that counts its sales towards a reward and is upgraded step by step: gold starts the work, time
/// passes, materials finish it. Each step is a building of its own in the tables.
/// </summary>
public partial class BuildingWorkServiceBuilding : BuildingWorkServiceOrder
{
    public enum STATE { CLOSE, OPEN, UPGRADE, UPGRADE_COMPLETE }

    /// <summary>From this level on a tap opens its popup.</summary>
    public const int FromLevel = 7;

    const float CelebrationSeconds = 2.5f;
    const int FewestCheering = 4, MostCheering = 7;

    [Runtime] public STATE state = STATE.OPEN;
    /// <summary>In ticks of the server's clock.</summary>
    [Runtime] public long upgrade_time;
    /// <summary>The step at which it stands, or which is being built.</summary>
    [Runtime] public BuildingServiceUpgradeData? upgrade_data;
    /// <summary>The sales of this step were skipped.</summary>
    [Runtime] public bool upgrade_free_pass;

    SceneObject? upgrade_model;

    static long Now => SyncTimeControl.Instance.date_time_now;

    public bool IsUpgrading => state is STATE.UPGRADE or STATE.UPGRADE_COMPLETE;
    public BuildingServiceUpgradeData? Next => BuildingHelper.GetNextServiceBuildingUpgrade(building.ID);
    /// <summary>The step that is finished: while an upgrade runs, the one before.</summary>
    public int StepReached => (upgrade_data?.step ?? 0) - (IsUpgrading ? 1 : 0);
    public long UpgradeDuration => upgrade_data!.time * TimeSpan.TicksPerSecond;

    /// <summary>
    /// What the step before this one added to the town's style. It counts until the upgrade is unwrapped.
    /// </summary>
    public int ScoreBefore => Data.upgrades.Find(other => other.step == upgrade_data!.step - 1)?.data?.town_exp ?? 0;

    public bool CanUpgrade() => state == STATE.OPEN && Next != null && UserHelper.GetRank() >= upgrade_data!.rank;

    protected override SceneObject Shown => upgrade_model != null ? upgrade_model : Object;
    public override bool IsSerialize() => true;
    public override bool CanStorage() => state == STATE.OPEN && base.CanStorage();
    public override bool HoldsSomething => sale_rewards.Count > 0;
    public override bool CheckOrderable() => open && state == STATE.OPEN;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        open = true;
        upgrade_data = Data.upgrades.Find(step => step.id == b.ID);
    }

    public override void Load()
    {
        base.Load();
        if (upgrade_data != null) building.Carry(new ECS.BuildingWorkServiceBuilding(this));
        SetResourceByState();
        UpdateWidget();
    }

    public override void Visit()
    {
        base.Load();
        SetResourceByState();
    }

    public override void Viewer() => ShowUse(true);

    public override void Save(IData stream) => stream.AddNumber("state", (int)state)
        .AddString(RewardsKey, GuestOrder.Write(sale_rewards))
        .AddNumber(SalesKey, sales)
        .AddNumber("upgrade_time", upgrade_time)
        .AddBoolean("upgrade_free_pass", upgrade_free_pass);

    public override void Load(IData stream)
    {
        open = true;
        state = (STATE)Math.Max((int)STATE.OPEN, stream.GetInt("state") ?? 0);
        sale_rewards = GuestOrder.Read(stream.GetString(RewardsKey));
        sales = stream.GetInt(SalesKey) ?? 0;
        upgrade_time = stream.GetLong("upgrade_time") ?? 0;
        upgrade_free_pass = stream.GetBoolean("upgrade_free_pass") ?? false;
    }

    protected override void Update()
    {
        if (state != STATE.UPGRADE || Now < upgrade_time) return;
        SetState(STATE.UPGRADE_COMPLETE);
        UpdateWidget();
    }

    public override bool HasCompletedWork() => UserHelper.GetRank() < FromLevel && !HasReward();
    public override void CompletedWork() => UIToast.Message(Localization.Format("1687 Its upgrades open at level...", FromLevel));

    public override void Select()
    {
        if (upgrade_data != null || !building.OnceLanded || !building.Landed) base.Select();
        else if (!SceneTown.Instance.EditMode)
        {
            FillGuest();
            SceneTown.BuildingLandUnselect();
        }
    }

    /// <summary>Nobody sits down on a building site, in a friend's town either.</summary>
    public override void FillGuest()
    {
        if (!IsUpgrading) base.FillGuest();
    }

    public override SceneObject? OpenPopup()
    {
        FillGuest();
        if (upgrade_data == null) SceneTown.BuildingLandUnselect();
        else if (state == STATE.UPGRADE) return UIPopupRoot.Instance.Open("town_build_quicktime", this);
        else if (state == STATE.UPGRADE_COMPLETE) return UIPopupRoot.Instance.Open("town_build_complete", this);
        else if (sale_rewards.Count == 0) return UIPopupRoot.Instance.Open("town_service_build", this);
        else CollectRewards();
        return null;
    }

    /// <summary>
    /// With UPGRADE the building becomes its next step, and another behaviour takes the place of this one.
    /// </summary>
    public void SetState(STATE value)
    {
        state = value;
        if (state == STATE.UPGRADE)
        {
            BecomeNextStep();
            return;
        }
        if (state == STATE.OPEN) sales = 0;
        if (!IsUpgrading) open = state == STATE.OPEN;
        ShowUse();
        SetResourceByState();
    }

    void BecomeNextStep()
    {
        var next = Next!;
        foreach (var slot in slots) slot.Terminate();
        upgrade_free_pass = false;
        upgrade_time = SyncTimeControl.Instance.AddSecond(next.time);
        Save(true);
        // What has gathered so far was earned at the fee of the old step.
        SceneTownServiceFee.Instance.Settle();
        ((Building)building).Become(next.id);
    }

    public bool IsNextLevelInstallable()
    {
        if (building is not Building placed || GameDatabaseSearch.Building(Next!.id) is not { } next) return false;
        var size = placed.Turned(new(next.x, next.y));
        return SceneTown.Instance.grid.IsBuildingExpandable(next.area, placed.TileLayer, placed.tilePos, size, placed);
    }

    /// <summary>The rest of the time has been paid for.</summary>
    public void SkipUpgradeTime()
    {
        upgrade_time = Now;
        Save(true);
        Update();
    }

    /// <summary>Takes the step's materials; the building is unwrapped once the ring over it has filled.</summary>
    public void UpgradeComplete()
    {
        if (state != STATE.UPGRADE_COMPLETE) return;
        var materials = upgrade_data!.materials;
        foreach (var need in materials) GameEvent.Use(need.id, need.count);
        int exp = materials.Sum(need => AssetHelper.GetEXP(need.id) * need.count);
        GameEvent.Publish(EXP_OBTAIN, (int)KZMType.Exp, exp, UITools.GetPosition(Object));
        state = STATE.OPEN;
        sales = 0;
        // All of it at once: whoever quits before the ring has filled must neither pay again nor lose what the step is worth.
        Save(true);
        int step = upgrade_data.step;
        building.AnnounceBuilt(scored: ScoreBefore);
        GameEvent.Publish(DECO_SCORE_CALC);
        GameEvent.Publish(BUILDING_SERVICE_UPGRADE_COMPLETE, Data.First, step);
        GameEvent.Publish(SERVICE_BUILDING_COUNT, step, 1);
        SceneTownWidget.Instance.Add("land_finish", Object, mark, _ => Unwrap(), Fill);

        static void Fill(NPCWidget ring) => ((NPCServiceComplete)ring).Execute();
    }

    void Unwrap()
    {
        SetState(STATE.OPEN);
        Save(false);
        ThrowConfetti(CelebrationSeconds + 1);
        Object.ScaleFrom(new(.7f, .4f, .7f), .9f).Eased(Ease.OutElastic);
        CallLater(nameof(UpdateWidget), CelebrationSeconds);
        GuestHelper.SetReactionGuest(building, Dice.Range(FewestCheering, MostCheering + 1));
        SoundManager2.Instance.Play("upgrade_3");
    }

    /// <summary>While it is upgraded a site stands in its place, and then a parcel.</summary>
    void SetResourceByState()
    {
        if (upgrade_model != null) upgrade_model.Destroy();
        string cover = state == STATE.UPGRADE ? "build" : "ready";
        upgrade_model = IsUpgrading ? BuildingModels.Cover(cover, Data, Object) : null;
        Get<Model>()!.Enabled = !IsUpgrading;
        if (fittings != null) fittings.Active = !IsUpgrading;
    }

    public void UpdateWidget()
    {
        var bubbles = SceneTownWidget.Instance;
        bubbles.Remove(Object);
        if (!SceneTown.owner) return;
        if (state == STATE.UPGRADE) bubbles.AddTimer(Object, mark, upgrade_time, UpgradeDuration, building);
        else if (HasReward()) ((NPCWidgetReward)Show("building_reward")).Set(0);
        else if (state == STATE.UPGRADE_COMPLETE)
        {
            var ready = (NPCServiceUpgradeComplete)Show("building_upgrade_complete");
            ready.data = upgrade_data!;
            ready.Refresh();
        }

        NPCWidget Show(string name) =>
            bubbles.Add(name, Object, mark, _ => SceneTown.Instance.BuildingSelect(building))!;
    }
}
