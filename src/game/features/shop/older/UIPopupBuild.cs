using System.Numerics;
using Engine;
using USER;

namespace TOWN;

/// <summary>The first catalogue of buildings: a page of categories, and for each a row of cards. It charges nothing.</summary>
public class UIPopupBuild : UIPopupBase
{
    const int None = -1, Services = 2, Decorations = 4, Storage = 1000, MostCounted = 9;

    static readonly Dictionary<int, string> Titles = new()
    {
        [1] = "27 Production",
        [Services] = "119 Services",
        [3] = "catalogue.station",
        [Decorations] = "120 Decorations",
        [5] = "445 Facilities",
        [Storage] = "121 Storage",
    };

    /// <summary>The building whose card the next opening shows.</summary>
    public static int ShortcutsBuild = None;

    /// <summary>The page of buttons, each named by its category.</summary>
    public SceneObject categorys = null!;
    public SceneObject list = null!, back_button = null!;
    /// <summary>Each tab is named by its sub-category.</summary>
    public UITabs service_tabs = null!, deco_tabs = null!;
    public ReuseGrid grid = null!;
    public LIMIT_POPUP limit_popup = new();
    public NUDGE nudge = new();
    /// <summary>The category that the next opening shows.</summary>
    [Runtime] public int ShortcutsCategory = None;
    [Runtime] public int current_category = None, current_sub_category = None;
    [Runtime] public bool install_enable = true;

    readonly List<int> _fresh = [];
    int _pointedAt;

    TypedList<ShopOffer> Cards => field ??= new(grid, Paint);

    UITabs? Tabs => current_category switch { Services => service_tabs, Decorations => deco_tabs, _ => null };

    public void Open() => Open(reset: true);

    /// <summary>Without <paramref name="reset"/> it shows the list that it was closed on.</summary>
    public void Open(bool reset)
    {
        _pointedAt = ShortcutsBuild;
        if (GameDatabaseSearch.Building(ShortcutsBuild) is { } wanted && Titles.ContainsKey(wanted.category))
        {
            ShowCategory(wanted.category, wanted.sub_category);
            Cards.ScrollTo(offer => offer.Data == wanted);
        }
        else if (ShortcutsCategory > 0) OnCategoryShortcuts(ShortcutsCategory);
        else if (reset || current_category == None) OnBack();
        else ShowCategory(current_category, current_sub_category);
        ShortcutsBuild = ShortcutsCategory = None;
        Begin();
    }

    public void OnBack()
    {
        current_category = None;
        ShowPage(Localization.Get("catalogue.title"));
        foreach (var button in categorys.Children) ShowCounter(button, StringUtility.GetID(button.Name), None);
    }

    void ShowPage(string title)
    {
        nudge.Close();
        limit_popup.Close();
        categorys.Active = current_category == None;
        list.Active = back_button.Active = current_category != None;
        service_tabs.Object.Active = current_category == Services;
        deco_tabs.Object.Active = current_category == Decorations;
        Widgets.SetText("txt_title", title);
    }

    public void OnCategory(SceneObject item) => OnCategoryShortcuts(StringUtility.GetID(item.Name));
    public void OnCategoryShortcuts(int id) => ShowCategory(id, None);

    void ShowCategory(int category, int sub)
    {
        current_category = category;
        ShowPage(Localization.Get(Titles[category]));
        var tabs = Tabs;
        if (tabs == null)
        {
            SelectSubCategory(None);
            return;
        }
        var subs = tabs.Tabs.Select(tab => StringUtility.GetID(tab.Name)).ToList();
        tabs.onSelect = index => SelectSubCategory(subs[index]);
        tabs.Select(Math.Max(0, subs.IndexOf(sub)));
    }

    public void SelectSubCategory(int index)
    {
        nudge.Close();
        current_sub_category = index;
        if (Tabs != null)
            foreach (var tab in Tabs.Tabs) ShowCounter(tab.Object, current_category, StringUtility.GetID(tab.Name));
        var offers = current_category == Storage
            ? StoredOffers()
            : Offers(current_category, index).OrderBy(SortValue).ThenBy(offer => offer.Data.id).ToList();
        // A mark is shown once.
        _fresh.Clear();
        _fresh.AddRange(offers.Select(offer => offer.Data.id).Where(UIWidgetBuilding.AccentBuildList.Remove));
        UIWidgetBuilding.badge_update = true;
        Cards.Show(offers);
    }

    static IEnumerable<ShopOffer> Offers(int category, int sub) => GameDatabase.Instance.buildings
        .Where(data => data.view && data.category == category && data.sub_category != 0)
        .Where(data => sub == None || data.sub_category == sub)
        .Select(data => new ShopOffer(data));

    static List<ShopOffer> StoredOffers() => [.. GameDatabase.Instance.buildings
        .Where(data => User.me.building.GetCount(data.id) > 0).OrderBy(data => data.id).Select(data => new ShopOffer(data))];

