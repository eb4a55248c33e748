using TOWN;

public sealed partial class GameDatabaseImpl
{
    /// <summary>
    /// Adds what only makes sense once all tables are there: merged lists, links from record to record, texts. Once for each set of tables,
    /// before anything else reads them, and while they are the ones in use.
    /// </summary>
    public void Initialize()
    {
        LinkMissions();
        MergeBuildings();
        LinkUpgrades();
        CountBuildings();
        foreach (var recipe in recipes) recipe.materials = [.. recipe.materials.OrderBy(part => part.id)];
        foreach (var point in points) point.develop = [.. point.develop.OrderBy(step => step.level)];
        foreach (var state in nudges.SelectMany(nudge => nudge.states)) state.handle = TownState.Instance.GetHandle(state.id, state.target);
        foreach (var offer in wheely_shop.Concat<SpecialShopData>(alchemy_shop)) LinkOffer(offer);

        items.Clear();
        items.AddRange(recipes.Concat<ItemData>(materials).OrderBy(item => item.id));

        map_deco_scores.Clear();
        foreach (var map in TownMap.Instance?.items ?? []) map_deco_scores[map.id] = deco_score_list.FindAll(score => score.map == map.id);

        // Last, for it names the records of the lists above too.
        SetLocalize();
    }

    void LinkMissions()
    {
        var byId = missions.ToDictionary(mission => mission.id);
        foreach (var mission in missions) if (byId.TryGetValue(mission.frontMission, out var front)) front.nextMission.Add(mission.id);
    }

    void MergeBuildings()
    {
        buildings.Clear();
        buildings.AddRange(new IEnumerable<BuildingData>[]
        {
            building_systems, building_products, building_services, building_bungalows, building_decos, building_obstacles, building_blueprints,
            building_landmarks, building_events,
        }.SelectMany(kind => kind).OrderBy(building => building.id));

        building_first_install_ranks = FirstOf(building => building.level, 1);
        building_first_install_tiers = FirstOf(building => building.tier, 0);

        item_books.Clear();
        foreach (var building in building_decos.Concat<BuildingData>(building_services))
            foreach (int id in building.events)
            {
                var page = item_books.Find(book => book.event_id == id);
                if (page == null) item_books.Add(page = new() { event_id = id });
                page.items.AddOnce(building.id);
            }

        var levels = recipes.ToDictionary(recipe => recipe.id, recipe => recipe.player_rank);
        foreach (var building in buildings)
        {
            if (building is BuildingSystemData system) system.products = [.. system.products.OrderBy(id => levels.GetValueOrDefault(id))];
            if (building is BuildingProductData product) product.products = [.. product.products.OrderBy(id => levels.GetValueOrDefault(id))];
            building.material_index = TownGlobalSetting.Instance.building_data.FindIndex(building.category, building.sub_category);
        }
    }

    // The lowest level of each sub-category, in the order in which the buildings name them first.
    List<BuildingFirstInstallRankData> FirstOf(Func<BuildingData, int> rank, int least) =>
        [.. buildings.Where(building => rank(building) >= least).GroupBy(building => (building.category, building.sub_category))
            .Select(same => new BuildingFirstInstallRankData { main = same.Key.category, sub = same.Key.sub_category, rank = same.Min(rank) })];

    // A building knows all steps of its group, and each step its building.
    void LinkUpgrades()
    {
        var services = building_services.ToDictionary(building => building.id);
        var steps = building_service_upgrades.ToLookup(step => step.group);
        foreach (var step in building_service_upgrades)
        {
            step.data = services.GetValueOrDefault(step.id);
            if (services.TryGetValue(step.id, out var service)) service.upgrades = [.. steps[step.group]];
        }

        var lobbies = building_lobbys.ToDictionary(lobby => lobby.id);
        var lobbySteps = building_lobby_upgrades.ToLookup(step => step.group);
        foreach (var step in building_lobby_upgrades)
        {
            step.data = lobbies.GetValueOrDefault(step.id);
            if (lobbies.TryGetValue(step.id, out var lobby)) lobby.upgrades = [.. lobbySteps[step.group]];
        }

        List<int> sums = [];
        foreach (var rank in building_upgrades) rank.max_values = sums = [.. rank.values.Select((value, i) => value + (i < sums.Count ? sums[i] : 0))];
    }

    void CountBuildings()
    {
        foreach (var limit in building_counts_all.Concat(product_counts_all))
        {
            limit.data = GameDatabaseSearch.Building(limit.id) ?? limit.data;
            limit.BUILDING_INSTALL_COUNT = TownState.Instance.GetHandle(TownStateID.BUILDING_INSTALL_COUNT, limit.id);
        }
    }

    static void LinkOffer(SpecialShopData offer)
    {
        if (offer.id.Is(KZMType.Building)) offer.building = GameDatabaseSearch.Building(offer.id);
        if (offer.id.Is(KZMType.Shard)) offer.building = GameDatabaseSearch.Building(GameDatabaseSearch.BuildingShard(offer.id)?.building ?? 0);
    }
}
