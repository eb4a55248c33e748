using System.Numerics;
using Engine;
using R3;
using TOWN;

/// <summary>A counter of the top bar. It shows <see cref="SceneTownCurrency"/>, which lags behind the record while a gain is in the air.</summary>
public abstract class UIWidgetCurrency : Component
{
    public Sprite? icon;
    public Label value = null!;
    /// <summary>"125k" instead of "125,800".</summary>
    public bool @short;

    protected abstract KZMType Currency { get; }

    ReactiveProperty<int>? property => SceneTownCurrency.Instance != null ? SceneTownCurrency.Instance.Counter(Currency) : null;

    protected override void Start() => property?.Subscribe(amount =>
    {
        if (icon != null) Pulse(icon.Object);
        OnUpdateValue(amount);
    }).AddTo(this);

    protected override void OnEnable() => OnUpdateValue(property?.Value ?? 0);

    public void OnUpdateValue(int amount) => value.Text = @short ? StringUtility.toStringShortKMB(amount) : $"{Math.Max(0, amount):N0}";

    public static void Pulse(SceneObject icon)
    {
        icon.KillTweens();
        icon.Scale = Vector3.One;
        icon.ScaleTo(1.35f, .1f).OnFinished(() => icon.ScaleTo(1, .45f).Eased(Ease.OutBack));
    }
}

/// <summary>A currency that the shop sells.</summary>
public abstract class UIWidgetSoldCurrency(KZMType currency, UIPopupEventShop.TYPE tab) : UIWidgetCurrency
{
    protected override KZMType Currency => currency;

    public virtual void OnSelect() => OnBuyCurrencyOpen();

    public void OnBuyCurrencyOpen() => UIPopupEventShop.OpenAt(tab);
}

/// <summary>A currency that has to be earned, as a page of the guide tells.</summary>
public abstract class UIWidgetEarnedCurrency(KZMType currency, int guide) : UIWidgetCurrency
{
    protected override KZMType Currency => currency;

    public void OnSelect() => Guide.PopupOpen(guide);
}

public class UIWidgetCoin() : UIWidgetSoldCurrency(KZMType.Gold, UIPopupEventShop.TYPE.GOLD);
public class UIWidgetCash() : UIWidgetSoldCurrency(KZMType.BlueStone, UIPopupEventShop.TYPE.CASH);
public class UIWidgetClover() : UIWidgetSoldCurrency(KZMType.Clover, UIPopupEventShop.TYPE.TIP)
{
    /// <summary>Who has none is told first where they come from.</summary>
    public override void OnSelect()
    {
        if (USER.User.me.info.Clover > 0) base.OnSelect();
        else UIPopupRoot.Instance.Open("town_tip_info");
    }
}
public class UIWidgetHeart() : UIWidgetEarnedCurrency(KZMType.Heart, guide: 19);
public class UIWidgetSandglass() : UIWidgetEarnedCurrency(KZMType.Point, guide: 20);
public class UIWidgetDailyCoin() : UIWidgetEarnedCurrency(KZMType.DailyCoin, guide: 18);
public class UIWidgetClubCoin() : UIWidgetEarnedCurrency(KZMType.ClubCoin, guide: 24);
public class UIWidgetVIPCoin() : UIWidgetEarnedCurrency(KZMType.VipCoin, guide: 25);

public class UIWidgetCurrencySettable : UIWidgetCurrency
{
    public KZMType type;

    protected override KZMType Currency => type;
}

/// <summary>The counters that the bar has no room for, until the next press anywhere.</summary>
public class UIWidgetCurrencyDetail : Component
{
    /// <summary>Opens them, and with its next click shuts them again: closed by the press already, they would come back with the click.</summary>
    public SceneObject button = null!;

    int _openedAt;

    protected override void OnEnable()
    {
        _openedAt = Time.Frame;
        Pointer.Renew(button);      // it closes them from now on
    }

    protected override void OnDisable() => Pointer.Renew(button);       // and opens them again

    /// <summary>The back key.</summary>
    public void OnClick() => Object.Active = false;

    // Late, so that a counter in it has heard the press.
    protected override void LateUpdate()
    {
        if (Input.AnyDown && Time.Frame != _openedAt && !InputControl.IsOn(button)) Object.Active = false;
    }
}
