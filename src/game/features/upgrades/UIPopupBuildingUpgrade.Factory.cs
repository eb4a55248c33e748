using Engine;
using USER;
using static USER.BuildingUpgrade;

namespace TOWN;

// The workshops' tab: each has four options, which materials raise one step at a time.
public partial class UIPopupBuildingUpgrade
{
    /// <summary>By option: its picture, and the text keys of its name, its explanation and its total.</summary>
    static readonly (string Icon, string Name, string Help, string Total)[] Options =
    [
        ("coin", "207 Gold", "208 More gold", "214 +{0}% gold"),
        ("star", "209 Experience", "210 More experience", "215 +{0}% experience"),
        ("clock", "25 Production time", "211 Faster production", "216 {0}% less time"),
        ("gift", "production.double", "213 Chance of extra goods", "217 +{0}% bonus goods"),
    ];

    public FACTORY factory = new();
    /// <summary>The pages over the list: a workshop's options, the price of one, and what it has become.</summary>
    public SceneObject factory_option = null!, factory_upgrade = null!, factory_upgrade_info = null!;
    public SceneObject[] option_rows = [];
    public UIMaterialList materials = null!;

    UPGRADE upgrade = null!;
    int current_index;

    static BuildingUpgrade Record => User.me.building_upgrade;

    static int Percent(UPGRADE upgrade, int option, int more = 0) =>
        Record.GetUpgradeIndexValue(upgrade, option) * (upgrade.option_list[option] + more);

    /// <summary>Null at the last level.</summary>
    static List<Item>? PriceOf(UPGRADE upgrade) => upgrade.RANK_DATA?.materials.Get(upgrade.GetIndex())?.list;

    [Record]
    public class FACTORY : PANEL
    {
        const int Factories = 3;

        List<BuildingData> buildings = [];

        // What is raised holds for all workshops of the kind, wherever they stand.
        static IEnumerable<BuildingData> All => SceneTownGroup.Instance.building_products.GetComponent<ECS.BuildingProduct>()
            .Where(one => one.script != null && one.script.goWork is BuildingWorkFactoryBase).Select(one => one.script.data!)
            .Concat(Maps.Elsewhere.SelectMany(Maps.Buildings)
                .Where(place => place.Data is BuildingProductData && place.IsBuilt && place.Does<BuildingWorkFactoryBase>()).Select(place => place.Data))
            .Distinct().Where(data => UpgradeOf(data).RANK_DATA != null);

        public override SortOption[] Sorts => field ??=
            [.. Common, new(Factories, "building_51011", "650 Factories"), new(Factories + 1, "building_51002", "651 Product buildings")];
        public override IEnumerable<string> Notices => NoticesOf(All);
        protected override IEnumerable<string> ListedNotices => NoticesOf(buildings);
        protected override int Calling => buildings.FindIndex(BuildingHelper.GetFactoryBuildingNoticeable);

        static IEnumerable<string> NoticesOf(IEnumerable<BuildingData> makers) =>
            makers.Where(BuildingHelper.GetFactoryBuildingNoticeable).Select(UIWidgetQuickButtons.GetFactoryBuildingSaveValue);

        static UPGRADE UpgradeOf(BuildingData data) => Record.GetUpgrade(data.id)!;

        public UPGRADE GetUpgrade(SceneObject row) => UpgradeOf(buildings[StringUtility.GetIndex(row.Name)]);

        public override void Build()
        {
            buildings = Ordered(All.Where(Passes), data => UpgradeOf(data).GetLevel(), data => data.id);
            grid.Init(buildings.Count, (row, i) => FillData(row.GetWidgetHelper(), buildings[i]));
        }

        /// <summary>Lists them as they come in the game, whatever they have been raised to.</summary>
        public void DataSort()
        {
            buildings = [.. buildings.OrderBy(data => data.level).ThenBy(data => data.grade).ThenBy(data => data.id)];
            grid.Refresh();
        }

        bool Passes(BuildingData data) => sort switch
        {
            Highest or Lowest => true,
            Payable => PriceOf(UpgradeOf(data)) is { } price && AssetHelper.HaveItem(price),
            _ => data.sub_category == 0 == (sort == Factories),
        };

        static void FillData(UIWidgetHelper row, BuildingData data)
        {
            var upgrade = UpgradeOf(data);
            var price = PriceOf(upgrade);
            row.SetAtlasImage("img_icon", data.resource).SetText("txt_name", data.name)
                .SetText("txt_rank", Figures.Level(upgrade.GetLevel()))
                .SetActive("img_notice", BuildingHelper.GetFactoryBuildingNoticeable(data))
                .SetActive("txt_max", price == null).SetActive("btn_options", price != null);
            FillMaterials(row, price ?? []);
            for (int i = 0; i < Options.Length; i++)
                row.SetActive("wdg_option_", i, upgrade.option_list[i] > 0).SetAtlasImage("img_option_", i, Options[i].Icon)
                    .SetText("txt_option_", i, $"{Percent(upgrade, i)}%");
        }
    }

