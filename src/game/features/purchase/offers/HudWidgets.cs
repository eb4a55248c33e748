using Engine;
using R3;

namespace TOWN;

/// <summary>A button of the HUD that looks at its offer when it appears, and when the HUD returns.</summary>
public abstract class UIWidgetOffer : Component
{
    protected static GameSparksPurchase Shop => GameSparksContents.Instance.purchase;

    public abstract void Notify();

    protected override void Awake() => GameEvent.onPageCenterOpen
        .Where(_ => SceneTown.owner && SceneTown.done && Object.ActiveInTree).Subscribe(_ => Notify()).AddTo(this);

    protected override void OnEnable() => Notify();
}

public class UIWidgetEventShop : UIWidgetOffer
{
    public SceneObject badge = null!;

    public override void Notify() => badge.Active = BadgeBuilder.Check("event_shop");
}

/// <summary>Shows the time that an offer has left, and takes its button off the screen then.</summary>
public abstract class UIWidgetOfferTime : UIWidgetOffer
{
    public Label time = null!;

    /// <summary>A tick of the server's clock; 0 when there is no offer.</summary>
    protected abstract long EndTime { get; }

    public override void Notify() =>
        time.Object.GetOrAdd<UICountdown>().Run(Deadline.ServerTicks(EndTime, null), () => Object.Active = false);
}

public class UIWidgetTimeGoldDiscountSale : UIWidgetOfferTime
{
    protected override long EndTime => DiscountSale.Gold.EndTime;
}

public class UIWidgetTimeTipDiscountSale : UIWidgetOfferTime
{
    protected override long EndTime => DiscountSale.Tip.EndTime;
}

public class UIWidgetTimeStarDiscountSale : UIWidgetOfferTime
{
    protected override long EndTime => DiscountSale.Star.EndTime;
}

/// <summary>The hot time.</summary>
public class UIWidgetTimeSalePackage : UIWidgetOfferTime
{
    protected override long EndTime => Shop.GetHotTimePopupComplete() ? 0 : Shop.GetHotTimePopupOpenCloseTime();

    public void OnOpen() => UIPopupRoot.Instance.Open("town_package_hot_time");
}

/// <summary>The day's offer. The HUD shows its button; the question whether to is what opens the offer.</summary>
public class UIWidgetTimeRush : UIWidgetOfferTime
{
    protected override long EndTime => Shop.time_rush.get ? 0 : SyncTimeControl.MomentOf(Shop.time_rush.time);
}

/// <summary>The shard shop of a theme that ends soon. In its last hours the button wobbles.</summary>
public class UIWidgetShardShop : UIWidgetOfferTime
{
    const int LastHours = 12;

    public SceneObject badge = null!;
    public Tween tween = null!;

    static EventManager Calendar => EventManager.Instace;

    protected override long EndTime => EventHelper.CheckShardAble()
        ? SyncTimeControl.MomentOf(Calendar.GetEvent(Calendar.GetImminentEndIds()[0])!.end + TimeControl.HOUR_9) : 0;

    public override void Notify()
    {
        base.Notify();
        badge.Active = BadgeBuilder.Check("shard_shop");
        TweenCheck();
    }

    public void TweenCheck()
    {
        tween.Enabled = EndTime - SyncTimeControl.Instance.date_time_now < LastHours * TimeSpan.TicksPerHour;
        if (!tween.Enabled) tween.Object.Angles = default;
    }
}

/// <summary>A gauge that empties as the player's level nears the end of its step of packages.</summary>
public class UIWidgetStartPackage : Component
{
    public Sprite gauge = null!, end = null!;
    public Tween tween = null!;

    protected override void Start() =>
        GameEvent.Receive(GameEvent.BEHAVIOUR.RANK_UP).Subscribe(_ => Setting()).AddTo(this);

    protected override void OnEnable() => Setting();

    public void Setting()
    {
        var step = EventHelper.LevelupOffer;
        float passed = step == null ? 0 : (float)(UserHelper.GetRank() - step.min) / Math.Max(1, step.max - step.min);
        Get<Widget>()!.Alpha = step == null ? 0 : 1;
        gauge.Amount = 1 - passed;
        end.Alpha = passed >= 1 ? 1 : 0;
        tween.Enabled = passed >= 1;
    }
}

/// <summary>Shows the anniversary's own icon, where the operator has given it one.</summary>
public class UIWidgetEventAnniversary : UIWidgetOffer
{
    public SceneObject default_icon = null!;
    public Picture main = null!;

    Texture? anniversary_texture;

    public override void Notify() => RequestAnniversaryIconImage();

    public void RequestAnniversaryIconImage()
    {
        if (anniversary_texture != null || !EventHelper.CheckAnniversary()) return;
        AnniversaryIcon.Request(EventManager.Instace.anniversary_package.widget_icon_name, icon =>
        {
            if (this == null) return;
            main.Texture = anniversary_texture = icon;
            default_icon.Active = false;
        });
    }
}

/// <summary>Marks the season shop's button while a new stock waits.</summary>
public class UIWidgetShardMyShop : UIWidgetOffer
{
    public SceneObject badge = null!;

    public override void Notify() => badge.Active = BadgeBuilder.Check("event_shop_season_myshop");
}
