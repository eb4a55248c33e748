using Engine;
using static TOWN.BuildingWorkUpgradableBuilding;

namespace TOWN;

/// <summary>The popup of an event building that is worked on: the stages of its group, all its buildings, and the works.</summary>
public class UIPopupUpgradableBuilding : UIPopupOfSelection
{
    const int GuideNumber = 2;

    public ProgressControl progressControl = new();
    public BuildingList buildingList = new();
    public UIWidgetEventEnd event_end = null!;
    /// <summary>What the next stage takes. It sells what is missing.</summary>
    public UIMaterialList materials = null!;
    public UISpeedUp speed_up = null!;
    /// <summary>Carries the materials to the stage that takes them.</summary>
    public UIPopupUpgradableBuilding2.MOVE_ITEM move_item = new();

    [Runtime] public BuildingWorkUpgradableBuilding? work;
    [Runtime] public int event_id;

    long eventTime;

    static SyncTimeControl Clock => SyncTimeControl.Instance;
    static GameSparksAuth Auth => GameSparksContents.Instance.auth;

    public static int EventTimeToCash(long ticks) => TimeControl.Instance.toCash2(ticks);

    protected override void Awake()
    {
        speed_up.toCash = ticks => IsTutorial ? 0 : EventTimeToCash(ticks);
        materials.purpose = "OnBuyMaterial";
        // The button pales while something is missing; pressed all the same, it shows what.
        materials.onChange = () => Widgets.SetImageGray("btn_upgrade", !materials.IsComplete);
    }

    public void Open(BuildingWorkUpgradableBuilding? older)
    {
        work = older;
        eventTime = 0;
        if (older == null || older.UpgradableBuildingData is not { } row)
        {
            End();
            return;
        }
        event_id = row.event_id;
        eventTime = EventManager.Instace.GetEvent(event_id)?.end ?? 0;
        if (eventTime <= SyncTimeControl.Calendar.DateTimeUtc)
        {
            End();
            older.CompletedWork();
            return;
        }
        Widgets.SetText("txt_title", older.building.data!.name);
        event_end.ShowEnd(eventTime);
        buildingList.Rewind();
        UIRefresh(true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_EVENT_ISLAND_OPEN, 0, 1);
        Begin();
    }

    public override void Close()
    {
        move_item.Clear();
        base.Close();
    }

    public void UIRefresh(bool reset)
    {
        var row = work!.UpgradableBuildingData!;
        bool due = work.IsUpgraded_EndContents != work.IsRewarded;
        progressControl.Setting(work);
        buildingList.Setting(work);
        materials.Object.Active = !due && work.state == STATE.OPEN;
        if (materials.Object.Active) materials.Show(row.materials);
        speed_up.Object.Active = work.state == STATE.MIDDLE_UPGRADE;
        if (speed_up.Object.Active)
            speed_up.Show(work.upgrade_time, row.time * TimeSpan.TicksPerSecond, () => work.upgrade_time = Clock.date_time_now, MiddleUpgradeComplete);
        // What ends a group turns the building into the next, and pays nothing else.
        bool pays = !due && work.state == STATE.OPEN && row.reward.count > 0 && (work.InLastGroup || work.CurrentIndex < work.MaxIndex);
        Widgets.SetActive("wdg_gain", pays).SetRewards("wdg_rewards", [row.reward]);
        Widgets.SetActive("btn_upgrade", !due && work.state == STATE.OPEN).SetActive("btn_reward", due)
            .SetText("txt_step", Localization.Format("island.older.step", work.CurrentIndex, work.MaxIndex));
    }

    protected override void Update()
    {
        if (work == null || eventTime == 0 || eventTime > SyncTimeControl.Calendar.DateTimeUtc) return;
        eventTime = 0;
        // The prize of a stage that is on show is paid when it has been collected.
        UIPopupReward.WhenCollected(() =>
        {
            OnClose();
            work.CompletedWork();
        });
    }

    public bool UpgradableCheck(bool click) => click ? materials.Check() : work!.CheckMaterials();

