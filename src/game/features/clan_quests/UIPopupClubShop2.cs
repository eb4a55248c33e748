using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>The shelves of the clan shop: shards first, then goods.</summary>
public class UIPopupClubShop2 : UIPopupDailyShop<BuildingWorkClubShop>
{
    protected override GameEvent.BEHAVIOUR Opened => POPUP_CLAN_SHOP_OPEN;
    protected override string SourceOfCash => "클럽상점 획득";

    public override void Open(BuildingWorkClubShop shop)
    {
        int tier = GameSparksContents.Instance.clans_league.GetTier();
        Widgets.SetAtlasImage("img_tier", Leagues.Clans.Of(tier).resource);
        base.Open(shop);
    }

    protected override string NameOf(int place) =>
        place < work.ShownShards ? $"1,{place}" : $"0,{place - work.ShownShards}";

    protected override void DrawShelves(bool fromTop = false)
    {
        base.DrawShelves(fromTop);
        Widgets.SetText("txt_purse", $"{AssetHelper.GetCount(KZMType.ClubCoin):N0}");
    }

    protected override void TellBought(DailyOffer offer) => GameEvent.Publish(CLUB_SHOP_BUY, count: 1);
}
