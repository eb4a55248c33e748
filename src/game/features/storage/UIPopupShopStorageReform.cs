using System.Collections;
using Engine;

namespace TOWN;

/// <summary>
/// Turns stored buildings into their next forms: the list to choose from, and beside it what is chosen.
/// </summary>
public class UIPopupShopStorageReform : UIStorageList<BuildingData>
{
    public const string REFORM_EFFECT_SKIP_SAVE_KEY = "reform_effect_skip_save_key";

    const int MostEntries = 6, MostInAnEntry = 99, CurrenciesShown = 2, Maps = 2;

    /// <summary>One entry, or several. The values are the indexes of the mode tabs.</summary>
    public enum TYPE { NONE = -1, SINGLE, MULTIPLE }

    /// <summary>A building that the next list puts first, for the lesson.</summary>
    public static int force_first_id;

    /// <summary>The panel of what is chosen.</summary>
    public SceneObject reform = null!;
    public UITabs tabs = null!;
    public UIRepeater slots = null!, prices = null!;
    /// <summary>The question before a reform, and the comparison that shows while a slot's mark is pressed.</summary>
    public SceneObject reform_popup = null!, info = null!;

    public readonly ReformSelection select = new();

    TYPE Mode => (TYPE)tabs.Current;

    public static bool IsSkipEffect() => Preferences.Int(REFORM_EFFECT_SKIP_SAVE_KEY) == 1;
    public static void SetSkipEffect(bool skip) => Preferences.Set(REFORM_EFFECT_SKIP_SAVE_KEY, skip ? 1 : 0);

    protected override CardList<BuildingData> NewList() => new(grid, search_input, Paint)
    {
        Id = data => data.id,
        Name = data => data.name,
        Value = data => StorageOrders.GetValue((KZMBuildStoreSort)sort, data),
        Rule = SearchRule.AsTyped,
        Nothing = "reform.none",
    };

    protected override IEnumerable<BuildingData> Rows(StoreTab tab) =>
        Shelf.Normal.Buildings.Where(data => data.next > 0 && tab.Holds(data));

    protected override int TakeFirst()
    {
        int first = force_first_id;
        force_first_id = 0;
        return first;
    }

    public override void Build()
    {
        select.list.Clear();
        tabs.Show((int)TYPE.MULTIPLE);
        tabs.onSelect = _ => OnSelectAllRelease();
        base.Build();
        TakeShortcut();
        Refresh();
    }

    void TakeShortcut()
    {
        string key = UIPopupShopStorage.short_cuts_reform_key;
        if (GameDatabaseSearch.Building(UIPopupShopStorage.short_cuts_reform_id) is { next: > 0 } data)
        {
            select.list.Add(new(data, UIPopupShopStorage.short_cuts_reform_count, key == "" ? Shelf.Normal : new(key)));
            list.ScrollTo(data.id);
        }
        UIPopupShopStorage.short_cuts_reform_id = UIPopupShopStorage.short_cuts_reform_count = 0;
        UIPopupShopStorage.short_cuts_reform_key = "";
    }

    public override bool Esc()
    {
        if (!reform_popup.Active) return true;
        OnCloseReformPopup();
        return false;
    }

    protected override void OnClose() => OnCloseReformPopup();

    int Available(int id) => Shelf.Normal.Count(id) - select.GetCount(id, Shelf.Normal);

    void Paint(UIWidgetHelper card, BuildingData data) => card.SetBuilding(data)
        .SetText("txt_count", Figures.Count(Available(data.id)))
        .SetTextColor("txt_count",
            select.GetCount(data.id, Shelf.Normal) > 0 ? ColorPool.Instance.count.red : Color.White)
        .SetAtlasImage("img_next", AssetHelper.GetResource(data.next));

    public void OnSelectItem(SceneObject card)
    {
        var data = list.ItemOf(card);
        if (select.list.Count >= (Mode == TYPE.SINGLE ? 1 : MostEntries))
        {
            UIToast.Message(Localization.Get("708 Nothing more can be added."));
            return;
        }
        int most = Mode == TYPE.SINGLE ? Available(data.id) : Math.Min(Available(data.id), MostInAnEntry);
        if (most < 1)
        {
            UIToast.Message(Localization.Get("382 None left for now."));
            return;
        }
        storage.reform_select.Open(data, most, count =>
        {
            select.list.Add(new(data, count, Shelf.Normal));
            Refresh();
        });
    }

    public void OnSelectRelease(SceneObject slot)
    {
        int index = StringUtility.GetID(slot.Name);
        if (index < select.list.Count) select.list.RemoveAt(index);
        Refresh();
    }

    public void OnSelectAllRelease()
    {
        select.list.Clear();
        Refresh();
    }