    public void OnUpgrade()
    {
        if (work!.state != STATE.OPEN || !UpgradableCheck(true)) return;
        var next = work.NextUpgradableBuildingData;
        if (work.InLastGroup || work.CurrentIndex < work.MaxIndex) Ask(() => Start(STATE.MIDDLE_UPGRADE));
        else if (next == null) UIToast.Message(Localization.Get("862 This does not work right now."));
        else if (next.group == IslandStages.Beyond) Ask(() => Start(STATE.ENDCONTENTS_UPGRADE));
        else Ask(() => Start(STATE.BUIDLING_UPGRADE));
    }

    static void Ask(Action yes) => UIPopupMessageSystem.Set(Localization.Get("198 Upgrade"), "icon_upgrade",
        Localization.Get("199 Start this upgrade?"),
        UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, yes);

    void Start(STATE next)
    {
        // The event may have ended while the player was asked.
        if (work!.state != STATE.OPEN || work.HasCompletedWork() || !UpgradableCheck(true)) return;
        if (next == STATE.MIDDLE_UPGRADE) SendMaterials();
        materials.Spend();
        work.SetState(next);
        if (next != STATE.MIDDLE_UPGRADE)
        {
            SoundManager2.Instance.Play("repair_1");
            OnClose();
        }
        else if (work.upgrade_time <= Clock.date_time_now) MiddleUpgradeComplete();
        else UIRefresh(false);
    }

    void SendMaterials()
    {
        var target = progressControl.Current;
        if (target == null) return;
        foreach (var (index, need) in work!.UpgradableBuildingData!.materials.Index())
            move_item.Go(AssetHelper.GetResource(need.id), materials.Object.Find($"material_{index}")!, target);
    }

    /// <summary>The stage's time is up, by waiting or by paying.</summary>
    public void MiddleUpgradeComplete()
    {
        if (work!.state == STATE.MIDDLE_UPGRADE) work.SetState(STATE.MIDDLE_UPGRADE_COMPLETE);
        if (work.state == STATE.MIDDLE_UPGRADE_COMPLETE) work.UpgradeComplete(this);
    }

    /// <summary>All buildings are done: the event's own is handed over once, and the last group begins.</summary>
    public void TakeBuildingReward()
    {
        if (work!.IsUpgraded_EndContents == work.IsRewarded) return;
        if (Auth.CheckEventReward(event_id, 1)) Rewarded();
        else Auth.SetEventReward(event_id, work.run, work.UpgradableBuildingData!.reward_building, result =>
        {
            if (result == null) NetEventManager.Instance.Restart();
            else if (result == 0 && !work.IsRewarded) work.BuildingReward(work.UpgradableBuildingData.reward_building, Rewarded);
            else Rewarded();
        });
    }

    void Rewarded()
    {
        work!.IsUpgraded = true;
        work.IsRewarded = true;
        if (work.IsUpgraded_EndContents && work.NextUpgradableBuildingData is { } next) work.UpgradableBuildingData = next;
        work.Save(true);
        work.UpdateWidget();
        UIRefresh(true);
    }

    /// <summary>What the event hands over once its buildings stand.</summary>
    public void OnViewClearReward(SceneObject target)
    {
        var prizes = IslandStages.Of(event_id).Select(row => row.reward_building).Where(id => id > 0).Distinct();
        UIWidgetToggleViewer.Instance.Open(target, new(0, -25, 0));
        UIWidgetToggleViewer.Instance.view_simple_reward(prizes.Select(id => new Item(id, 1)));
    }

    public void OnGuide() => UIPopupRoot.Instance.Open("town_guide_popup", GuideNumber);

    /// <summary>A checkpoint for each stage of the group, the next building at their end, and the bar between them.</summary>
    [Record]
    public class ProgressControl
    {
        const float RunUpSeconds = .8f;

        public UIRepeater checkpoints = null!;
        public Slider bar = null!;

        Tweener? _runUp;
        List<Item> materials = [];

        /// <summary>The stage that comes next.</summary>
        public SceneObject? Current { get; private set; }

