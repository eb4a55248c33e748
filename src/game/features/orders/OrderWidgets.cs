using System.Collections;
using Engine;
using R3;
using UI;

namespace TOWN;

/// <summary>The marks that the bubbles of all orders share.</summary>
public class NPCOrderWidget : NPCWidget
{
    /// <summary>Says that more is wanted than the picture shows.</summary>
    public SceneObject plus = null!;
    public SceneObject check_bg = null!, check_icon = null!;
    public Sprite recipe = null!;

    /// <summary>
    /// Shows the first good that is missing, or the first of all with a check mark. True when nothing is missing.
    /// </summary>
    public virtual bool Show(IReadOnlyList<Item> goods)
    {
        var missing = goods.FirstOrDefault(good => AssetHelper.GetCount(good.id) < good.count);
        if ((missing ?? goods.Get(0)) is { } shown)
            UIAtlasManager.Instance.Set(recipe, AssetHelper.GetResource(shown.id));
        plus.Active = missing != null && goods.Count > 1;
        check_bg.Active = missing == null;
        check_icon.Active = missing == null;
        return missing == null;
    }
}

/// <summary>The order of a VIP guest.</summary>
public class NPCVIPGuestRequest : NPCOrderWidget;

/// <summary>The order of a guest, or of somebody in the story.</summary>
public class NPCServiceRequest : NPCOrderWidget
{
    /// <summary>The finger that teaches to tap the bubble.</summary>
    public SceneObject? nudge;
    /// <summary>The mark of an order that brings a bonus.</summary>
    public SceneObject? special;
    public Sprite? special_icon;
    /// <summary>The instance index of the building.</summary>
    [Runtime] public long id;
    [Runtime] public int slot;

    public override bool Show(IReadOnlyList<Item> goods)
    {
        int bonus = goods.Max(good => OrderReward.BonusOf(good.id, SceneTown.map_id)?.id) ?? 0;
        if (special != null) special.Active = bonus > 0;
        if (bonus > 0) UIAtlasManager.Instance.Set(special_icon, AssetHelper.GetResource(bonus));
        return base.Show(goods);
    }

    public override void Reset()
    {
        if (nudge != null) nudge.Active = false;
    }

    public void NudgeDisable()
    {
        if (nudge == null || !nudge.Active) return;
        nudge.Active = false;
        GameEvent.Publish(GameEvent.BEHAVIOUR.SERVICE_NUDGE_DISABLE, count: 1);
    }
}

/// <summary>How much of a refused guest's wait has passed.</summary>
public class NPCServiceKick : NPCServiceRequest
{
    public Sprite bar = null!;
    /// <summary>Its end and its length, in ticks of the server's clock.</summary>
    [Runtime] public long time, duration;

    protected override void LateUpdate()
    {
        base.LateUpdate();
        float left = (float)(time - SyncTimeControl.Instance.date_time_now) / Math.Max(1, duration);
        bar.Amount = 1 - Math.Clamp(left, 0, 1);
    }
}

/// <summary>The offer of a guest who pays for an advert watched.</summary>
public class NPCServiceAdvertising : NPCWidget
{
    public Sprite board = null!;
    /// <summary>While the day's list lasts, and after it.</summary>
    public Color[] colors = [];
    /// <summary>The instance index of the building.</summary>
    [Runtime] public long index;
    [Runtime] public int slot;
}

/// <summary>
/// Over a guest who has been served: a ring fills, then the pay flies to the HUD. It only shows; the caller grants.
/// </summary>
public class NPCServiceStart : NPCServiceComplete
{
    readonly List<Item> list = [];
    SceneObject? point;
    Action? onComplete;

    public NPCServiceStart Clear()
    {
        list.Clear();
        return this;
    }

    public NPCServiceStart Add(int id, int count) => AddList([new(id, count)]);

    public NPCServiceStart AddList(IEnumerable<Item> items)
    {
        list.AddRange(items.Where(item => item.count > 0));
        return this;
    }

    public NPCServiceStart SetPoint(SceneObject transform)
    {
        point = transform;
        return this;
    }

    public NPCServiceStart SetComplete(Action? callback)
    {
        onComplete = callback;
        return this;
    }

    public void Play()
    {
        click = false;
        StartRoutine(_DoUpdate());
    }

    IEnumerator _DoUpdate()
    {
        yield return StartRoutine(Progress.Over(duration, share => bar.Amount = share));
        var start = UITools.GetPosition(point != null ? point : Object);
        foreach (var item in list) Flights.Send(item, start);
        SoundManager2.Instance.Play("pickup_2");
        var completed = onComplete;
        onComplete = null;
        completed?.Invoke();
        Dispose();
    }
}

/// <summary>The button of a finished repair.</summary>
public class NPCWidgetBuildingRepair : NPCServiceComplete
{
    /// <summary>The instance index of the building.</summary>
    [Runtime] public long id;
    [Runtime] public int slot;
}

/// <summary>How near a building is to its goal of sales. The building moves both bars.</summary>
public class NPCServiceSales : NPCWidget
{
    public Sprite bar = null!, bar_ghost = null!;
}

/// <summary>An upgrade waits for its materials. It pulses once the player has them all.</summary>
public class NPCServiceUpgradeComplete : NPCWidget
{
    public TweenScale tween = null!;
    public SceneObject check = null!;
    [Runtime] public BuildingServiceUpgradeData? data;

    protected override void Start() => GameEvent.onStorageUpdate.Subscribe(_ => Refresh()).AddTo(this);

    public void Refresh()
    {
        bool ready = data != null && AssetHelper.HaveItem(data.materials);
        tween.Enabled = ready;
        check.Active = ready;
    }
}

/// <summary>A coin that pops up and goes.</summary>
public class NPCServiceCoin : NPCWidget
{
    const float Seconds = 7 / 6f;

    protected override void OnEnable() => CallLater(nameof(OnFinish), Seconds);

    void OnFinish() => SceneTownWidget.Instance.Remove(target);
}

/// <summary>The mark over an event's building that can be taken a step further.</summary>
public class UpgradableBuildingWidget : NPCWidget
{
    const float NearestDepth = 100;

    public SceneObject product = null!, check = null!, ItemImage = null!;
    public TweenScale tween = null!;
    public Sprite ZORVImage = null!;

    protected override void OnEnable()
    {
        ZORVImage.Object.Active = true;
        ItemImage.Active = false;
    }

    /// <param name="upgrade">The building can be changed; otherwise a reward can be had.</param>
    public void Show(bool upgrade, bool done)
    {
        ZORVImage.Object.Active = upgrade;
        ItemImage.Active = !upgrade;
        check.Active = done;
    }

    public void HeightSetting(float height) =>
        product.Position = product.Position with { Y = height, Z = -(height / 2 + NearestDepth) };
}
