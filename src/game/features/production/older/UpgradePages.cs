using Engine;
using USER;

namespace TOWN;

public class BuildingWorkLaboratory : BuildingWork
{
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_product_laboratory");
}

/// <summary>
/// The four upgrade lines of each kind of workshop, as they were before options were raised with materials. They keep
/// no levels: a plus only says what would stand in its way, and a reset only empties the shelves.
/// </summary>
public abstract class ProductUpgradePage : UIPopupOfSelection
{
    const int ShelfLine = 0, TimeLine = 1;
    protected const int ShelfSlots = 2;

    public UIRepeater build = null!;
    /// <summary>Its children are the lines, named by their numbers.</summary>
    public SceneObject effect = null!;

    List<BuildingProductData> _kinds = [];
    BuildingProductData? _selected;

    protected abstract string ShelfValue { get; }
    protected abstract bool OffersReset { get; }

    IEnumerable<BuildingWorkProduct4> Placed => SceneTownGroup.Instance.product.GetComponent<ECS.BuildingWorkProduct>()
        .Select(member => member.work).Where(work => work != null && work.Data == _selected);

    public virtual void Open()
    {
        _kinds = [.. GameDatabase.Instance.building_products.Where(kind => kind is { category: 1, sub_category: > 0 })
            .OrderBy(kind => kind.level).ThenBy(kind => kind.id)];
        Select(_kinds.FirstOrDefault());
        Begin();
    }

    public void OnSelectBuilding(SceneObject entry) => Select(_kinds[entry.SiblingIndex]);

    void Select(BuildingProductData? kind)
    {
        _selected = kind;
        build.Show(_kinds, FillData);
        effect.Active = kind != null;
        Widgets.SetText("txt_kind", kind?.name).SetActive("btn_reset", kind != null && OffersReset)
            .SetText("txt_point", Localization.Format("laboratory.points", User.me.info.Point));
        foreach (var (i, line) in effect.Children.Index())
            line.GetWidgetHelper().SetText("txt_value", i == ShelfLine ? ShelfValue : "--");
        PlusButtonActive(User.me.info.Point > 0);
    }

    public void PlusButtonActive(bool active)
    {
        foreach (var line in effect.Children) line.GetWidgetHelper().SetWidgetVisible("img_plus", active);
    }

    void FillData(UIWidgetHelper entry, BuildingProductData kind)
    {
        bool locked = User.me.info.Rank < kind.level;
        entry.SetAtlasImage("img_icon", kind.resource).SetImageGray("img_icon", locked)
            .SetWidgetVisible("img_lock", locked).SetWidgetVisible("wdg_select", kind == _selected);
    }

    public void OnPlus(SceneObject line)
    {
        if (_selected == null) Say("893 Choose one building first.");
        else if (line.SiblingIndex is ShelfLine or TimeLine && Placed.Any(work => work.entitys.Count > 0)) Say("894 Production is running.");
        else if (User.me.info.Point < 1) Say("849 Not enough sandglasses.");
    }

    public void OnReset()
    {
        if (!MayReset()) return;
        UIPopupMessageSystem.Set(Localization.Get("laboratory.reset"), null,
            Localization.Format("laboratory.reset_question", _selected!.name),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, Reset);
    }

    bool MayReset()
    {
        string? refusal = _selected == null ? "893 Choose one building first."
            : Placed.Any(work => work.entitys.Count > 0) ? "894 Production is running."
            : Placed.Any(work => work.HasFinishedGoods) ? "896 Collect the goods first."
            : null;
        if (refusal != null) Say(refusal);
        return refusal == null;
    }

    void Reset()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.POINT_OBTAIN);
        Select(_selected);
        foreach (var work in Placed)
        {
            work.ClearShelf();
            work.Save(false);
        }
    }

    /// <param name="index">0 for the points, else a line's number plus one.</param>
    public void OnTooltip(SceneObject anchor, int index) => UIWidgetToolTip.Instance.Begin()
        .AddTitle(Localization.Get(index == 0 ? "laboratory.point" : "47 Upgrade"), false).AddLine()
        .AddContents(Localization.Get($"laboratory.help.{index}")).End().Show(anchor, new(0, 40, 0));

    static void Say(string key) => UIToast.Message(Localization.Get(key));
}

public class UIPopupProductLaboratory : ProductUpgradePage
{
    public int slot_effect_max_count = 6;
    /// <summary>Its children mark the shelf's places, and the one that would come next.</summary>
    public SceneObject slot_effect_items = null!;

    protected override string ShelfValue => $"{ShelfSlots}/{slot_effect_max_count}";
    protected override bool OffersReset => false;

    public override void Open()
    {
        foreach (var (i, marker) in slot_effect_items.Children.Index())
        {
            marker.Active = i <= ShelfSlots;
            marker.GetWidgetHelper().SetWidgetVisible("img_add", i == ShelfSlots);
        }
        base.Open();
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_LABORATORY_OPEN, count: 1);
    }
}

public class UIPopupResortProductUpgrade : ProductUpgradePage
{
    protected override string ShelfValue => $"{ShelfSlots}";
    protected override bool OffersReset => true;
}
