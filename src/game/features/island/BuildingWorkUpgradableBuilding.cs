using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// An event building that is worked on: every stage has a time and a reward, and the last stage of a group turns it into the
/// next building. When all are done, a last group of stages repeats for ever.
/// </summary>
public class BuildingWorkUpgradableBuilding : EventSquareWork
{
    public enum STATE
    {
        CLOSE, OPEN, MIDDLE_UPGRADE, BUIDLING_UPGRADE, ENDCONTENTS_UPGRADE,
        MIDDLE_UPGRADE_COMPLETE, UPGRADE_COMPLETE, ENDCONTENTS_UPGRADE_COMPLETE,
    }

    /// <summary>From a running state to its completion.</summary>
    const int Completion = 3;
    const float CoverLingers = 2.5f;

    /// <summary>The fairy beside it.</summary>
    public BuildingEventUpgradableFairy? staff;

    /// <summary>The popup has still to show the unlocked building, and the collected stage.</summary>
    [Runtime] public bool IsUpgraded, IsUpgraded_Middle;
    [Runtime] public bool IsUpgraded_EndContents, IsRewarded;
    /// <summary>Rounds of the last group.</summary>
    [Runtime] public int BonusRewardCount;
    [Runtime] public int UpgradableBuildingData_Id, UpgradableBuildingData_EventID;
    [Runtime] public STATE state = STATE.OPEN;
    /// <summary>The end of the running work, in ticks of the server's clock.</summary>
    [Runtime] public long upgrade_time;
    [Runtime] public NPCWidget? widget;
    [Runtime] public SceneObject? upgrade_model;

    EventUpgradableBuildingData? _data;

    static List<EventUpgradableBuildingData> Table => GameDatabase.Instance.event_upgradablebuildings;
    static SyncTimeControl Clock => SyncTimeControl.Instance;
    static SceneTownWidget Bubbles => SceneTownWidget.Instance;

    /// <summary>The row of this building that the record names, else its first.</summary>
    public EventUpgradableBuildingData? UpgradableBuildingData
    {
        get
        {
            if (_data?.event_building == building.ID) return _data;
            var (id, event_id) = (UpgradableBuildingData_Id, UpgradableBuildingData_EventID);
            UpgradableBuildingData_Id = 0;
            UpgradableBuildingData_EventID = 0;
            _data = null;
            var own = Table.FindAll(row => row.event_building == building.ID);
            if ((own.Find(row => row.id == id && row.event_id == event_id) ?? own.FirstOrDefault()) is { } found) UpgradableBuildingData = found;
            return _data;
        }
        set
        {
            _data = value;
            UpgradableBuildingData_Id = value!.id;
            UpgradableBuildingData_EventID = value.event_id;
            if (value.id == 1) IsUpgraded_EndContents = false;
        }
    }

    public override EventUpgradableBuildingData? Stage => UpgradableBuildingData;

    /// <summary>After the last row of the last group comes its first again.</summary>
    public EventUpgradableBuildingData? NextUpgradableBuildingData
    {
        get
        {
            var current = UpgradableBuildingData!;
            var next = IslandStages.Find(current.id + 1);
            if (next?.event_id == current.event_id) return next;
            return next != null || current.group == IslandStages.Beyond
                ? Table.Find(row => row.event_id == current.event_id && row is { group: IslandStages.Beyond, index: 0 }) : null;
        }
    }

    public EventUpgradableBuildingData? BeforeUpgradableBuildingData => IslandStages.Find(UpgradableBuildingData!.id - 1);

    public List<EventUpgradableBuildingData> GroupUpgradableBuildingDataList =>
        Table.FindAll(row => row.event_id == UpgradableBuildingData!.event_id && row.group == UpgradableBuildingData.group);

    /// <summary>The first row of each group.</summary>
    public List<EventUpgradableBuildingData> AllUpgradableBuildingID =>
        Table.FindAll(row => row.event_id == UpgradableBuildingData!.event_id && row.index == 0);

    public bool InLastGroup => UpgradableBuildingData!.group == IslandStages.Beyond;
    public int MaxIndex => GroupUpgradableBuildingDataList.Count - (InLastGroup ? 0 : 1);
    public int CurrentIndex => UpgradableBuildingData!.index == IslandStages.Beyond ? MaxIndex : UpgradableBuildingData.index;

    public int TotalUpgradableBuildingsCount
    {
        get
        {
            var groups = Table.Where(row => row.event_id == UpgradableBuildingData!.event_id).Select(row => row.group).ToList();
            return groups.Where(group => group != IslandStages.Beyond).DefaultIfEmpty().Max() + (groups.Contains(IslandStages.Beyond) ? 1 : 0);
        }
    }

