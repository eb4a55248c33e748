// Lines about goods and dishes that no present tooltip has.
public partial class UIWidgetToolTip
{
    UIWidgetToolTip AddCurrency(string name, KZMType currency, int count) =>
        AddValue(AssetHelper.GetResource((int)currency), name, $"{count:N0}");

    public UIWidgetToolTip AddMakeTime(long ticks) => AddTime(Localization.Get("21 Production time"), ticks);
    public UIWidgetToolTip AddMakeGold(int gold) => AddCurrency(Localization.Get("tooltip.make"), KZMType.Gold, gold);
    public UIWidgetToolTip AddMakeGem(int cash) => AddCurrency(Localization.Get("tooltip.make"), KZMType.BlueStone, cash);
    public UIWidgetToolTip AddMakeCount(int count) => AddValue("", Localization.Get("tooltip.batch"), $"{count:N0}");
    public UIWidgetToolTip AddSaleTime(long ticks) => AddTime(Localization.Get("tooltip.sale_time"), ticks);
    public UIWidgetToolTip AddSaleGold(int gold) => AddCurrency(Localization.Get("tooltip.sale"), KZMType.Gold, gold);
    public UIWidgetToolTip AddSushiStorage(int count) => AddValue("storage", Localization.Get("tooltip.shelf"), $"{count:N0}");

    public UIWidgetToolTip AddGrade(int grade) => AddValue("star", Localization.Get("1353 Grade"), $"{grade}");
    public UIWidgetToolTip AddStatusValue(string name, int value) => AddValue("", name, $"{value:N0}");
    public UIWidgetToolTip AddCount(int count) => AddValue("", Localization.Get("1703 Count"), $"{count:N0}");
    public UIWidgetToolTip AddDemand(int guests) => AddValue("icon_guest", Localization.Get("tooltip.demand"), $"{guests:N0}");
    public UIWidgetToolTip AddArea(int width, int depth) => AddValue("", Localization.Get("tooltip.area"), $"{width}x{depth}");

    public UIWidgetToolTip AddRequirePlayerLevel(int level) => AddValue("icon_exp", Localization.Get("tooltip.level"), $"{level}");
    public UIWidgetToolTip AddRequireCrewLevel(int level) => AddRequireCrewLevel(Localization.Get("tooltip.crew"), level);
    public UIWidgetToolTip AddRequireCrewLevel(string crew, int level) => AddValue("", crew, $"{level}");

    /// <summary>What a guest is served, and what he leaves for it.</summary>
    public UIWidgetToolTip AddDish(int id) => AddValue(AssetHelper.GetResource(id), Localization.Get("tooltip.dish"), AssetHelper.GetName(id));
    public UIWidgetToolTip AddEatingTime(long ticks) => AddTime(Localization.Get("tooltip.eating"), ticks);
    public UIWidgetToolTip AddRewardGold(int gold) => AddCurrency(AssetHelper.GetName((int)KZMType.Gold), KZMType.Gold, gold);
    public UIWidgetToolTip AddRewardExp(int exp) => AddCurrency(AssetHelper.GetName((int)KZMType.Exp), KZMType.Exp, exp);
}
