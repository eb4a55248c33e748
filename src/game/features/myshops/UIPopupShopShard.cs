using AzureClient;
using Engine;
using static GameSparksPurchase;

namespace TOWN;

/// <summary>The event card shop: a few shards at a time of the themes that end soon, sold by the store.</summary>
public class UIPopupShopShard : UIPopupCardShop
{
    const int RedrawCost = 30, UniqueType = 6, AnyEvent = 9999;

    public SceneObject refresh_button = null!;

    static SHARD Record => Shop.shard;

    protected override UIPopupEventShop.TYPE Tab => UIPopupEventShop.TYPE.SHARD;
    protected override bool NeedsNewList => Record.IsTimeout() || Record.HasError();
    protected override string TimeLeft => Record.RemainTimeToString();

    protected override IReadOnlyList<Card> Cards =>
        Record.list.ConvertAll(slot => new Card(slot.id, slot.open, slot.sold_out, slot.type == UniqueType));

    protected override void NoteSeen() => Preferences.Set(ShardShopSeen, Record.EndTime());

    protected override void Send(AZRequestData value, Action? stored = null, Action? refused = null, int price = 0, int bought = 0) =>
        Shop.SET_SHARDSHOP_LOG(value, stored, refused, price, bought);

    protected override void MarkOpen(int index)
    {
        Record.list[index].open = true;
        RefreshButtonSetting();
    }

    public override void Refresh()
    {
        base.Refresh();
        RefreshButtonSetting();
    }

    void RefreshButtonSetting() =>
        Widgets.SetButtonEnable(refresh_button.Name, Record.list.Count(slot => slot.open) == items.Length);

    /// <summary>The back end delivers only what a package of its tables holds, so each shard has its own.</summary>
    static PurchaseData? PackageOf(int shard) => Tables.shard_packages.Find(package => package.values[0].id == shard);

    List<SHARD.ITEM> DrawList()
    {
        var ending = Calendar.GetImminentEndIds();
        var pool = Tables.event_items.FindAll(row => row is { event_id: not AnyEvent, type: not (8 or 9 or 10) }
            && ending.Contains(row.event_id) && PackageOf(BuildingHelper.GetBuildingToShard(row.id)) != null);
        return pool.Count == 0 ? [] : [.. items.Select(_ =>
        {
            var drawn = CommonUtility.RandomSelect(pool);
            var row = pool.Find(other => other.id == drawn.id && other.type == UniqueType) ?? drawn;
            int shard = BuildingHelper.GetBuildingToShard(row.id);
            return new SHARD.ITEM { id = shard, event_id = row.event_id, type = row.type };
        })];
    }

    static AZRequestData Restock(List<SHARD.ITEM> slots) => NewList("reset", new AZRequestData().AddObjectList("list",
        slots.ConvertAll<AZData>(slot => new AZRequestData().AddNumber("id", slot.id).AddBoolean("open", true)
            .AddBoolean("sold_out", false).AddNumber("event_id", slot.event_id).AddNumber("type", slot.type))));

    protected override void Generate()
    {
        Record.list = DrawList();
        if (Record.list.Count > 0) SendNewList(Restock(Record.list));
    }

    /// <summary>Other cards than lie there unsold; none when the table has nothing else.</summary>
    List<SHARD.ITEM> DrawOthers()
    {
        const int Draws = 20;
        List<int> unsold = [.. Record.list.Where(slot => !slot.sold_out).Select(slot => slot.id).Order()];
        return Enumerable.Range(0, Draws).Select(_ => DrawList())
            .FirstOrDefault(slots => !slots.Select(slot => slot.id).Order().SequenceEqual(unsold)) ?? [];
    }

    public void OnRefreshList() => Cash.AskToRenew(RedrawCost, UnlessOver(() =>
    {
        if (DrawOthers() is not { Count: > 0 } slots) Apologise();
        else Send(Restock(slots), () =>
        {
            Cash.Spend(RedrawCost, "이벤트카드상점 리셋", this);
            Reveal();
        }, Apologise, RedrawCost);
    }));

    protected override void FillData(UIWidgetHelper card, int index)
    {
        int shard = Record.list[index].id;
        var package = PackageOf(shard);
        card.SetText("txt_name", $"{AssetHelper.GetName(shard)} x{package?.values[0].count}").SetText("txt_price", package?.StorePrice ?? "")
            .SetActive("wdg_service", false);
        ShowShards(card, shard);
    }

    public void OnBuy(SceneObject button)
    {
        if (RenewIfOver()) return;
        int index = IndexOf(button);
        if (Record.list[index] is { sold_out: false } slot)
            Checkout.Buy(this, PackageOf(slot.id), OfferCheck.None, () => MarkSold(index));
    }

    void MarkSold(int index) => Send(Operation("buy", index), () =>
    {
        Refresh();
        PlayTurnOverAnimation(index, forceNormal: true);
    }, Refresh);
}
