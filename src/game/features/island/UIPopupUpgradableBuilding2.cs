using Engine;
using R3;
using static GameEvent.BEHAVIOUR;
using static TOWN.BuildingWorkUpgradableBuilding2;

namespace TOWN;

/// <summary>The event island's popup: its stages with their rewards, and what there is to know about it.</summary>
public partial class UIPopupUpgradableBuilding2 : UIPopupOfSelection
{
    const int StagesTab = 0, InfoTab = 1, InfiniteId = 99999, GuideNumber = 2;
    const int Free = 0, Pass = 1;

    public UITabs tabs = null!;
    public NEW_MISSION new_mission = new();
    public NEW_INFO new_info = new();
    public BONUS_REWARD_VIEW bonus_reward_view = new();
    public MOVE_ITEM move_item = new();
    public UIWidgetEventEnd event_end = null!;
    /// <summary>One for each material of the event.</summary>
    public UIWidgetLimitObtainMaterial[] materials = [];
    /// <summary>Takes all input while a reward is on its way.</summary>
    public SceneObject screen_lock = null!;

    [Runtime] public BuildingWorkUpgradableBuilding2? work;

    Routine? _shopWatch;
    /// <summary>The event's end was seen, and its settlement has been opened.</summary>
    bool _over;

    static SyncTimeControl Clock => SyncTimeControl.Instance;
    static EventManager Calendar => EventManager.Instace;

    protected override void Awake()
    {
        new_mission.popup = this;
        tabs.onSelect = SelectTab;
        GameEvent.Receive(DAY_REFRESH_UTC).Where(_ => Running && tabs.Current == InfoTab).Subscribe(_ => new_info.RecipeSetting(Widgets)).AddTo(this);
    }

    public void Open(BuildingWorkUpgradableBuilding2 island)
    {
        StopRoutines();
        screen_lock.Active = false;
        bonus_reward_view.Close();
        work = island;
        _over = false;
        if (!TimeSetting())
        {
            Object.Active = false;
            work.CompletedWork();
            return;
        }
        Widgets.SetText("txt_title", island.building.data!.name);
        event_end.ShowEnd(Calendar.GetEvent(island.event_id)!.end);
        MaterialSetting();
        GameEvent.Publish(POPUP_EVENT_ISLAND_OPEN, 0, 1);
        Begin();
        tabs.Select(InfoTab);
        TabNewSetting();
        DailyObtainCheck();
    }

    public override void Close()
    {
        move_item.Clear();
        base.Close();
    }

    public override void Esc()
    {
        if (screen_lock.Active) return;
        if (bonus_reward_view.main.Active) bonus_reward_view.Close();
        else if (new_info.showcase.building_info.Active) new_info.showcase.OnCloseInfo();
        else OnClose();
    }

    /// <summary>False once the event is over.</summary>
    public bool TimeSetting() => Calendar.GetEvent(work!.event_id) is { } run && run.end > SyncTimeControl.Calendar.DateTimeUtc;

    protected override void Update()
    {
        if (work == null || _over) return;
        if (TimeSetting())
        {
            if (tabs.Current == StagesTab && !screen_lock.Active) ShowChange();
            return;
        }
        _over = true;
        OnClose();
        work.CompletedWork();
    }

    void SelectTab(int index)
    {
        if (index == StagesTab) new_mission.Build(work!);
        else new_info.Build(work!);
    }

    public void OnGoMissionPage() => tabs.Select(StagesTab);

    public void TabNewSetting() => tabs.SetMark(StagesTab, work!.Data is { } stage && work.state switch
    {
        STATE.WAIT => stage.IsReady,
        STATE.END => AssetHelper.HaveItem(stage.Bundle),
        _ => false,
    });

    public void MaterialSetting()
    {
        var kinds = IslandStages.Materials(work!.event_id);
        for (int i = 0; i < materials.Length; i++)
        {
            materials[i].Object.Active = i < kinds.Count;
            if (i < kinds.Count) materials[i].SettingID(kinds[i].id);
        }
    }

    public void StopUpdateMaterial() => Array.ForEach(materials, counter => counter.isStopUpdateCount = true);

    public void GoUpdateMaterial()
    {
        foreach (var counter in materials)
        {
            counter.isStopUpdateCount = false;
            counter.RefreshCount();
        }
    }

