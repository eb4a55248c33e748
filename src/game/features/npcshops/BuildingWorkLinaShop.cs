using Engine;
using USER;
using static WaterfallFormulaData;

namespace TOWN;

/// <summary>Lina's shop: nine offers a day. A slot that is sold out can be drawn anew, each time for more.</summary>
public class BuildingWorkLinaShop : BuildingWorkDailyShop
{
    const int OffersOfDay = 9, AllSlots = -1, RoundPrice = 100, FieldsOfOffer = 5;

    [Runtime] public List<ITEM> list = [];

    public class ITEM : DailyOffer
    {
        public int cost_type;

        public override int Currency => cost_type;

        public override CostData RerollCost
        {
            get
            {
                var setting = TownGlobalSetting.Instance.lina_shop;
                double cost = setting.base_cost * Math.Floor(MathF.Pow(setting.cost_increase, refresh_count));
                return new(setting.cost_type, (int)Math.Min(cost, int.MaxValue));
            }
        }
    }

    public override IReadOnlyList<DailyOffer> Offers => list;

    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_lina_shop", this);

    public override void Save(IData stream)
    {
        base.Save(stream);
        var offers = list.Select(offer =>
            $"[{offer.id},{offer.count},{offer.price},{offer.soldout},{offer.cost_type},{offer.refresh_count}],");
        stream.AddString("list", string.Concat(offers));
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        list = NeedRefresh() ? [] : StringUtility.Deserialize(stream.GetString("list"), Read);
    }

    static ITEM? Read(string[] fields) => fields.Length < FieldsOfOffer ? null : new()
    {
        id = int.Parse(fields[0]),
        count = int.Parse(fields[1]),
        price = int.Parse(fields[2]),
        soldout = bool.Parse(fields[3]),
        cost_type = int.Parse(fields[4]),
        refresh_count = fields.Length > FieldsOfOffer ? int.Parse(fields[FieldsOfOffer]) : 0,
    };

    public override void Clear()
    {
        refresh_time = GetRefreshTime();
        SelectItem(OffersOfDay, UserHelper.GetRank(), AllSlots);
    }

    public override bool Reroll(DailyOffer slot)
    {
        int index = list.IndexOf((ITEM)slot);
        SelectItem(1, UserHelper.GetRank(), index);
        return list[index] != slot;
    }

    /// <summary>The weight of a kind of offer, which shifts with the player's level.</summary>
    public static int GetRate(int rank, TYPE type) =>
        GameDatabase.Instance.lina_shop_formulas.Find(formula => formula.type == type) is { } row
            ? (int)MathF.Floor((row.increase * (rank - row.rank) + row.rate) * 10)
            : 0;

    /// <param name="index">The slot that takes the first new offer; -1 has them replace the list.</param>
    public void SelectItem(int count, int rank, int index)
    {
        var kinds = Kinds(rank);
        var drawn = new List<ITEM>();
        while (kinds.Count > 0 && drawn.Count < count) drawn.Add(Draw(kinds, index == AllSlots ? drawn : list));
        if (index == AllSlots) list = drawn;
        else if (drawn is [var offer, ..])
        {
            offer.refresh_count = list[index].refresh_count + 1;
            list[index] = offer;
        }
        Save(true);
    }

    /// <summary>A table of tables. A kind of which nothing is on offer at this level is never drawn.</summary>
    static Chances<Chances<LinaShopData>> Kinds(int rank)
    {
        var kinds = new Chances<Chances<LinaShopData>>();
        var rows = GameDatabase.Instance.lina_shop.Where(row =>
            AssetHelper.GetRank(row.id) <= rank && InSeason(row.id));
        foreach (var kind in rows.GroupBy(row => KindOf(row.id)))
        {
            var table = new Chances<LinaShopData>();
            foreach (var row in kind) table.Push(row.rate, row);
            if (table.Count > 0) kinds.Push(GetRate(rank, kind.Key), table);
        }
        return kinds;
    }

    static TYPE KindOf(int id) => (KZMType)IDHelper.GetType(id) switch
    {
        KZMType.Material => TYPE.MATERIAL,
        KZMType.Building => TYPE.NORMAL,
        KZMType.Shard => TYPE.EVENT,
        _ => TYPE.RECIPE,
    };

    static ITEM Draw(Chances<Chances<LinaShopData>> kinds, List<ITEM> offered)
    {
        var row = kinds.Get()!.Get(entry => !offered.Exists(offer => offer.id == entry.id))!;
        int count = ShelfOffer.DrawCount(row), unit = ShelfOffer.Between(row.min_price, row.max_price);
        if (KindOf(row.id) is TYPE.NORMAL or TYPE.EVENT) unit -= unit % RoundPrice;
        return new() { id = row.id, count = count, price = count * unit, cost_type = (int)row.cost_type };
    }
}
