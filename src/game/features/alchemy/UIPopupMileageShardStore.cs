using Engine;

namespace TOWN;

/// <summary>Exchanges a full mileage of the cave or the pot for one shard of the player's choice.</summary>
public class UIPopupMileageShardStore : UIPopup
{
    const int CaveMileage = 40601;

    public enum TYPE { NONE, CAVE, POT }

    public sealed record DATA(int id, int event_id);

    /// <summary>The place of each sub-category, from 1 on, among shards that are otherwise alike.</summary>
    static readonly int[] ServiceScores = [7, 3, 4, 5, 2, 9, 8, 6, 1, 10];
    static readonly int[] DecoScores = [1, 8, 10, 6, 0, 11, 4, 5, 3, 9, 0, 7, 2];

    public ReuseGrid grid = null!;

    List<DATA> datas = [];
    TYPE type;
    Action? purchase_event;

    TypedList<DATA> Cards => field ??= new(grid, Paint)
    {
        Order = all => all.OrderByDescending(offer => AssetHelper.GetCount(offer.id))
            .ThenByDescending(offer => IsService(BuildingHelper.GetShardToBuilding(offer.id)))
            .ThenBy(offer => GetSubcategoryScore(BuildingHelper.GetShardToBuilding(offer.id)))
            .ThenByDescending(offer => offer.event_id),
    };

    int Mileage => type == TYPE.CAVE ? CaveMileage : ALCHEMY.PotRoll.Mileage;

    public static UIPopupMileageShardStore Popup() =>
        UIPopupRoot.Activate<UIPopupMileageShardStore>("town_mileage_shard_store")!;

    public UIPopupMileageShardStore SetType(TYPE value)
    {
        type = value;
        return this;
    }

    public UIPopupMileageShardStore SetList(List<DATA> list)
    {
        datas = list;
        return this;
    }

    public UIPopupMileageShardStore SetPurchaseEvent(Action? action)
    {
        purchase_event = action;
        return this;
    }

    public override void Open()
    {
        Cards.Show(datas.Distinct());
        Widgets.SetAtlasImage("img_mileage", AssetHelper.GetResource(Mileage))
            .SetText("txt_mileage", $"{GetHaveCost()} / {GetNeedCost()}");
        Begin();
    }

    static bool IsService(int building) => BuildingHelper.GetCategory(building) == KZMBuilding.SERVICE;

    public static int GetSubcategoryScore(int building) => (IsService(building) ? ServiceScores : DecoScores)
        .ElementAtOrDefault(BuildingHelper.GetSubCategory(building) - 1);

    public int GetHaveCost() => AssetHelper.GetCount(Mileage);

    public int GetNeedCost() => type == TYPE.CAVE
        ? TownGlobalSetting.Instance.shard.mileage_reward_count
        : TownGlobalSetting.Instance.shard.pot_mileage_reward_count;

    static void Paint(UIWidgetHelper card, DATA offer)
    {
        int held = AssetHelper.GetCount(offer.id), needed = GameDatabaseSearch.BuildingShard(offer.id)!.count;
        card.Object.Name = $"{offer.id}";
        card.SetAtlasImage("img_icon", AssetHelper.GetResource(offer.id))
            .SetText("txt_name", AssetHelper.GetName(offer.id))
            .SetText("txt_shard_count", $"{held}/{needed}")
            .SetImageFill("img_gauge", Math.Min(1, held / (float)needed));
    }

    public void OnViewPreview(SceneObject card) => BuildingCard.Preview(Cards.ItemOf(card).id);

    public void OnMileageSelectReward(SceneObject card)
    {
        int id = Cards.ItemOf(card).id;
        if (type == TYPE.NONE || GetHaveCost() < GetNeedCost()) return;
        UIPopupMessageSystem.Set(Localization.Get("451 Notice"), null, Localization.Get("1586 Exchange mileage for this..."),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => Exchange(id));
    }

    void Exchange(int id)
    {
        GameEvent.Use(Mileage, GetNeedCost());
        GameEvent.Obtain(id, 1);
        if (type == TYPE.POT) LogEventHelper.KPI_MileageStore_Pot();
        else LogEventHelper.KPI_MileageStore_Cave();
        Close();
        UIPopupReward.Popup().SetTitle(Localization.Get("1584 Exchanged")).Add(id, 1).Open(true);
        purchase_event?.Invoke();
    }
}
