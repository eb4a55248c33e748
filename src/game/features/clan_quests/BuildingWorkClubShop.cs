using Engine;
using USER;

namespace TOWN;

/// <summary>The clan shop. It offers shards and goods for club coins, and draws a sold-out slot anew for tips.</summary>
public class BuildingWorkClubShop : BuildingWorkDailyShop
{
    const int ShardSlots = 3, BoxSlots = 1, MostRedraws = 10, FieldsOfOffer = 5, RecordVersion = 2;

    public enum ITEM_TYPE { LEAGUE, BUFF, COMMON, BOX, SHARD }

    [Runtime] public List<ITEM> list = [], event_list = [];
    [Runtime] public int version = RecordVersion;

    public class ITEM : DailyOffer
    {
        public ITEM_TYPE type = ITEM_TYPE.COMMON;

        public override int Currency => (int)KZMType.ClubCoin;
        public override CostData RerollCost => new(KZMType.Clover, Settings.remake_tip * (refresh_count + 1));
    }

    static TownGlobalSetting.CLAN Settings => TownGlobalSetting.Instance.clan;

    public int ShownShards => Math.Min(event_list.Count, ShardSlots);
    public override IReadOnlyList<DailyOffer> Offers => [.. event_list.Take(ShardSlots), .. list];

    public override SceneObject? OpenPopup() =>
        HasCompletedWork() ? Announce() : UIPopupRoot.Instance.Open("town_club_shop2", this);

    public override void Save(IData stream)
    {
        base.Save(stream);
        stream.AddString("clubshop_list", Write(list)).AddString("clubshop_event_list", Write(event_list))
            .AddNumber("version", version);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        if ((stream.GetInt("version") ?? 1) < RecordVersion) refresh_time = 0;
        version = RecordVersion;
        bool isOver = NeedRefresh();
        list = isOver ? [] : StringUtility.Deserialize(stream.GetString("clubshop_list"), Read);
        event_list = isOver ? [] : StringUtility.Deserialize(stream.GetString("clubshop_event_list"), Read);
    }

    static string Write(List<ITEM> offers) => string.Concat(offers.Select(offer =>
        $"[{offer.id},{offer.count},{offer.price},{offer.soldout},{(int)offer.type},{offer.refresh_count}],"));

    static ITEM? Read(string[] fields) => fields.Length < FieldsOfOffer ? null : new()
    {
        id = int.Parse(fields[0]),
        count = int.Parse(fields[1]),
        price = int.Parse(fields[2]),
        soldout = bool.Parse(fields[3]),
        type = (ITEM_TYPE)int.Parse(fields[4]),
        refresh_count = fields.Length > FieldsOfOffer ? int.Parse(fields[FieldsOfOffer]) : 0,
    };

    public override void Clear()
    {
        refresh_time = 0;
        list = [];
        event_list = [];
        SelectItem(NeedRefresh());
    }

    public void SelectItem(bool refresh)
    {
        if (!refresh) return;
        var kinds = GameDatabase.Instance.club_shop.Where(IsOffered).ToLookup(row => KindOf(row.id));
        foreach (var type in (ITEM_TYPE[])[ITEM_TYPE.SHARD, ITEM_TYPE.BUFF, ITEM_TYPE.BOX, ITEM_TYPE.COMMON])
            AddItems(type, Table(kinds[type]));
        Save(true);
    }

    /// <summary>Shards need no level, but their building must be in season.</summary>
    static bool IsOffered(AlchemyShopData row) => KindOf(row.id) == ITEM_TYPE.SHARD
        ? InSeason(row.id)
        : AssetHelper.GetRank(row.id) <= UserHelper.GetRank();

    static ITEM_TYPE KindOf(int id) => (KZMType)IDHelper.GetType(id) switch
    {
        KZMType.Shard => ITEM_TYPE.SHARD,
        KZMType.Gacha => ITEM_TYPE.BOX,
        KZMType.Material when GameDatabaseSearch.Material(id)?.type == ItemData.TYPE.TICKET => ITEM_TYPE.BUFF,
        _ => ITEM_TYPE.COMMON,
    };

    static Chances<AlchemyShopData> Table(IEnumerable<AlchemyShopData> rows)
    {
        var table = new Chances<AlchemyShopData>();
        foreach (var row in rows) table.Push(row.rate, row);
        return table;
    }

    /// <summary>Fills the slots of one kind. What is on the shelves already is avoided, but not for ever.</summary>
    public void AddItems(ITEM_TYPE type, Chances<AlchemyShopData> table)
    {
        int slots = type switch
        {
            ITEM_TYPE.SHARD => ShardSlots,
            ITEM_TYPE.BUFF => Settings.buff_item_count,
            ITEM_TYPE.BOX => BoxSlots,
            _ => Settings.common_item_count,
        };
        var shelf = type == ITEM_TYPE.SHARD ? event_list : list;
        int redraws = 0;
        for (int slot = Math.Min(slots, table.Count); slot > 0; slot--)
        {
            var row = table.Get()!;
            while (type != ITEM_TYPE.SHARD && list.Exists(offer => offer.id == row.id) && redraws++ < MostRedraws)
                row = table.Get()!;
            shelf.Add(Offer(row));
        }
    }

    static ITEM Offer(AlchemyShopData row)
    {
        int count = ShelfOffer.DrawCount(row);
        return new() { id = row.id, count = count, price = count * row.price, type = KindOf(row.id) };
    }

    public override bool Reroll(DailyOffer slot) => event_list.IndexOf((ITEM)slot) is >= 0 and var index
        ? RefreshEventItem(index)
        : RefreshItem(list.IndexOf((ITEM)slot));

    public bool RefreshItem(int index) => Redraw(list, index, ofShards: false);
    public bool RefreshEventItem(int index) => Redraw(event_list, index, ofShards: true);

    bool Redraw(List<ITEM> shelf, int index, bool ofShards)
    {
        var rows = GameDatabase.Instance.club_shop
            .Where(row => KindOf(row.id) == ITEM_TYPE.SHARD == ofShards && IsOffered(row));
        if (Table(rows).Get() is not { } row) return false;
        var offer = Offer(row);
        offer.refresh_count = shelf[index].refresh_count + 1;
        shelf[index] = offer;
        Save(true);
        return true;
    }
}
