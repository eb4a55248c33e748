using Engine;
using R3;

namespace TOWN;

/// <summary>
/// Mao's shop, which sells for daily coins: basics first, then prizes by grade, then goods.
/// It grows with the tent's rank.
/// </summary>
public class BuildingWorkAlchemyShop : BuildingWorkRenewingShop
{
    public const int BasicSlots = 4;

    const int MostCrystals = 5, MostGoods = 3;
    const float ShareOfPrizes = .5f, LookSeconds = .5f;
    const string Swing = "alchemy_shop_open";

    public static readonly (int Id, int UnitPrice)[] Crystals = [(40304, 4), (40305, 5), (40306, 6), (40307, 8)];
    static readonly int[] BasicGoods = [34001, 34002, 34003, 34004];

    public static bool AlwaysSells(int id) => BasicGoods.Contains(id) || Crystals.Any(crystal => crystal.Id == id);

    /// <summary>The sign swings: new wares are due.</summary>
    bool _open;

    public override Terms Shop { get; } = new(
        KZMType.DailyCoin, "town_alchemy_shop", "alchemy_notice",
        GameEvent.BEHAVIOUR.POPUP_MAO_SHOP_OPEN, TownStateID.ALCHEMY_SHOP_RESET);

    public BuildingWorkAlchemy? Tent =>
        SceneTown.Instance.FindBuildingWork<BuildingWorkAlchemy>(BuildingIds.AlchemyTent);

    protected override bool IsTrading => base.IsTrading && !HasCompletedWork();

    static List<AlchemyRankData> Ranks => GameDatabase.Instance.alchemy_ranks;
    AlchemyRankData RankData => BuildingWorkAlchemy.RankAt(GetLevel());

    public int GetLevel() => Tent == null ? 1 : Tent.rank;
    public override int GetStartSlot() => Ranks[0].slot;
    public AlchemyRankData? GetNextSlotUpData() => Ranks.Find(row => row.slot > RankData.slot);

    public override void Load()
    {
        base.Load();
        Observable.Interval(TimeSpan.FromSeconds(LookSeconds)).Where(_ => SceneTown.done)
            .Subscribe(_ => SetOpen(IsTrading && time > 0 && TicksLeft < 1)).AddTo(this);
    }

    public override void Preview() => SetOpen(false);

    void SetOpen(bool open)
    {
        if (open == _open) return;
        _open = open;
        var player = Object.GetOrAdd<ClipPlayer>();
        if (open) player.Play(Swing);
        else player.Show(Swing, 0);
    }

    public override SceneObject? OpenPopup()
    {
        if (HasCompletedWork()) return Announce();
        GrowTo(Math.Max(slot_count, RankData.slot));
        return UIPopupRoot.Instance.Open(Shop.Popup, this);
    }

    protected override bool FillSlots()
    {
        var recipes = KnownGoods();
        if (recipes.Count == 0 || !list.Exists(slot => slot.IsEmpty)) return false;

        var basics = Basics();
        using var prizes = Prizes().GetEnumerator();
        using var goods = Goods(recipes).GetEnumerator();
        int prizeSlots = (int)MathF.Round(ShareOfPrizes * (list.Count - BasicSlots));
        for (int slot = 0; slot < list.Count; slot++)
        {
            if (!list[slot].IsEmpty) continue;
            if (slot < BasicSlots) list[slot] = Draw(basics);
            else if (slot < BasicSlots + prizeSlots && prizes.MoveNext()) list[slot] = prizes.Current;
            else if (goods.MoveNext()) list[slot] = goods.Current;
        }
        return true;
    }

    Chances<ITEM> Basics()
    {
        var table = new Chances<ITEM>();
        foreach (var (id, unitPrice) in Crystals)
            table.Push(1, Offer(id, ShelfOffer.Between(1, MostCrystals), unitPrice));
        foreach (int id in BasicGoods) table.Push(1, Offer(id, 1, AssetHelper.GetStar(id)));
        return table;
    }

    /// <summary>A few things of the running events, then others, for as long as there is something to draw.</summary>
    IEnumerable<ITEM> Prizes()
    {
        var tables = GameDatabase.Instance;
        var rows = InSeason(tables.alchemy_shop.Where(row => row.building?.level <= UserHelper.GetRank()));
        int eventSlots = rows[true].Any() ? ShelfOffer.Between(1, Math.Max(1, RankData.event_item_max)) : 0;
        // From so short a table one prize is enough: a second would most likely be the same.
        bool onlyOne = rows.Sum(kind => kind.Count()) <= BasicSlots;
        for (int drawn = 0; drawn < 1 || !onlyOne; drawn++)
        {
            if (ByGrade(rows[drawn < eventSlots], tables.alchemy_shop_grades, TableOf).Get() is not { } grade) yield break;
            yield return Draw(grade);
        }
    }

    Chances<ITEM> TableOf(IEnumerable<AlchemyShopData> rows)
    {
        var table = new Chances<ITEM>();
        foreach (var row in rows) table.Push(row.rate, Offer(row.id, ShelfOffer.DrawCount(row), row.price));
        return table;
    }

    IEnumerable<ITEM> Goods(List<RecipeData> recipes)
    {
        while (true)
        {
            foreach (var recipe in recipes)
                yield return Offer(recipe.id, ShelfOffer.Between(1, MostGoods), recipe.star);
            recipes.Shuffle();
        }
    }
}
