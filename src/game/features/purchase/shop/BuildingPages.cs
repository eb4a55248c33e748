using Engine;

namespace TOWN;

/// <summary>A page that shows one package: its building on a turntable, its other goods and its price.</summary>
public abstract class UIPopupShowcasePage : UIPopupEventBase
{
    public BuildingShowcase showcase = null!;

    protected abstract PurchaseData? Selected { get; }
    protected abstract OfferCheck Check { get; }
    protected virtual bool IsOpen(int id) => Shop.CheckOnlyOneAble(id);

    public override void Open() => Refresh();

    protected void Refresh()
    {
        RefreshList();
        RefreshInfo();
        RefreshModel();
    }

    public virtual void RefreshList() { }
    public virtual void RefreshModel() => showcase.Show(Selected?.Building);

    public virtual void RefreshInfo()
    {
        if (Selected is not { } package) return;
        Widgets.SetText("txt_package", package.Title).SetRewards("wdg_rewards", package.values)
            .SetText("txt_about", package.Building?.Description)
            .SetTill(package, IsOpen(package.id));
    }

    public void OnBuyPackage() => Checkout.Buy(this, Selected, Check, OnEventPurchaseComplete);

    public void OnEventPurchaseComplete()
    {
        RefreshList();
        RefreshInfo();
    }
}

/// <summary>The same with a row of one-time packages to choose from.</summary>
public abstract class UIPopupChoicePage : UIPopupShowcasePage
{
    protected List<PurchaseData> datas = [];
    protected int selected_index;

    protected override PurchaseData? Selected => datas.ElementAtOrDefault(selected_index);
    protected override OfferCheck Check => OfferCheck.Unbought;

    public override void RefreshList() => Widgets.Get<UIRepeater>("grid_choices").Show(datas.Index(), PaintChoice);

    protected void PaintChoice(UIWidgetHelper cell, (int Index, PurchaseData Package) choice)
    {
        cell.Object.Name = $"{choice.Package.id}_{choice.Index}";
        cell.SetAtlasImage("img_build", choice.Package.Building?.TopStage().resource)
            .SetActive("wdg_select", choice.Index == selected_index).SetActive("wdg_lock", !IsOpen(choice.Package.id))
            .SetListener("btn_choice", () => OnSelectItem(cell.Object));
    }

    public void OnSelectItem(SceneObject cell) => Select(StringUtility.GetIndex(cell.Name));

    protected virtual void Select(int index)
    {
        selected_index = index;
        Refresh();
    }
}

/// <summary>One package of the calendar, while it runs.</summary>
public class UIPopupEventPackage : UIPopupShowcasePage
{
    public UIWidgetEventEnd event_end = null!;

    int package_id;

    EventManager.PACKAGE? Run => Calendar.GetPackage(package_id);

    protected override PurchaseData? Selected =>
        Run == null ? null : Tables.event_packages.Find(row => row.id == package_id);
    protected override OfferCheck Check => OfferCheck.Dated;
    protected override bool IsOpen(int id) => Shop.GetPurchasable(id);

    public UIPopupEventPackage SetPackage(int id)
    {
        package_id = id;
        return this;
    }

    public override void Open()
    {
        if (Selected == null) return;
        Run!.NoteSeen("open_package_event_package_" + package_id);
        event_end.ShowEnd(Run!.end);
        base.Open();
    }
}

/// <summary>The three packages of the player's step of levels.</summary>
public class UIPopupStartEventPackage : UIPopupChoicePage
{
    const int PackagesOfStep = 3;

    public override void Open()
    {
        if (EventHelper.LevelupOffer is not { } step) return;
        Preferences.Set(
            "open_start_event_package_" + TownGlobalSetting.Instance.level_up_package.list.IndexOf(step), 1);
        datas = [.. Tables.start_packages.Skip(step.start_package_index).Take(PackagesOfStep)];
        selected_index = Math.Max(0, datas.FindIndex(package => IsOpen(package.id)));
        Widgets.SetText("txt_heading", Localization.Format("623 Packages below level {0}", step.max + 1))
            .SetText("txt_levels", Figures.Levels(step.min, step.max));
        base.Open();
    }
}

/// <summary>Buildings for collectors: the ducks, or the theme buildings.</summary>
public class UIPopupcollectionBuildingPackage : UIPopupChoicePage
{
    const float SecondsOfScroll = 10;

    public ReuseGrid grid = null!;

    bool isduck;
    Tweener? scrolling;

    public virtual List<PurchaseData> Table => isduck ? Tables.duck_builidng_packages : Tables.theme_builidng_packages;

    public void SetBool(bool isduck) => this.isduck = isduck;

