namespace TOWN;

// What comes into the empty slots: buildings first, then goods, and points at one place among them.
public partial class BuildingWorkMarketPlace
{
    const float ShareOfBuildings = .3f;
    const int FewestPoints = 5, MostPoints = 10, HeartsOfPoint = 4, MostGoods = 3;

    protected override IEnumerable<ITEM> Offered => list.Concat(event_list);

    protected override bool FillSlots()
    {
        while (event_list.Count < EventSlots) event_list.Add(new());
        var recipes = KnownGoods();
        if (recipes.Count == 0 || !Offered.Any(slot => slot.IsEmpty)) return false;

        var entries = InSeason(GameDatabase.Instance.wheely_shop);
        var regular = TableOf(entries[false]);
        FillRegular(regular, recipes);
        FillEvents(entries[true], regular);
        return true;
    }

    Chances<ITEM> TableOf(IEnumerable<WheelyShopData> entries)
    {
        var table = new Chances<ITEM>();
        foreach (var row in entries) table.Push(row.rate, Offer(row.id, ShelfOffer.DrawCount(row), row.heart));
        return table;
    }

    void FillRegular(Chances<ITEM> buildings, List<RecipeData> recipes)
    {
        int buildingSlots = (int)MathF.Round(ShareOfBuildings * list.Count);
        int pointsSlot = ShelfOffer.Between(0, list.Count - 1);
        int cursor = 0;
        bool onlyGoods = buildings.Count == 0;
        for (int slot = 0; slot < list.Count; slot++)
        {
            if (!list[slot].IsEmpty) continue;
            if (slot == pointsSlot) list[slot] = Points();
            else if (slot < buildingSlots && !onlyGoods) list[slot] = Building();
            else list[slot] = Goods();
        }

        ITEM Points()
        {
            cursor++;
            return Offer((int)KZMType.Point, ShelfOffer.Between(FewestPoints, MostPoints), HeartsOfPoint);
        }

        ITEM Building()
        {
            if (cursor < buildings.Count) return Draw(buildings);
            onlyGoods = true;
            cursor = 0;
            return Draw(buildings);
        }

        ITEM Goods()
        {
            if (!onlyGoods) cursor = 0;
            onlyGoods = true;
            if (cursor >= recipes.Count)
            {
                recipes.Shuffle();
                cursor = 0;
            }
            var recipe = recipes[cursor++];
            return Offer(recipe.id, ShelfOffer.Between(1, MostGoods), recipe.heart);
        }
    }

    /// <param name="regular">Stands in while no event has anything more to sell.</param>
    void FillEvents(IEnumerable<WheelyShopData> entries, Chances<ITEM> regular)
    {
        for (int slot = 0; slot < event_list.Count; slot++)
            if (event_list[slot].IsEmpty)
                event_list[slot] = Draw(ByGrade(entries, GameDatabase.Instance.wheely_shop_grades, TableOf).Get() ?? regular);
    }
}