    public bool CheckMaterials() => UpgradableBuildingData?.IsReady ?? true;
    public bool IsUpgrading() => state is STATE.MIDDLE_UPGRADE or STATE.BUIDLING_UPGRADE or STATE.ENDCONTENTS_UPGRADE;
    public bool IsUpgradeCompleted() => state >= STATE.MIDDLE_UPGRADE_COMPLETE;
    public bool IsNextLevelInstallable() => NextUpgradableBuildingData != null;
    public bool CanUpgrade() => state == STATE.OPEN && IsNextLevelInstallable() && UserHelper.GetRank(User.current) >= building.data!.grade;

    public override void Load()
    {
        base.Load();
        SetResourceByState();
        UpdateWidget();
        GameEvent.onStorageUpdate.Subscribe(_ =>
        {
            UpdateItemCheck();
            ChangeState();
        }).AddTo(this);
        ChangeState();
    }

    public void UpdateItemCheck()
    {
        if (state == STATE.OPEN) UpdateWidget();
    }

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddNumber("state", (int)state).AddNumber("upgrade_time", upgrade_time)
            .AddNumber("eventBuildingData_Id", UpgradableBuildingData_Id).AddNumber("eventBuildingData_EventID", UpgradableBuildingData_EventID)
            .AddBoolean("IsUpgraded_Middle", IsUpgraded_Middle).AddBoolean("IsUpgraded", IsUpgraded)
            .AddBoolean("IsUpgraded_EndContents", IsUpgraded_EndContents).AddBoolean("IsRewarded", IsRewarded)
            .AddNumber("BonusRewardCount", BonusRewardCount);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        state = (STATE)Math.Max((int)STATE.OPEN, stream.GetInt("state") ?? 0);
        upgrade_time = stream.GetLong("upgrade_time") ?? 0;
        (UpgradableBuildingData_Id, UpgradableBuildingData_EventID) =
            (stream.GetInt("eventBuildingData_Id") ?? 0, stream.GetInt("eventBuildingData_EventID") ?? 0);
        (IsUpgraded_Middle, IsUpgraded) = (stream.GetBoolean("IsUpgraded_Middle") ?? false, stream.GetBoolean("IsUpgraded") ?? false);
        (IsUpgraded_EndContents, IsRewarded) =
            (stream.GetBoolean("IsUpgraded_EndContents") ?? false, stream.GetBoolean("IsRewarded") ?? false);
        BonusRewardCount = stream.GetInt("BonusRewardCount") ?? 0;
        _data = null;
    }

    protected override void Update()
    {
        if (!IsUpgrading()) return;
        if (Clock.date_time_now >= upgrade_time)
        {
            SetState(state + Completion);
            UpdateWidget();
        }
        // The dialog that sells the rest of the work goes with the event.
        else if (SceneTown.objectSelected.Value == building && UIPopupRoot.Instance.IsOpen("town_quicktime") && HasCompletedWork()) CompletedWork();
    }

    public void SetState(STATE next)
    {
        if (next is STATE.MIDDLE_UPGRADE or STATE.BUIDLING_UPGRADE or STATE.ENDCONTENTS_UPGRADE)
        {
            var following = NextUpgradableBuildingData;
            upgrade_time = Clock.AddSecond(UpgradableBuildingData!.time);
            if (next == STATE.BUIDLING_UPGRADE)
            {
                IsUpgraded = true;
                UpgradableBuildingData = following;
            }
            state = next;
            Save(true);
            if (next == STATE.BUIDLING_UPGRADE)
            {
                building.Init(following!.event_building, true);
                building.Save();
                return;
            }
            UpdateWidget();
        }
        // The record still holds the running state, which is complete again at the next load.
        else if (next >= STATE.MIDDLE_UPGRADE_COMPLETE) Save(true);
        state = next;
        SetResourceByState();
        ChangeState();
    }

    public void SetResourceByState()
    {
        if (upgrade_model != null) upgrade_model.Destroy();
        upgrade_model = state switch
        {
            STATE.UPGRADE_COMPLETE => BuildingModels.Cover("ready", building.data!, Object),
            STATE.BUIDLING_UPGRADE => BuildingModels.Cover("build", building.data!, Object),
            _ => null,
        };
    }

    public void ChangeState()
    {
        var (states, row) = (TownState.Instance, UpgradableBuildingData);
        states.SetValue(TownStateID.UPGRADABLEBUILDING_START, row is { group: 1, index: 0 } && !IsUpgrading());
        states.SetValue(TownStateID.UPGRADABLEBUILDING_AVALIABLE, row != null && !IsUpgrading() && CheckMaterials());
        states.SetValue(TownStateID.UPGRADABLEBUILDING_COMPLETE, row != null && IsUpgradeCompleted());
    }

    public void UpdateWidget()
    {
        if (Bubbles == null) return;
        Bubbles.Remove(building.Object);
        widget = null;
        if (!SceneTown.owner || UpgradableBuildingData is not { } row) return;
        if (IsUpgrading())
        {
            int seconds = state == STATE.BUIDLING_UPGRADE ? BeforeUpgradableBuildingData?.time ?? 0 : row.time;
            Bubbles.AddTimer(building.Object, mark, upgrade_time, seconds * TimeSpan.TicksPerSecond, building);
        }
        else if (IsUpgradeCompleted())
        {
            ShowMark(upgrade: state == STATE.UPGRADE_COMPLETE, done: true);
            if (staff != null) staff.Upgrade();
        }
        else if (CheckMaterials() || IsUpgraded_EndContents != IsRewarded) ShowMark(!IsUpgraded_EndContents, CheckMaterials());
    }

    void ShowMark(bool upgrade, bool done) => widget = Bubbles.Add("upgradable_building_widget", building.Object, mark,
        _ => SceneTown.Instance.BuildingSelect(building), bubble =>
        {
            var sign = (UpgradableBuildingWidget)bubble;
            sign.Show(upgrade, done);
            sign.tween.Enabled = done;
        });

    public override SceneObject? OpenPopup()
    {
        if (state == STATE.BUIDLING_UPGRADE) return OfferSpeedUp("41 Construction", "icon_build");
        if (state == STATE.ENDCONTENTS_UPGRADE) return OfferSpeedUp("157 Reward", "icon_item_box");
        if (!IsUpgradeCompleted()) return UIPopupRoot.Instance.Open("town_upgradable_building", this);
        UpgradeComplete(null);
        SceneTown.BuildingLandUnselect();
        UIPageManager.Instance.Default();
        return null;
    }

    SceneObject OfferSpeedUp(string title, string icon)
    {
        var popup = UIPopupQuickTime.Popup();
        popup.Open(upgrade_time, UIPopupUpgradableBuilding.EventTimeToCash, () =>
        {
            upgrade_time = Clock.date_time_now;
            Save(false);
        }, Localization.Get(title), "", icon, 0, cash => Cash.Log(cash, nameof(UIPopupQuickTime), building.ID, this));
        return popup.Object;
    }

    public void UpgradeComplete(UIPopupUpgradableBuilding? popup)
    {
        if (popup != null) UpgradeReward(popup);
        else widget = Bubbles.Add("land_finish", building.Object, building.Object, _ =>
        {
            UpgradeReward(null);
            SoundManager2.Instance.Play("upgrade_3");
        }, bubble => ((NPCServiceComplete)bubble).Execute());
    }

    public void UpgradeReward(UIPopupUpgradableBuilding? popup)
    {
        var completed = state;
        if (upgrade_model != null)
        {
            upgrade_model.Send("Complete");
            upgrade_model.Destroy(CoverLingers);
            upgrade_model = null;
        }
        // A new form of the building is its own reward.
        if (completed == STATE.MIDDLE_UPGRADE_COMPLETE && UpgradableBuildingData!.reward is { count: > 0 } prize)
            UIPopupReward.Popup().SetTitle($"{Localization.Get("370 Events")} {Localization.Get("157 Reward")}").Add(prize.id, prize.count)
                .SetComplete(() => Finish(completed, prize, popup)).Open(_isView: true);
        else Finish(completed, null, popup);
    }

    /// <summary>The stage and its prize are saved together.</summary>
    void Finish(STATE completed, Item? prize, UIPopupUpgradableBuilding? popup)
    {
        if (state != completed) return;
        if (completed == STATE.MIDDLE_UPGRADE_COMPLETE) GoNext();
        else if (completed == STATE.UPGRADE_COMPLETE) IsUpgraded = true;
        else IsUpgraded_EndContents = true;
        if (prize != null) GameEvent.Obtain(prize.id, prize.count);
        SetState(STATE.OPEN);
        Save(true);
        if (popup != null) popup.UIRefresh(true);
        UpdateWidget();
        GameEvent.Publish(GameEvent.BEHAVIOUR.DUCK_REWARD_OBTAIN, 0, 1);
    }

    void GoNext()
    {
        var next = NextUpgradableBuildingData!;
        if (InLastGroup && next.index == 0) BonusRewardCount++;
        UpgradableBuildingData = next;
        IsUpgraded_Middle = true;
    }

    /// <summary>Shows the event's building, which the back end has let go.</summary>
    public void BuildingReward(int reward_id, Action? close)
    {
        GameEvent.Obtain(reward_id, 1);
        UIPopupReward.Popup().SetTitle(Localization.Get("1021 Event building")).Add(reward_id, 1).SetGameEventPublish(false)
            .SetComplete(close ?? (() =>
        {
            IsRewarded = true;
            Save(true);
            UpdateWidget();
        })).Open(_isView: true);
    }
}