    public override void Open()
    {
        datas = Table;
        selected_index = 0;
        Widgets.SetText("txt_heading", Localization.Get(isduck ? "2040 Duck buildings" : "2041 Theme buildings"));
        grid.Init(datas.Count, (cell, index) => PaintChoice(cell.GetWidgetHelper(), (index, datas[index])));
        base.Open();
        OnSequencekill();
        // The row passes by once, to show that there is more.
        if (datas.Count * grid.Cell.X > grid.Scroll.Panel.Width)
            scrolling = Tweens.Number(0, 1, SecondsOfScroll, along => grid.Scroll.SetDragAmount(along, 0));
    }

    protected override void Start() => grid.Scroll.DragStarted.Add(OnSequencekill);
    protected override void OnDisable() => OnSequencekill();

    public void OnSequencekill() => scrolling?.Kill();

    public override void RefreshList() => grid.Refresh();

    protected override void Select(int index)
    {
        OnSequencekill();
        base.Select(index);
    }

    public void OnPrevSelectBuildingIndex() => Step(-1);
    public void OnNextSelectBuildingIndex() => Step(1);

    void Step(int by)
    {
        Select((selected_index + by + datas.Count) % datas.Count);
        grid.BringIntoView(selected_index);
    }
}

/// <summary>The packages of one bundle of the calendar. Each may hold several buildings.</summary>
public class UIPopupBundleEventPackage : UIPopupChoicePage
{
    public UIWidgetEventEnd event_end = null!;

    int package_id, selected_building_index;

    EventManager.BUNDLE_PACKAGE? Run => Calendar.GetBundlePackage(package_id);
    List<Item> Buildings => Selected?.values.FindAll(Packages.IsBuilding) ?? [];

    public UIPopupBundleEventPackage SetPackage(int id)
    {
        package_id = id;
        datas = [.. (Run?.ids ?? []).SelectMany(one => Tables.event_bundle_packages.Where(row => row.id == one))];
        return this;
    }

    public override void Open()
    {
        Run?.NoteSeen("open_package_event_package_" + package_id);
        event_end.ShowEnd(Run?.end ?? 0);
        Select(0);
    }

    protected override void Select(int index)
    {
        selected_building_index = 0;
        base.Select(index);
    }

    public override void RefreshInfo()
    {
        base.RefreshInfo();
        Widgets.SetActive("wdg_steps", Buildings.Count > 1);
        Widgets.Get<UIRepeater>("wdg_rewards").Show(Selected?.values ?? [], (slot, item) =>
            slot.SetItem(item.id, item.count).Get<Trigger>()!.Click.Set(() => OnSelectBuilding(item)));
    }

    public override void RefreshModel() =>
        showcase.Show(GameDatabaseSearch.Building(Buildings.ElementAtOrDefault(selected_building_index)?.id ?? 0));

    public void OnSelectBuilding(Item item)
    {
        if (Buildings.Contains(item)) ShowBuilding(Buildings.IndexOf(item));
    }

    public void OnNextSelectBuildingIndex() => ShowBuilding(selected_building_index + 1);
    public void OnPrevSelectBuildingIndex() => ShowBuilding(selected_building_index - 1);

    void ShowBuilding(int index)
    {
        if (Buildings.Count == 0) return;
        selected_building_index = (index + Buildings.Count) % Buildings.Count;
        RefreshModel();
    }
}

/// <summary>The tree that bears cash on each day of a month.</summary>
public class UIPopupMonthSubscribePackage : UIPopupShowcasePage
{
    /// <summary>The preference that is set once the player has seen that a tree is for sale.</summary>
    public const string Seen = "check_month_subscribe_package";
    public const int CashTree = 290001;

    int current;

    SubscribePurchaseData? Shown => Tables.subscribe_packages.ElementAtOrDefault(current);

    protected override PurchaseData? Selected => Shown;
    protected override OfferCheck Check => OfferCheck.None with { Before = IsOpen };
    protected override bool IsOpen(int id) => Shop.CheckSubscribePackage(id);

    public override void Open()
    {
        SelectTab(0);
        if (IsOpen(CashTree)) PlayerPrefsEx.SetUInt(Seen, 1);
    }

    public void SelectTab(int index)
    {
        current = index;
        Refresh();
    }

    public void OnSelectTab(SceneObject tab)
    {
        if (StringUtility.GetIndex(tab.Name) != current) SelectTab(StringUtility.GetIndex(tab.Name));
    }

    public override void RefreshInfo()
    {
        base.RefreshInfo();
        if (Shown is not { fruit_value: var fruit }) return;
        Widgets.SetText("txt_about", Localization.Format("1508 {1} every day: {0}", fruit.count, AssetHelper.GetName(fruit.id)));
    }

    public void OnGuide() => UIToast.Message(Localization.Get("offers.tree.guide"));
}
