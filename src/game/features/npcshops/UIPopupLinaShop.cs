namespace TOWN;

/// <summary>The shelves of Lina's shop.</summary>
public class UIPopupLinaShop : UIPopupDailyShop<BuildingWorkLinaShop>
{
    protected override GameEvent.BEHAVIOUR Opened => GameEvent.BEHAVIOUR.POPUP_LINA_SHOP_OPEN;
    protected override string SourceOfCash => "리나상점 획득";

    /// <summary>For those who send the player here from elsewhere.</summary>
    public void Open()
    {
        var building = SceneTown.Instance.FindBuilding(BuildingIds.GoodsShop);
        if (building != null && building.goWork is BuildingWorkLinaShop shop) Open(shop);
        else Close();
    }

    protected override void TellBought(DailyOffer offer)
    {
        LogEventHelper.LinaShopBuy(UserHelper.GetID(), UserHelper.GetRank(), IDHelper.GetType(offer.id));
        LogEvent.GetGameLogItem().AddString("type", $"{AssetHelper.GetBehaviour(offer.id, obtain: true)}")
            .AddNumber("count", offer.count).AddNumber("total", AssetHelper.GetCount(offer.id))
            .AddClass(this).AddTimeStamp().AddID(offer.id).Send(immediate: false);
    }

    protected override void TellRerolled() => LogEventHelper.KPI_LinaShop_Refresh();
}
