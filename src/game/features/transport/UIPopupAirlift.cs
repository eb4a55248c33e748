using System.Collections;
using Engine;
using static TOWN.BuildingWorkAirlift;

namespace TOWN;

/// <summary>
/// The pages that the airport and the heliport share: loading, the flight, and the parcels that it brings.
/// </summary>
public abstract class UIPopupAirlift<TWork> : UIPopupBoxes<TWork> where TWork : BuildingWorkAirlift
{
    const int RefreshCash = 10;
    /// <summary>Where the banner covers the page, and how far above the window's edge it is out of sight.</summary>
    const float BannerLow = 145, BannerAbove = 305;
    const float BannerMoves = 1, BannerStep = 1.1f;

    static readonly string[] PickupSounds = ["pickup_1", "pickup_3", "pickup_4"];

    public SceneObject ready = null!, delivery = null!, reward = null!;
    /// <summary>A parcel for each box.</summary>
    public SceneObject[] rewards = [];
    /// <summary>The rows that show the noted goods.</summary>
    public UIRepeater[] reserves = [];
    /// <summary>The aircraft that flies over the popup when its pages change.</summary>
    public SceneObject banner = null!;
    public Tween tween_scale = null!;

    /// <summary>The last reward is taken and the banner is on its way.</summary>
    [Runtime] public bool isPlayRewardEndTween;

    /// <summary>What missions count for a flight.</summary>
    protected abstract GameEvent.BEHAVIOUR Sent { get; }
    /// <summary>What the log of spent cash calls new orders, and the rest of a flight.</summary>
    protected abstract string RefreshPurpose { get; }
    protected abstract string SpeedUpPurpose { get; }

    static float BannerHigh => UITools.Height / 2 + BannerAbove;

    protected long Remaining => Math.Max(0, work.delivery_time - Now);
    protected virtual int SpeedUpPrice => TimeControl.Instance.toCash(Remaining);

    /// <summary>Shows the page of the building's state.</summary>
    public abstract void OpenState();

    public virtual void Open(TWork work)
    {
        this.work = work;
        work.onMoveState = OpenState;
        foreach (var cell in recipes) BoxCell.Crate(cell).CompleteTweens();
        banner.KillTweens();
        banner.Active = false;
        menu.Close();
        Widgets.SetText("txt_title", work.building.data!.name);
        Begin();
        OpenState();
    }

    public override void Close()
    {
        isPlayRewardEndTween = false;
        if (work != null) work.onMoveState = null;
        base.Close();
    }

    protected virtual void Show(SceneObject page)
    {
        ready.Active = page == ready;
        delivery.Active = page == delivery;
        reward.Active = page == reward;
        foreach (var row in reserves) PaintGoods(row, work.reserves);
        Refresh();
        UpdateTimer();
    }

    protected override void Refresh()
    {
        if (ready.Active) PaintBoxes();
        if (reward.Active) PaintRewards();
    }

    // The parcels stay until the banner covers them.
    protected override void ShowHeld()
    {
        if (!reward.Active) base.ShowHeld();
    }

    protected override void UpdateTimer()
    {
        if (delivery.Active) PaintTrip(delivery, StringUtility.toTime(Remaining), SpeedUpPrice);
    }

    protected override void Changed()
    {
        work.ShowBoxes();
        base.Changed();
    }

    void PaintBoxes()
    {
        foreach (var (index, box) in work.boxs.Index())
        {
            if (box.open) BoxCell.Paint(recipes[index], box.recipe, work.HelpFor(index));
            else BoxCell.PaintClosed(recipes[index], box.open_cost);
        }
        bool own = SceneTown.owner, sendable = own && work.IsLoaded;
        int seconds = own ? BuffHelper.ReduceTimeInAirport(USER.User.me, work.delivery_duration, Now) : work.delivery_duration;
        ready.GetWidgetHelper().SetButtonEnable("btn_green", sendable).SetActive("btn_fail", own && !sendable)
            .SetButtonEnable("btn_reset", own).SetText("txt_reset_cash", RefreshCash)
            .SetText("txt_duration", StringUtility.toTime(seconds));
        tween_scale.Enabled = sendable;
        if (!sendable) tween_scale.Factor = 0;
    }

    public void OnRecipeSelect(SceneObject button)
    {
        int index = StringUtility.GetIndex(button.Name);
        var help = work.Helps.FirstOrDefault();
        if (!SceneTown.owner && (help == null || help.IsClear())) Say("358 Nothing is needed here now.");
        else if (!SceneTown.owner && help!.help_index != index) Say("701 Not possible in this town.");
        else if (!work.boxs[index].open) UIToast.Message(Localization.Format("525 Opens when you have {0}...", work.boxs[index].open_cost));
        else if (Choose(index, view_help: index < FullLoad && help == null && !work.isHelpUsed)) menu.PlaceOver(button);
    }

    public void OnHelp()
    {
        if (work.Helps.Any()) Say("864 A help request is already...");
        else if (menu.Order != null) work.OnHelpRequest(work.boxs[menu.Index], Asked);

        void Asked()
        {
            work.isHelpUsed = true;
            menu.Close();
            Changed();
            Say("426 Waiting for a friend's help.");
        }
    }