        public void Setting(BuildingWorkUpgradableBuilding work)
        {
            bool repeats = work.InLastGroup;
            int last = Math.Max(1, work.MaxIndex - (repeats ? 1 : 0)), current = work.CurrentIndex;
            Current = null;
            materials = work.IsUpgraded_EndContents != work.IsRewarded ? [] : work.UpgradableBuildingData!.materials;
            checkpoints.Show(Enumerable.Range(0, work.MaxIndex + (repeats ? 0 : 1)), (point, index) =>
            {
                bool building = index == work.MaxIndex;
                if (index == current) Current = point.Object;
                point.Object.Name = $"item_{index + 1}";
                point.SetActive("img_icon", index < current).SetActive("img_check", index == current)
                    .SetActive("img_giftbox", !building).SetImageGray("img_giftbox", index < current).SetActive("img_building", building)
                    .SetActive("txt_count", !building && !repeats).SetText("txt_count", index + 1).SetActive("img_repeat", repeats);
            });
            Fill(Share(current), work.IsUpgraded_Middle ? Share(Math.Max(0, current - 1)) : null);
            if (!work.IsUpgraded_Middle) return;
            work.IsUpgraded_Middle = false;
            work.Save(true);

            float Share(int index) => Math.Min(1, index / (float)last);
        }

        /// <summary>Whether the next stage takes such a thing.</summary>
        public bool CheckFind(USER.Asset asset) => materials.Exists(need => need.id == asset.id);

        // A collected stage lets the bar run up to the next.
        void Fill(float share, float? from)
        {
            _runUp?.Kill();
            bar.Value = from ?? share;
            if (from != null) _runUp = Tweens.Number(from.Value, share, RunUpSeconds, value => bar.Value = value).Eased(Ease.OutQuad).For(bar.Object);
        }
    }

    /// <summary>All buildings of the event in a row, with the present one in the middle, and the bonus at its end.</summary>
    [Record]
    public class BuildingList
    {
        const string FirstPicture = "building_50935";
        const float MoveSeconds = .6f, UnlockSeconds = .7f;

        public UIRepeater list = null!;

        bool _placed;

        public void Rewind() => _placed = false;

        public void Setting(BuildingWorkUpgradableBuilding work)
        {
            var (rows, row) = (work.AllUpgradableBuildingID, work.UpgradableBuildingData!);
            SceneObject? present = null;
            list.Show(rows.Index().Take(work.TotalUpgradableBuildingsCount), (entry, item) =>
            {
                bool bonus = item.Item.group == IslandStages.Beyond, current = item.Item.group == row.group;
                if (current) present = entry.Object;
                entry.Object.Name = $"{item.Index:00}_{(bonus ? "bonus" : item.Item.reward_building)}";
                entry.SetActive("wdg_normal", !bonus).SetActive("wdg_repeat", bonus).SetText("txt_title_repeat", Figures.Count(work.BonusRewardCount))
                    .SetAtlasImage("img_icon", item.Item.group == 1 ? FirstPicture : AssetHelper.GetResource(item.Item.reward_building))
                    .SetText("txt_title", item.Index).SetActive("img_watch", current && work.state == STATE.MIDDLE_UPGRADE)
                    .SetActive("wdg_blind", !current).SetActive("wdg_lock_open", item.Item.group > row.group)
                    .SetActive("img_complete", item.Item.group < row.group);
            });
            if (present == null) return;
            MoveTo(present);
            if (!work.IsUpgraded) return;
            work.IsUpgraded = false;
            work.Save(true);
            Unlock(present.GetWidgetHelper());
        }

        void MoveTo(SceneObject present)
        {
            list.Get<Flow>()!.LayoutNow();
            var strip = list.Object;
            strip.KillTweens();
            var place = strip.Position with { X = -present.Position.X };
            if (_placed) strip.MoveLocalTo(place, MoveSeconds).Eased(Ease.OutQuad);
            else strip.Position = place;
            _placed = true;
        }

        // The lock springs open over the building that has just been reached.
        static void Unlock(UIWidgetHelper entry)
        {
            entry.SetActive("wdg_lock_open", true);
            var lid = entry.GetObject("wdg_lock_open")!;
            var widget = lid.Get<Widget>()!;
            lid.PunchScale(new(.6f, .6f, 0), UnlockSeconds);
            widget.FadeTo(0, UnlockSeconds).OnFinished(() =>
            {
                lid.Active = false;
                widget.Alpha = 1;
            });
        }
    }
}