    /// <summary>The pass gives something every day. It does not use up the day's limits.</summary>
    public void DailyObtainCheck()
    {
        if (!work!.IsDailyObtainablePassReward()) return;
        var package = GameDatabase.Instance.pass_packages.Find(row => row.event_id == work.event_id);
        if (package == null) return;
        work.pass_daily_reward_obtain_time = DayCount.UtcDay * TimeSpan.SecondsPerDay;
        work.Save(false);
        StopUpdateMaterial();
        foreach (var item in package.daily_values)
        {
            GameEvent.Obtain(item.id, item.count);
            USER.User.me.barn2.AddObtainedCount(item.id, -item.count);
        }
        UIPopupReward.Popup().SetTitle(Localization.Get("1634 Daily pass gift")).AddList(package.daily_values)
            .SetComplete(() =>
            {
                GoUpdateMaterial();
                if (Running && tabs.Current != UITabs.None) tabs.Select(tabs.Current);
            }).Open(_isView: true);
    }

    /// <summary>Takes the stage's materials for its rewards.</summary>
    public void OnUpgrade(SceneObject cell)
    {
        int id = StringUtility.GetID(cell.Name);
        if (id == InfiniteId)
        {
            GoInfiniteReward(cell);
            return;
        }
        if (screen_lock.Active || work!.Data is not { } stage || id != work.data_id) return;
        if (stage.index == IslandStages.Beyond)
        {
            Change();
            return;
        }
        if (work.state != STATE.WAIT) return;
        if (!stage.IsReady)
        {
            UIToast.Message(Localization.Get("1615 Not enough event materials."));
            return;
        }
        if (work.HasPass && stage.Following?.group != stage.group && stage.pass_reward.count > 0) Unwrap(stage);
        else
        {
            Give(stage.reward, Part(cell, "img_reward"), "오리섬 보상");
            if (work.HasPass) Give(stage.pass_reward, Part(cell, "img_pass"), "오리섬 패스 추가보상");
        }
        LogEvent.GetGameLogItem().AddString("type", "REWARD_OBTAIN_DUCK").AddNumber("data", work.data_id).AddTimeStamp()
            .AddClass(this).Send(immediate: false);
        GoNext(cell);
        work.UpdateWidget();
    }

    public void OnUpgradeForPass(SceneObject cell)
    {
        if (work == null || work.Data == null) return;
        if (!work.HasPass) UIToast.Message(Localization.Get("1611 You need the pass."));
        else OnUpgrade(cell);
    }

    static SceneObject Part(SceneObject cell, string name) => cell.GetWidgetHelper().GetObject(name)!;

    /// <summary>Who has the pass gets both rewards of a building's last stage in a box.</summary>
    void Unwrap(EventUpgradableBuildingData stage)
    {
        Give(stage.reward, null, "오리섬 보상");
        Give(stage.pass_reward, null, "오리섬 패스 추가보상");
        if (UIPopupPassReward.Popup("town_pass_reward") is { } box) box.SetReward(stage.reward).SetPassReward(stage.pass_reward).Open();
    }

    void Give(Item reward, SceneObject? from, string source)
    {
        if (reward.count < 1) return;
        // The stages move on at once: a second reward that waited for the first would hang over the next one's.
        UI.BaseObjectMovement.Reset();
        GameEvent.Obtain(reward.id, reward.count, from != null ? UIPosition.Instance.GetLocalPosition(from) : default);
        if (reward.id.IsCurrency(KZMType.BlueStone)) Cash.Gain(reward.count, source, this).Send(immediate: true);
    }

    void GoNext(SceneObject cell)
    {
        LogEvent.SendAction("duckisland_use");
        screen_lock.Active = true;
        var stage = work!.Data!;
        Spend(stage.materials, cell);
        var next = stage.Following;
        if (next == null)
        {
            work.state = STATE.END;
            work.IsRewarded = true;
            work.Save(false);
        }
        else if (next.group == stage.group)
        {
            work.data_id = next.id;
            work.Save(false);
        }
        else GrowInto(next);
        StopRoutines();
        StartRoutine(_GoNext());
        GameEvent.Publish(DUCK_REWARD_OBTAIN, 0, 1);
    }

    /// <summary>The next group has another building, and that a behaviour of its own, which reads the saved record.</summary>
    void GrowInto(EventUpgradableBuildingData next)
    {
        var building = work!.building;
        work.data_id = next.id;
        work.Save(true);
        building.Init(next.event_building, true);
        building.Save();
        work = (BuildingWorkUpgradableBuilding2)building.goWork!;
        building.BounceOnSelect();
    }

