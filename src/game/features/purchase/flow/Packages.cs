using TOWN;

/// <summary>Everything that the store sells, whichever table or sale holds it.</summary>
public static class Packages
{
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public static IEnumerable<PurchaseData> All => PackageRules.Tables
        .SelectMany(name => (IEnumerable<PurchaseData>)typeof(GameDatabaseImpl).GetField(name)!.GetValue(Tables)!)
        .Concat(Tables.subscribe_packages).Concat(Tables.pass_packages).Concat(Tables.remote_packages);

    public static PurchaseData? Find(int id) =>
        All.FirstOrDefault(package => package.id == id) ?? (RemoteBundle(id) is { } bundle ? Of(bundle) : null);

    public static EventManager.REMOTE_EVENT.BUNDLE? RemoteBundle(int id) =>
        EventManager.Instace.remote_events.SelectMany(sale => sale.bundles).FirstOrDefault(bundle => bundle.id == id);

    public static PurchaseData Of(EventManager.REMOTE_EVENT.BUNDLE bundle) => new PurchaseData
    {
        id = bundle.id,
        package = bundle.package_id,
        resource = bundle.icon,
        product_id = bundle.product_id,
        values = [.. bundle.items],
        revenue = 1,
        next_ad_day = bundle.once ? 1 : 0,
    }.AtLevel(UserHelper.GetRank());

    extension(PurchaseData package)
    {
        public string Title => package.name == 0 ? "" : Tables.language[package.name];
        public string StorePrice => VexaPurchase.GetLocalizedPriceByID(package.product_id, package.price);

        /// <summary>The first building among the goods.</summary>
        public BuildingData? Building => package.values.Where(IsBuilding)
            .Select(item => GameDatabaseSearch.Building(item.id)).FirstOrDefault();

        /// <summary>The goods that are no buildings.</summary>
        public IEnumerable<Item> Extras => package.values.Where(item => !IsBuilding(item));
    }

    public static bool IsBuilding(Item item) => item.id.IsIDType(KZMType.Building);

    /// <summary>An offer shows a building as it will be when it is fully upgraded.</summary>
    public static BuildingData TopStage(this BuildingData building) =>
        building.First != building.Last ? GameDatabaseSearch.Building(building.Last) ?? building : building;
}
