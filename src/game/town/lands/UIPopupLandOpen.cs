using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>What the clearing of a parcel needs: the town's rank, materials and a price. What is bought here stays with the parcel.</summary>
public class UIPopupLandOpen : UIPopupBase
{
    public const string PackageShown = "land_open_popup_close_package_check";

    public UIMaterialList list = null!;
    public UIMaterialSlot item_rank = null!;
    [Runtime] public Action? OnLandOpenEvent;

    LandData data = null!;

    static USER.Land Record => UserHelper.GetLand();
    Item Price => data.material[0];

    /// <param name="built">What goes up there as the parcel is cleared.</param>
    public void Setting(LandData row, BuildingData? built = null)
    {
        data = row;
        var grid = SceneTown.Instance.grid;
        int tiles = grid.Map.TilesOf(row.id).Count(tile => grid.IsBuild(grid.FindCell(tile.X, tile.Z)!.Value));
        Widgets.SetText("txt_title", built?.name ?? Localization.Get("land.title"))
            .SetAtlasImage("img_sign_model", built?.resource ?? "land_sale")
            .SetText("txt_desc", Localization.Get(built != null ? "land.line.text" : tiles > 0 ? "land.text" : "land.gate.text"))
            .SetText("txt_label", Localization.Get(built == null ? "land.clear" : "land.line.build"));
        Widgets.SetText("txt_tiles", Localization.Format("land.tiles", tiles)).SetText("txt_time", StringUtility.toTime(row.time))
            .SetActive("img_tiles", tiles > 1);      // a cable car's station stands on a single one
        list.isSupplied = id => Record.HasMaterial(row.id, id);
        list.onBought = Supply;
        list.onChange = ShowRankAndPrice;
        list.purpose = "지역확장 부족 상품 구매";
        list.Show(row.material.Skip(1));
    }

    public void Open() => Begin();

    void ShowRankAndPrice()
    {
        Widgets.GetObject("btn_open")!.GetWidgetHelper()
            .SetAtlasImage("img_currency", AssetHelper.GetResource(Price.id)).SetText("txt_price", $"{Price.count:N0}");
        ShowRank();
        Widgets.SetImageGray("btn_open", !list.IsComplete || AssetHelper.GetCount(Price.id) < Price.count);
    }

    void ShowRank()
    {
        var rank = GameDatabase.Instance.deco_scores.Find(step => step.rank == data.rank);
        item_rank.Object.Active = rank != null;
        if (rank == null) return;
        bool reached = Land.HasRank(data);
        string count = reached ? Localization.Get("156 Done")
            : StringUtility.toPossibleCount3(UserHelper.GetTownRank(), data.rank, need_interval: true);
        item_rank.Set(rank.back_resource, Localization.Format("land.rank", data.rank), count, !reached,
            data.townrank_cash, () => OnBuyTownRank(rank.back_resource));
        item_rank.Widgets.SetActive("img_icon_front", true).SetAtlasImage("img_icon_front", rank.front_resource);
    }

    void OnBuyTownRank(string icon) => Cash.Offer(icon, () => data.townrank_cash, "꾸미기 랭킹 구매", data.id, this, () =>
    {
        Record.AddMaterial(data.id, Land.BoughtRank);
        list.Refresh();
    }, question: "land.rank.ask");

    // The cash was for the missing pieces only: those that the player has go with them.
    void Supply(Item need)
    {
        int held = Math.Min(need.count, AssetHelper.GetCount(need.id));
        if (held > 0) GameEvent.Use(need.id, held);
        Record.AddMaterial(data.id, need.id);
    }

    public void OnLandOpen()
    {
        if (!list.Check() || !AssetHelper.CheckCurrency(Price.id, Price.count)) return;
        OnLandOpenEvent?.Invoke();
        GameEvent.Publish(ADV_INTERSTITIAL_CHECK);
    }

    /// <summary>Leads to where the town's rank is explained.</summary>
    public void OnTownRank()
    {
        OnClose();
        UIPopupRoot.Instance.Open(UIPopupTownRank.Layout);
    }

    public void OnClose() => SceneTown.BuildingLandUnselect();

    public void Close()
    {
        GameEvent.Publish(POPUP_LAND_CLOSE, 0, 1);
        End();
        PackageCheck();
    }

    static void PackageCheck()
    {
        if (PlayerPrefsEx.GetUInt(PackageShown) != 0 || !EventHelper.special.Check()) return;
        // It waits for another time rather than come between the player and the story.
        if (UIPopupRoot.Instance.IsOpen() || World.FindAny<Chapter>()?.HasNext() == true
            || !SceneTownActions.Instance.play) return;
        PlayerPrefsEx.SetUInt(PackageShown, 1);
        UIPopupRoot.Instance.Open("town_event_start_infor");
    }
}