    void Spend(List<Item> needs, SceneObject target)
    {
        foreach (var (index, need) in needs.Index())
        {
            if (need.count < 1) continue;
            GameEvent.Use(need.id, need.count);
            if (index < materials.Length) move_item.Go(AssetHelper.GetResource(need.id), materials[index].Object, target);
        }
    }

    /// <summary>Above the last stage there is a draw for every bundle of materials.</summary>
    public void GoInfiniteReward(SceneObject cell)
    {
        if (screen_lock.Active || work!.state != STATE.END || work.Data is not { } stage) return;
        if (!AssetHelper.HaveItem(stage.Bundle))
        {
            UIToast.Message(Localization.Get("1615 Not enough event materials."));
            return;
        }
        Spend(stage.Bundle, cell);
        screen_lock.Active = true;
        Give(DrawBonus(Free), Part(cell, "img_infinite_reward"), "오리섬 보상");
        if (work.HasPass) Give(DrawBonus(Pass), Part(cell, "img_infinite_pass"), "오리섬 패스 추가보상");
        StopRoutines();
        StartRoutine(_GoInfinite());
        GameEvent.Publish(DUCK_REWARD_OBTAIN, 0, 1);
    }

    static Item DrawBonus(int type)
    {
        var bonuses = new Chances<Item>();
        foreach (var row in GameDatabase.Instance.pass_bonus_rewards.Where(row => row.type == type)) bonuses.Push(row.rate, row.reward);
        return bonuses.Get() ?? new();
    }

    /// <summary>The buttons of ladders whose building takes time to change.</summary>
    void ShowChange()
    {
        if (new_mission.shown != work!.state) new_mission.Build(work);
        bool runs = work.state == STATE.UPGRADE;
        Widgets.SetActive("btn_next", work.state == STATE.WAIT && work.Data!.index == IslandStages.Beyond)
            .SetActive("btn_quick_next", runs).SetActive("btn_building", work.state == STATE.UPGRADE_COMPLETE);
        if (runs) Widgets.GetObject("btn_quick_next")!.GetWidgetHelper()
            .SetText("txt_price", $"{TimeControl.Instance.toCash2(work.upgrade_time - Clock.date_time_now):N0}");
    }

    // The card of a change does what its button does.
    void Change()
    {
        if (work!.state == STATE.WAIT) OnNext();
        else if (work.state == STATE.UPGRADE) OnQuickNext();
        else OnReward();
    }

    /// <summary>Starts the timed change into the next building, for ladders that have one.</summary>
    public void OnNext()
    {
        if (work!.Data is not { index: IslandStages.Beyond, group: not IslandStages.Beyond } stage || stage.Following is not { } next) return;
        UIPopupMessageSystem.Set(Localization.Get("198 Upgrade"), "icon_upgrade", Localization.Get("199 Start this upgrade?"),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, () =>
            {
                if (work.state != STATE.WAIT) return;
                work.upgrade_time = Clock.AddSecond(stage.time);
                work.state = STATE.UPGRADE;
                work.Save(true);
                var building = work.building;
                building.Init(next.event_building, true);
                building.Save();
                SoundManager2.Instance.Play("repair_1");
                OnClose();
            });
    }

    public void OnQuickNext()
    {
        if (!Runs()) return;
        Cash.AskToFinish(Price(), () =>
        {
            if (!Runs()) return;
            int price = Price();
            Cash.Spend(price, nameof(OnQuickNext), work!.building.ID, this);
            work.upgrade_time = 0;
            work.CheckState();
        });

        bool Runs() => work!.state == STATE.UPGRADE && Clock.date_time_now < work.upgrade_time;
        int Price() => TimeControl.Instance.toCash2(work!.upgrade_time - Clock.date_time_now);
    }