    public void OnHelpCheck()
    {
        if (!SceneTown.owner) Say("358 Nothing is needed here now.");
        else if (work.Helps.FirstOrDefault() is { } help)
        {
            var order = work.Order(help.help_index);
            int missing = order.total - BoxCell.Held(order);
            Collect(help, missing > 0 ? missing : order.total, helper =>
            {
                if (!BoxCell.IsRichFriend(helper)) UIPopupCommentForHelp.Thank(helper, [order.Whole]);
            });
        }
    }

    public void OnRecipeRefresh()
    {
        var help = work.Helps.FirstOrDefault();
        // A friend has filled one, or the player has.
        bool isLosing = help != null || Array.Exists(work.boxs, box => box is { open: true, recipe.complete: true });
        if (!SceneTown.owner) Say("701 Not possible in this town.");
        else if (help is { helper: null }) Say("426 Waiting for a friend's help.");
        else UIPopupMessageCurrencySystem.Set(Localization.Get("12 Change"), "icon_buycheck_01",
            Localization.Get(isLosing ? "trips.refresh_full" : "13 Get new ones for this price?"), new(KZMType.BlueStone, RefreshCash), Agreed);

        // The cash is looked at first, so that a friend's help is not thrown away for nothing.
        void Agreed()
        {
            if (!AssetHelper.CheckCurrency(KZMType.BlueStone, RefreshCash)) return;
            if (help == null) DrawAgain();
            else Service.Remove(work.building, help.id, DrawAgain);
        }
    }

    void DrawAgain()
    {
        Cash.Spend(RefreshCash, RefreshPurpose, 0, this);
        work.isHelpUsed = false;
        work.SelectRecipe();
        menu.Close();
        Changed();
    }

    public void OnDeliveryStart()
    {
        if (!SceneTown.owner)
        {
            Say("701 Not possible in this town.");
            return;
        }
        if (work.state == STATE.REWARD) work.SelectRecipe();
        work.MoveState(work.state == STATE.REWARD ? STATE.READY : STATE.DELIVERY);
        GameEvent.Publish(Sent, count: 1);
        work.ChangeState();
        work.Save(false);
        OnSent();
        OnClose();
    }

    protected virtual void OnSent() { }

    public void OnDeliveryFail()
    {
        if (!SceneTown.owner) return;
        Say("401 Fill or collect the marked...");
        for (int i = 0; i < FullLoad; i++)
            if (!work.Order(i).complete) BoxCell.Shake(BoxCell.Crate(recipes[i]));
    }

    /// <summary>
    /// It costs what the question said, however long the answer takes; nothing once the wait is over.
    /// </summary>
    public void OnDeliveryTerminate()
    {
        int price = SpeedUpPrice;
        Cash.AskToFinish(price, () =>
        {
            if (Remaining == 0) return;
            work.delivery_time = Now;
            work.Save(false);
            Cash.Spend(price, SpeedUpPurpose, 0, this);
            OnSpedUp();
        });
    }

    protected virtual void OnSpedUp() { }

    public void OnRecipeTooltip(SceneObject icon) => Describe(work.reserves[icon.SiblingIndex], icon);

    /// <summary>What lies in the parcel at this place, if there is one.</summary>
    protected virtual BuildingWorkBoxes.ITEM? RewardAt(int index) =>
        work.state == STATE.REWARD && work.boxs[index] is { open: true, recipe.complete: true } box ? box.reward : null;

    void PaintRewards()
    {
        foreach (var (index, parcel) in rewards.Index())
        {
            var item = RewardAt(index);
            parcel.Active = item != null;
            if (item != null) BoxCell.PaintParcel(parcel, item.Whole, item.complete);
        }
    }

    public void OnRewardSelect(SceneObject button)
    {
        if (isPlayRewardEndTween || RewardAt(StringUtility.GetIndex(button.Name)) is not { complete: false } item)
            return;
        if (!AssetHelper.CheckRoom(item.id)) return;
        GameEvent.Obtain(item.id, item.total, UITools.GetPosition(button));
        item.Fill();
        PaintRewards();
        if (Enumerable.Range(0, rewards.Length).All(index => RewardAt(index)?.complete ?? true)) EndCollecting();
        work.ShowBoxes();
        work.Save(false);
        SoundManager2.Instance.Play(CommonUtility.RandomSelect(PickupSounds));
    }

    /// <summary>
    /// The state is set at once, so that it is saved even if the popup closes before the banner is through.
    /// </summary>
    protected virtual void EndCollecting()
    {
        isPlayRewardEndTween = true;
        work.state = AfterCollecting;
        if (work.state == STATE.READY) work.SelectRecipe();
        StopRoutines();
        StartRoutine(EndReward());
    }

    protected virtual STATE AfterCollecting => STATE.READY;

    IEnumerator EndReward()
    {
        MoveBanner(BannerHigh, BannerLow);
        yield return BannerStep;
        work.MoveState(work.state);
        yield return LiftBanner();
        isPlayRewardEndTween = false;
    }

    protected IEnumerator LiftBanner()
    {
        MoveBanner(BannerLow, BannerHigh);
        yield return BannerStep;
        banner.Active = false;
    }

    void MoveBanner(float from, float to)
    {
        banner.KillTweens();
        banner.Active = true;
        banner.Position = new(0, from, 0);
        banner.MoveLocalTo(new(0, to, 0), BannerMoves).Eased(from < to ? Ease.InCubic : Ease.OutCubic);
    }
}
