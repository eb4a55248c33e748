using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// The event island. It keeps the player's place on the event's ladder of stages; its popup takes the materials. A new
/// group of stages gives it another model.
/// </summary>
public class BuildingWorkUpgradableBuilding2 : EventSquareWork
{
    public enum STATE { NONE = -1, WAIT, UPGRADE, UPGRADE_COMPLETE, END }

    [Runtime] public int event_id;
    /// <summary>The stage that comes next.</summary>
    [Runtime] public int data_id;
    [Runtime] public STATE state;
    /// <summary>The end of a timed change of the building, in ticks of the server's clock.</summary>
    [Runtime] public long upgrade_time;
    /// <summary>Nothing is owed at the end of the event.</summary>
    [Runtime] public bool IsRewarded;
    /// <summary>When the pass last gave its daily gift, in epoch seconds.</summary>
    [Runtime] public long pass_daily_reward_obtain_time;
    [Runtime] public SceneObject? upgrade_model;
    [Runtime] public NPCWidget? widget;

    int UPGRADABLEBUILDING_START, UPGRADABLEBUILDING_AVALIABLE, UPGRADABLEBUILDING_NEXTABLE, UPGRADABLEBUILDING_COMPLETE;
    EventUpgradableBuildingData? data;

    static SyncTimeControl Clock => SyncTimeControl.Instance;

    /// <summary>Null on the empty square between two events.</summary>
    public EventUpgradableBuildingData? Data
    {
        get
        {
            if (event_id < 1 || data_id < 1) StartDataSetting();
            return data?.id == data_id ? data : data = IslandStages.Find(data_id);
        }
    }

    public override EventUpgradableBuildingData? Stage => Data;
    public EventUpgradableBuildingData? Next => Data?.Following;

    public bool HasPass => Data is { } stage && GameSparksContents.Instance.purchase.pass.HasUpgradeablePass(stage.event_id);

    public static BuildingWorkUpgradableBuilding2? Find() => IslandStages.Building as BuildingWorkUpgradableBuilding2;

    protected override void Awake()
    {
        UPGRADABLEBUILDING_START = TownState.Instance.GetHandle(TownStateID.UPGRADABLEBUILDING_START);
        UPGRADABLEBUILDING_AVALIABLE = TownState.Instance.GetHandle(TownStateID.UPGRADABLEBUILDING_AVALIABLE);
        UPGRADABLEBUILDING_NEXTABLE = TownState.Instance.GetHandle(TownStateID.UPGRADABLEBUILDING_NEXTABLE);
        UPGRADABLEBUILDING_COMPLETE = TownState.Instance.GetHandle(TownStateID.UPGRADABLEBUILDING_COMPLETE);
    }

    protected override void Start() => GameEvent.onStorageUpdate.Where(_ => state is STATE.WAIT or STATE.END).Subscribe(_ =>
    {
        UpdateWidget();
        ChangeTownState();
    }).AddTo(this);

    public void StartDataSetting()
    {
        if (IslandStages.FirstOf(building.ID) is not { } first) return;
        event_id = first.event_id;
        data_id = first.id;
        Save(false);
    }

    public override bool CanStorage() => false;

    public override void Load()
    {
        base.Load();
        UpgradeResourceCheck();
        UpdateWidget();
        ChangeTownState();
    }

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddNumber("eventBuildingData_EventID", event_id).AddNumber("eventBuildingData_Id", data_id).AddNumber("state", (int)state)
            .AddNumber("upgrade_time", upgrade_time).AddBoolean("IsRewarded", IsRewarded)
            .AddNumber("pass_daily_reward_obtain_time", pass_daily_reward_obtain_time);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        event_id = stream.GetInt("eventBuildingData_EventID") ?? 0;
        data_id = stream.GetInt("eventBuildingData_Id") ?? 0;
        state = (STATE)(stream.GetInt("state") ?? 0);
        upgrade_time = stream.GetLong("upgrade_time") ?? 0;
        IsRewarded = stream.GetBoolean("IsRewarded") ?? false;
        pass_daily_reward_obtain_time = stream.GetLong("pass_daily_reward_obtain_time") ?? 0;
    }

    protected override void Update() => CheckState();

    public void CheckState()
    {
        if (state != STATE.UPGRADE || Clock.date_time_now < upgrade_time || Next is not { } next) return;
        if (next.group >= IslandStages.Beyond) state = STATE.UPGRADE_COMPLETE;
        else
        {
            state = STATE.WAIT;
            upgrade_time = 0;
            data_id = next.id;
        }
        Save(false);
        Refresh();
    }

    public void Refresh()
    {
        UpgradeResourceCheck();
        UpdateWidget();
        ChangeTownState();
    }

    /// <summary>The site, or the wrapping, around a building that is being changed.</summary>
    public void UpgradeResourceCheck()
    {
        if (upgrade_model != null) upgrade_model.Destroy();
        upgrade_model = state switch
        {
            STATE.UPGRADE => BuildingModels.Cover("build", building.data!, Object),
            STATE.UPGRADE_COMPLETE => BuildingModels.Cover("ready", building.data!, Object),
            _ => null,
        };
    }

    public void UpdateWidget()
    {
        widget = null;
        if (SceneTownWidget.Instance == null) return;
        SceneTownWidget.Instance.Remove(building.Object);
        if (!SceneTown.owner || Data is not { } stage) return;
        switch (state)
        {
            case STATE.WAIT when stage.index == IslandStages.Beyond:
                ShowMark(upgrade: true, done: false);
                break;
            case STATE.WAIT when stage.IsReady:
            case STATE.END when AssetHelper.HaveItem(stage.Bundle):
                ShowMark(upgrade: false, done: false);
                break;
            case STATE.UPGRADE:
                SceneTownWidget.Instance.AddTimer(building.Object, mark, upgrade_time, stage.time * TimeSpan.TicksPerSecond, building);
                break;
            case STATE.UPGRADE_COMPLETE:
                ShowMark(upgrade: true, done: true);
                break;
        }
    }

    void ShowMark(bool upgrade, bool done) => widget = SceneTownWidget.Instance.Add("upgradable_building_widget", building.Object, mark,
        _ => SceneTown.Instance.BuildingSelect(building), bubble => ((UpgradableBuildingWidget)bubble).Show(upgrade, done));

    public void ChangeTownState()
    {
        var stage = Data;
        bool changes = stage?.index == IslandStages.Beyond && state == STATE.WAIT;
        TownState.Instance.SetValue(UPGRADABLEBUILDING_START, stage is { group: 1, index: 0 });
        TownState.Instance.SetValue(UPGRADABLEBUILDING_AVALIABLE, stage != null && stage.index != IslandStages.Beyond && stage.IsReady);
        TownState.Instance.SetValue(UPGRADABLEBUILDING_NEXTABLE, changes);
        TownState.Instance.SetValue(UPGRADABLEBUILDING_COMPLETE, changes);
    }

    public bool IsDailyObtainablePassReward() =>
        HasPass && pass_daily_reward_obtain_time / TimeSpan.SecondsPerDay != DayCount.UtcDay;

    public override SceneObject? OpenPopup() =>
        Data == null ? null : UIPopupRoot.Instance.Open("town_event_island", this);
}