    /// <summary>The building at the end of a ladder. The back end knows whether it was given.</summary>
    public void OnReward()
    {
        if (work == null || work.state != STATE.UPGRADE_COMPLETE || work.Next?.group != IslandStages.Beyond) return;
        var island = work;
        var auth = GameSparksContents.Instance.auth;
        if (auth.CheckEventReward(island.event_id, 1) && island.IsRewarded)
        {
            Advance();
            return;
        }
        int reward = island.Data!.reward_building;
        auth.SetEventReward(island.event_id, island.run, reward, result =>
        {
            if (result == null)
            {
                UIToast.Message(Localization.Get("net.no_answer"));
                return;
            }
            if (result != 0 || reward < 1 || island.IsRewarded)
            {
                if (result == 0 && reward > 0) GameEvent.Obtain(reward, 1);
                Advance();
                return;
            }
            GameEvent.Obtain(reward, 1);
            UIPopupReward.Popup().SetTitle(Localization.Get("1021 Event building")).Add(reward, 1).SetGameEventPublish(false)
                .SetComplete(Advance).Open(_isView: true);
            GameEvent.Publish(APP_RATE_US_CHECK);
        });

        void Advance()
        {
            if (island == null || island.state != STATE.UPGRADE_COMPLETE) return;
            island.data_id++;
            island.state = STATE.WAIT;
            island.IsRewarded = true;
            island.Save(true);
            island.Refresh();
        }
    }

    public void OnOpenPassShop()
    {
        _shopWatch?.Stop();
        UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.PASS);
        if (Object.ActiveInTree) _shopWatch = StartRoutine(_SHOP_CLOSE_UPDATE());
    }

    public void OnBonusRewardView() => bonus_reward_view.Open(Free);
    public void OnPassBonusRewardView() => bonus_reward_view.Open(Pass);
    public void OnCloseBonusRewardView() => bonus_reward_view.Close();

    public void OnGuide() => UIPopupRoot.Instance.Open("town_guide_popup", GuideNumber);

    /// <summary>Leads to where the material at the object's index is won.</summary>
    public void OnMaterialShortcuts(SceneObject counter)
    {
        OnClose();
        GameEvent.BEHAVIOUR? way = StringUtility.GetIndex(counter.Name) switch
        {
            0 => SERVICE_START,
            1 => WayToSea(),
            2 => SceneTown.Instance.FindBuildingWorkCruise() is { state: BuildingWorkCruise.STATE.WAIT } ? CRUISE_FILL : HELP_FRIEND_AIRPORT,
            _ => null,
        };
        if (way is { } behaviour) Broker.Publish(new MissionData.SUBJECT { behaviour = behaviour, map = UIWidgetMission.AnyMap });
    }

    static GameEvent.BEHAVIOUR? WayToSea()
    {
        var (port, airport) = (SceneTown.Instance.FindBuildingWorkFishing(), SceneTown.Instance.FindBuildingWorkAirport());
        if (port == null && airport == null) UIToast.Message(Localization.Get("673 No building for this here."));
        if (port == null) return airport == null ? null : AIRPORT_FILL;
        if (airport == null) return FISHING_START;
        if (airport.state == BuildingWorkAirport2.STATE.READY) return AIRPORT_FILL;
        return port.IsSendableBoat() || Dice.Range(0, 2) == 1 ? FISHING_START : AIRPORT_FILL;
    }

    /// <summary>Where the material at the object's index comes from.</summary>
    public void OnMaterialTooltip(SceneObject at)
    {
        if (work!.Data!.materials.ElementAtOrDefault(StringUtility.GetIndex(at.Name)) is { } need) UIWidgetToolTip.Instance.ShowRecipe(need.id, at);
    }

    public void OnMissionRewardPassTooltip(SceneObject at) => Tell(work!.Data?.pass_reward.id, at, 25);
    public void OnMissionRewardRewardTooltip(SceneObject at) => Tell(work!.Data?.reward.id, at, 25);

    public void OnPassRewardPassTooltip(SceneObject cell, SceneObject at)
    {
        if (work!.HasPass) Tell(IslandStages.Find(StringUtility.GetID(cell.Name))?.pass_reward.id, at, 25);
    }

    public void OnPassRewardRewardTooltip(SceneObject cell, SceneObject at) =>
        Tell(IslandStages.Find(StringUtility.GetID(cell.Name))?.Prize.id, at, 25);

    public void OnBonusRewardTooltip(SceneObject at) => Tell(StringUtility.GetID(at.Name), at, 50);
    public void OnBonusRewardRewardTooltip(SceneObject at) => Tell(Localization.Get("1640 Random bonus"), at, 50);

    public void OnBonusRewardPassTooltip(SceneObject at)
    {
        if (work!.HasPass) Tell(Localization.Get("1641 Random pass bonus"), at, 50);
    }

    static void Tell(int? asset, SceneObject at, int above)
    {
        if (asset > 0) Tell(AssetHelper.GetName(asset.Value), at, above);
    }

    static void Tell(string title, SceneObject at, int above) =>
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(title).End().Show(at, new(0, above, 0));
}
