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

    /// <summary>Says what the currency is and how to come by it.</summary>
    public void OnExplain()
    {
        UIWidgetToggleViewer.Instance.Open(Object, new(0, -30, 0));
        UIWidgetToggleViewer.Instance.view_text(Localization.Get($"hud.about.{Currency}"));
    }

    public static void Pulse(SceneObject icon)
    {
        icon.KillTweens();
        icon.Scale = Vector3.One;
        icon.ScaleTo(1.18f, .2f).OnFinished(() => icon.ScaleTo(1, .2f));
    }
}

public class UIWidgetCoin : UIWidgetCurrency { protected override KZMType Currency => KZMType.Gold; }
public class UIWidgetCash : UIWidgetCurrency { protected override KZMType Currency => KZMType.BlueStone; }
public class UIWidgetClover : UIWidgetCurrency { protected override KZMType Currency => KZMType.Clover; }
public class UIWidgetHeart : UIWidgetCurrency { protected override KZMType Currency => KZMType.Heart; }
public class UIWidgetSandglass : UIWidgetCurrency { protected override KZMType Currency => KZMType.Point; }
public class UIWidgetDailyCoin : UIWidgetCurrency { protected override KZMType Currency => KZMType.DailyCoin; }
public class UIWidgetVIPCoin : UIWidgetCurrency { protected override KZMType Currency => KZMType.VipCoin; }

public class UIWidgetCurrencySettable : UIWidgetCurrency
{
    public KZMType type;

    protected override KZMType Currency => type;
}
