using Engine;

namespace TOWN;

/// <summary>The shelves of Lina's shop.</summary>
public class UIPopupLinaShop : UIPopupShelfShop
{
    public UIWidgetEventEnd event_end = null!;

    BuildingWorkLinaShop work = null!;

    protected override IReadOnlyList<ShelfOffer> Offers => work.list;

    /// <summary>For those who send the player here from elsewhere.</summary>
    public void Open()
    {
        var building = SceneTown.Instance.FindBuilding(BuildingWorkLinaShop.BuildingId);
        if (building != null && building.goWork is BuildingWorkLinaShop shop) Open(shop);
        else Close();
    }

    public void Open(BuildingWorkLinaShop shop)
    {
        work = shop;
        if (shop.NeedRefresh() || shop.list.Count == 0) shop.Clear();
        Widgets.SetText("txt_title", shop.building.data!.name);
        DrawShelves(fromTop: true);
        event_end.SetByEndTimeString(false, "", Localization.Get("904"));
        event_end.Object.GetWidgetHelper()
            .SetCountdown("txt_time", Deadline.EpochSeconds(shop.refresh_time, TimeSpan.FromDays(1)));
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_LINA_SHOP_OPEN, count: 1);
        Begin();
    }

    protected override void FillOwn(UIWidgetHelper cell, int place)
    {
        if (work.list.Get(place) is not { soldout: true, RerollCost: var cost }) return;
        cell.SetAtlasImage("img_remake_cost", AssetHelper.GetResource((int)cost.type))
            .SetText("txt_clover", $"{cost.count:N0}");
    }

    public void OnBuy(SceneObject cell)
    {
        if (work.list.Get(PlaceOf(cell)) is { soldout: false } offer) Ask(offer, () => Purchase(offer, cell));
    }

    public void OnBuyConfirm() => Confirm();
    public void OnBuyClose() => CloseQuestion();

    void Purchase(BuildingWorkLinaShop.ITEM offer, SceneObject cell)
    {
        bool needsNoRoom = MineGame.ITEM_IDS.Contains(offer.id)
            || GameDatabaseSearch.Material(offer.id)?.type is ItemData.TYPE.TICKET or ItemData.TYPE.FIREWORKS;
        if (!needsNoRoom && !CheckRoom(offer.id) || !AssetHelper.CheckCurrency(offer.cost_type, offer.price)) return;
        offer.soldout = true;
        GameEvent.Use(offer.cost_type, offer.price);
        if (offer.id.IsIDType(KZMType.Gacha)) Unbox(offer);
        else HandOver(offer, cell);
        LogEventHelper.LinaShopBuy(UserHelper.GetID(), UserHelper.GetRank(), IDHelper.GetType(offer.id));
        LogEvent.GetGameLogItem().AddString("type", $"{AssetHelper.GetBehaviour(offer.id, obtain: true)}")
            .AddNumber("count", offer.count).AddNumber("total", AssetHelper.GetCount(offer.id))
            .AddClass(this).AddTimeStamp().AddID(offer.id).Send(immediate: false);
        work.Save(true);
        DrawShelves();
        SoundManager2.Instance.Play("calc_1");
    }

    void Unbox(ShelfOffer box)
    {
        var items = GachaHelper.MakeListByItem(box.id, box.count);
        UIPopupReward.Popup().SetTitle(AssetHelper.GetName(box.id)).AddList(items).SetSave(false).Open(false);
        foreach (var cash in items.Where(item => item.id == (int)KZMType.BlueStone))
            Cash.Gain(cash.count, "리나상점 획득", this).AddID(box.id).Send(immediate: true);
    }

    public void OnItemRefresh(SceneObject cell)
    {
        int slot = PlaceOf(cell);
        if (work.list.Get(slot) is not { RerollCost: var cost }) return;
        string title = Localization.Get("1224"), question = Localization.Get("1223");
        UIPopupMessageCurrencySystem.Set(title, "icon_buycheck_02", question, cost, () =>
        {
            if (!AssetHelper.CheckCurrency(cost)) return;
            work.SelectItem(1, UserHelper.GetRank(), slot);
            GameEvent.Use(cost);
            DrawShelves();
            LogEventHelper.KPI_LinaShop_Refresh();
        });
    }
}