    void Refresh()
    {
        list.Refresh();
        var first = select.list.FirstOrDefault();
        var panel = reform.GetWidgetHelper().SetActive("wdg_chosen", first != null)
            .SetActive("txt_empty", first == null)
            .SetActive("wdg_single", Mode == TYPE.SINGLE).SetActive("wdg_pair", first != null)
            .SetActive("wdg_multiple", Mode == TYPE.MULTIPLE);
        slots.Show(Enumerable.Range(0, MostEntries), PaintSlot);
        ShowPrice(panel, prices, CurrenciesShown);
        if (first == null) return;
        var (now, next) = (first.Building, first.Next);
        panel.SetAtlasImage("img_prev_build_icon", now.resource).SetText("txt_prev_count", Figures.Count(first.Count))
            .SetAtlasImage("img_next_build_icon", next.resource).SetText("txt_next_count", Figures.Count(first.Count))
            .SetText("txt_level",
                Mode == TYPE.SINGLE ? Figures.Gain(next.level - now.level) : Localization.Get("reform.higher"))
            .SetText("txt_deco_score", Figures.Gain(next.town_exp - now.town_exp));
        ShowMaps(panel, "img_map_", next);
    }

    void PaintSlot(UIWidgetHelper slot, int index)
    {
        var entry = select.list.ElementAtOrDefault(index);
        slot.Object.Name = $"{index}";
        slot.SetActive("wdg_entry", entry != null).SetActive("wdg_lock", entry == null);
        if (entry != null)
            slot.SetAtlasImage("img_icon", entry.Building.resource).SetText("txt_count", Figures.Count(entry.Count));
    }

    void ShowPrice(UIWidgetHelper part, UIRepeater row, int most)
    {
        part.SetActive("txt_free", UIPopupBase.IsTutorial && select.list.Count > 0);
        row.Show(UIPopupBase.IsTutorial ? [] : select.GetCost().Take(most), (cell, cost) => cell
            .SetAtlasImage("img_currency", AssetHelper.GetResource((int)cost.type))
            .SetText("txt_currency", $"{cost.count:N0}").SetTextColor("txt_currency", ColorOf(cost)));

        static Color ColorOf(CostData cost) => AssetHelper.GetCount((int)cost.type) < cost.count
            ? ColorPool.Instance.script.red
            : ColorPool.Instance.popup.brown;
    }

    static void ShowMaps(UIWidgetHelper part, string marks, BuildingData data)
    {
        for (int map = 0; map < Maps; map++) part.SetActive(marks, map, (data.map & 1 << map) != 0);
    }

    public void OnPressSelectItemInfo(SceneObject mark)
    {
        var slot = slots.Object.Children.First(cell => cell.GetWidgetHelper().GetObject("img_view_info") == mark);
        if (select.list.ElementAtOrDefault(slot.SiblingIndex) is not { } entry) return;
        OnReleaseSelectItemInfo();      // that of another building may still be read
        info.Active = true;
        var tip = Compare(info.GetWidgetHelper(), entry).SetText("txt_name", entry.Building.name);
        ShowMaps(tip, "img_prev_map_", entry.Building);
        ShowMaps(tip, "img_next_map_", entry.Next);
    }

    public void OnReleaseSelectItemInfo() => info.Active = false;

    /// <summary>Fills the template Comparison.</summary>
    public static UIWidgetHelper Compare(UIWidgetHelper part, ReformSelection.Entry entry) => part
        .SetText("txt_prev_level", entry.Building.level).SetText("txt_next_level", entry.Next.level)
        .SetText("txt_prev_style", Figures.Number(entry.Building.town_exp)).SetText("txt_next_style", Figures.Number(entry.Next.town_exp));

    public void OnOpenReformPopup()
    {
        if (!select.Check()) return;
        reform_popup.Active = true;
        var question = reform_popup.GetWidgetHelper().SetActive("img_skip", IsSkipEffect())
            .SetRewards("wdg_rewards", select.list.Select(entry => new Item(entry.Building.id, entry.Count)));
        ShowPrice(question, question.Get<UIRepeater>("grid_prices"), int.MaxValue);
    }

    public void OnCloseReformPopup() => reform_popup.Active = false;

    public void OnSkipChange()
    {
        SetSkipEffect(!IsSkipEffect());
        reform_popup.GetWidgetHelper().SetActive("img_skip", IsSkipEffect());
    }

    public void OnReformConfirm()
    {
        if (!select.Reform()) return;
        OnCloseReformPopup();
        SoundManager2.Instance.Play("upgrade_1");
        if (!IsSkipEffect()) shop.reform_result.Open(select.list);
        OnSelectAllRelease();
        SelectCategory(category.current);
        storage.AccentSetting();
        storage.PossibleSetting();
    }
}

/// <summary>What a reform has made. It can be closed after a moment.</summary>
public class UIPopupShopStorageReformResult : UIStorageDialog
{
    const float Seconds = 2;

    public UIRepeater list = null!;
    public SceneObject close_button = null!;

    public void Open(IEnumerable<ReformSelection.Entry> entries)
    {
        Object.Active = true;
        close_button.Active = false;
        list.Show(entries, (card, entry) => UIPopupShopStorageReform.Compare(card, entry).SetGrade(entry.Next.grade)
            .SetAtlasImage("img_icon", entry.Next.resource).SetText("txt_name", entry.Next.name)
            .SetText("txt_count", Figures.Count(entry.Count)));
        StopRoutines();
        StartRoutine(_BUTTON_ENABLE());
    }

    IEnumerator _BUTTON_ENABLE()
    {
        yield return Seconds;
        close_button.Active = true;
    }
}