    public void OnFactoryOptionOpen(SceneObject item)
    {
        upgrade = factory.GetUpgrade(item);
        factory_option.Active = true;
        factory_option.GetWidgetHelper().SetText("txt_title", AssetHelper.GetName(upgrade.id))
            .SetAtlasImage("img_building", AssetHelper.GetResource(upgrade.id))
            .SetText("txt_rank", Figures.Level(upgrade.GetLevel()));
        foreach (var (i, row) in option_rows.Index())
        {
            bool finished = Record.IsLastUpgrade(i, upgrade.option_list[i]), raisable = Record.GetUpgradable(upgrade.id, i);
            row.GetWidgetHelper().SetAtlasImage("img_icon", Options[i].Icon).SetText("txt_name", Localization.Get(Options[i].Name))
                .SetText("txt_value", $"{Percent(upgrade, i)}%")
                .SetText("txt_button", $"{upgrade.option_list[i]}/{Record.GetUpgradeLastCount(upgrade, i)}")
                .SetActive("txt_max", finished).SetActive("btn_plus", raisable).SetActive("wdg_locked", !finished && !raisable)
                .SetText("txt_lv", Figures.Level(Record.GetNextUpgradeLevel(upgrade.id, i)));
        }
    }

    public void OnFactoryOptionClose() => factory_option.Active = false;
    public void OnFactoryUpgradeClose() => factory_upgrade.Active = false;

    public void OnTooltipFactoryUpgradeOption(SceneObject item)
    {
        var option = Options[Array.IndexOf(option_rows, item)];
        UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(Localization.Get(option.Name)).AddLine().AddDescription(Localization.Get(option.Help)).End()
            .Show(item, new(0, 40, 0));
    }

    public void OnFactoryUpgradeOpen(SceneObject item)
    {
        if (PriceOf(upgrade) is not { } price) return;
        current_index = Array.IndexOf(option_rows, item);
        factory_upgrade.Active = true;
        var page = ShowRaise(factory_upgrade).SetText("txt_title", Localization.Get(Options[current_index].Name));
        materials.onChange = () => page.SetActive("wdg_light", materials.IsComplete);
        materials.Show(price);
    }

    UIWidgetHelper ShowRaise(SceneObject page) => page.GetWidgetHelper().SetAtlasImage("img_subject", Options[current_index].Icon)
        .SetText("txt_now", $"{Percent(upgrade, current_index)}%").SetText("txt_next", $"{Percent(upgrade, current_index, 1)}%")
        .SetText("txt_desc", Localization.Format(Options[current_index].Total, Percent(upgrade, current_index, 1)));

    public void OnFactoryUpgrade()
    {
        if (factory_upgrade.Active && UIPopupBuyProduct.Check(PriceOf(upgrade)!, UpgradeFactory)) UpgradeFactory();
    }

    /// <summary>It takes what is held; the rest has been paid in cash.</summary>
    public void UpgradeFactory()
    {
        factory_option.Active = false;
        factory_upgrade.Active = false;
        factory_upgrade_info.Active = true;
        ShowRaise(factory_upgrade_info).SetAtlasImage("img_building", AssetHelper.GetResource(upgrade.id));
        factory.RefreshNotice();
        materials.Spend();
        Record.Upgrade(upgrade.id, current_index);
        GameEvent.Publish(GameEvent.BEHAVIOUR.PRODUCT_BUILDING_COUNT, upgrade.GetLevel(), 1);
        if (current_index == (int)BuildingUpgradeBuff.TIME_REDUCE) TimeUpdate(upgrade);
        factory.grid.Refresh();
        TabNoticeSetting();
        SoundManager2.Instance.Play("good_1");
    }

    /// <summary>Lets the running jobs of all buildings of that kind gain by the raised time option.</summary>
    public static void TimeUpdate(UPGRADE raised)
    {
        foreach (var member in SceneTownGroup.Instance.building_products.GetComponent<ECS.BuildingProduct>())
            if (member.script != null && member.script.ID == raised.id && member.script.goWork is BuildingWorkFactoryBase maker)
                maker.ShortenForUpgrade();
        SceneTownBuffProduct.ShortenForUpgradeInOtherTown(raised.id);
    }
}