    /// <summary>What can be built, then what is all built, then what is locked; each by level, gold before the rest.</summary>
    static (int, int, bool, int) SortValue(ShopOffer offer) => (
        IsLocked(offer) ? 2 : offer.AtLimit ? 1 : 0,
        BuildingHelper.GetBuildRank(offer.Data.id),
        offer.Price.type != KZMType.Gold,
        offer.Price.count);

    static bool IsLocked(ShopOffer offer) => !offer.Unlocked || offer.Limited && offer.Total < 1;

    /// <summary>How many more may be built; for decorations, how many are new.</summary>
    static void ShowCounter(SceneObject button, int category, int sub)
    {
        var offers = Offers(category, sub).ToList();
        int unseen = offers.Count(offer => UIWidgetBuilding.AccentBuildList.Contains(offer.Data.id));
        int count = category == Decorations ? unseen
            : offers.Where(offer => offer.Limited).Sum(offer => Math.Max(0, offer.Total - offer.Count));
        button.GetWidgetHelper().SetActive("img_count", count > 0).SetAtlasImage("img_count", unseen > 0 ? "badge" : "count")
            .SetText("txt_count", count > MostCounted ? "..." : $"{count}");
    }

    public bool IsBuildable(int id) => install_enable && GameDatabaseSearch.Building(id) is { } data
        && (data.cost.type == KZMType.BlueStone || UserHelper.GetRank() >= data.level);

    void Paint(UIWidgetHelper card, ShopOffer offer)
    {
        var data = offer.Data;
        bool stored = current_category == Storage, locked = !stored && IsLocked(offer);
        bool complete = !stored && !locked && offer.AtLimit;
        card.Object.Name = $"{data.id}";
        card.SetAtlasImage("img_icon", data.resource).SetImageGray("img_icon", locked || !install_enable)
            .SetText("txt_name", data.name)
            .SetActive("txt_count", offer.Limited && !stored)
            .SetText("txt_count", locked ? "0/1" : $"{offer.Count}/{offer.Total}")
            .SetActive("btn_buy", !stored && !locked && !complete)
            .SetPrice("btn_buy", offer.Price.type, offer.Free ? 0 : offer.Price.count)
            .SetActive("wdg_lock", locked).SetText("txt_level", offer.Obstacle)
            .SetActive("wdg_complete", complete)
            .SetActive("btn_storage", stored)
            .SetText("txt_storage", Localization.Format("catalogue.stored", User.me.building.GetCount(data.id)))
            .SetActive("img_accent", _fresh.Contains(data.id)).SetActive("wdg_shortcuts", data.id == _pointedAt);
    }

    public void OnSelectBuild(SceneObject item)
    {
        var offer = new ShopOffer(Cards.ItemOf(item).Data);
        int id = offer.Data.id;
        bool stored = current_category == Storage;
        string? refusal = stored ? (User.me.building.GetCount(id) < 1 ? "883 None in storage." : null)
            : IsLocked(offer) ? "286 Your level or rank is too low."
            : offer.AtLimit ? "287 Build limit reached." : null;
        if (refusal != null)
        {
            UIToast.Message(Localization.Get(refusal));
            return;
        }
        if (!stored && !offer.Free && !AssetHelper.CheckCurrency(offer.Price)) return;
        UIPageStore.isStorage = stored;
        UIPageStore.storage_key = "";
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_ITEM_SELECT, id, 1);
        SceneTown.Instance.BuildingAdd(id, false);
        Close();
    }

    public override void Esc() => Close();
    public void OnClose() => Close();
    public void OnCloseLimit() => limit_popup.Close();
    public void Close() => UIPopupShop.Leave(this, default_page: true);

    /// <summary>A small board that says that no more of a building is allowed.</summary>
    [Record]
    public class LIMIT_POPUP
    {
        const float FromScale = .8f, Seconds = .2f;

        public SceneObject main = null!, board = null!;

        public void Open()
        {
            main.Active = true;
            board.CompleteTweens();
            board.Scale = new(FromScale);
            board.ScaleTo(1, Seconds).Eased(Ease.OutBack);
        }

        public void Close() => main.Active = false;
    }

    /// <summary>An arrow that points at something until the page changes.</summary>
    [Record]
    public class NUDGE
    {
        /// <summary>The arrow, and where it waits.</summary>
        public SceneObject main = null!, pivot = null!;

        public void Show(Vector3 position) => ShowUnder(pivot, position, 0);
        public void Show(SceneObject target, float angle) => ShowUnder(target, default, angle);

        void ShowUnder(SceneObject parent, Vector3 position, float angle)
        {
            // Switched off and on, it begins its motion anew.
            main.Active = false;
            main.SetParent(parent);
            main.Position = position;
            main.Angles = new(0, 0, angle);
            main.Active = true;
        }

        public void Close()
        {
            main.Active = false;
            main.SetParent(pivot);
        }
    }
}
