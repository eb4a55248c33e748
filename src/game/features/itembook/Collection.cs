namespace TOWN;

/// <summary>A page of the item book: one of the two that are always there, or that of a theme of the calendar.</summary>
/// <param name="main_item_id">The building that stands for it.</param>
/// <param name="month">The key of its month's name; 0 for the two fixed pages.</param>
public sealed record Collection(int id, string name, int main_item_id, int month = 0)
{
    public const int Special = 99, Regular = 98;
    /// <summary>The type of an event item that is its theme's main building. Lower ones are ways to get a building.</summary>
    public const int END_TYPE = 8;

    static GameSparksItemBook Book => GameSparksContents.Instance.item_book;
    static GameDatabaseImpl Tables => GameDatabase.Instance;

    public bool IsFixed => id >= Regular;
    public List<EventItemData> Items => ItemsOf(id);
    public string Icon => AssetHelper.GetResource(GameDatabaseSearch.Building(main_item_id)?.Last ?? main_item_id);
    public int Have => Book.HasCount(Items.DistinctBy(item => item.id));
    public int Total => Items.DistinctBy(item => item.id).Count();

    public static List<EventItemData> ItemsOf(int id) => id >= Regular
        ? Tables.collection_items.FindAll(item => item.event_id == id)
        : GameSparksItemBook.GetEventItemList(id);

    /// <summary>Each is shown with any one of its buildings.</summary>
    public static IEnumerable<Collection> Fixed() =>
    [
        new(Special, Localization.Get("1331 Special"), ItemsOf(Special).GetRandom()?.id ?? 0),
        new(Regular, Localization.Get("1705 Regular"), ItemsOf(Regular).GetRandom()?.id ?? 0),
    ];

    /// <summary>Running or not, in the calendar's order.</summary>
    public static IEnumerable<Collection> OfThemes()
    {
        var calendar = EventManager.Instace;
        calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        foreach (var theme in calendar.list.Where(one => one.type == EventManager.EVENT.THEME).OrderBy(one => one.sort))
        {
            var main = ItemsOf(theme.id).Find(item => item.type == END_TYPE);
            var row = Tables.events.Find(row => row.id == theme.id);
            if (main == null || row == null) continue;
            var package = Tables.event_packages.Find(one => one.values is [var first, ..] && first.id == main.id);
            string name = package != null ? Tables.language[package.name] : calendar.GetEventName(theme.id);
            yield return new(theme.id, name, main.id, row.monthly);
        }
    }

    /// <summary>Where a form of a collected building lies in storage; null when none does.</summary>
    public static (Shelf Shelf, int Id)? FindStored(BuildingData data) => Book.Check(data.id) ? Shelf.Find([.. FormsOf(data)]) : null;

    static IEnumerable<int> FormsOf(BuildingData data)
    {
        var stages = Tables.event_upgradablebuildings;
        if (stages.Find(stage => stage.reward_building == data.First) is { } island)
            return stages.Where(stage => stage.event_id == island.event_id).Select(stage => stage.reward_building);
        var steps = data is BuildingServiceData { upgrades.Count: > 1 } service
            ? service.upgrades.Select(step => step.data).OfType<BuildingData>()
            : [data];
        return steps.SelectMany(step => new[] { step.id, step.next });
    }
}

/// <summary>A building of one collection has been won and not looked at.</summary>
public class BadgeEventThemeCollection(string name, int event_id) : BadgeFlag(name)
{
    const int FromLevel = 10;

    protected override bool IsSet => Level >= FromLevel && Services.item_book.HasNew
        && Collection.ItemsOf(event_id).Exists(item => Services.item_book.IsNew(item.id));

    public static string NameOf(int collection) => $"{UIWidgetBuilding.ThemeCollection}_{collection}";
}

/// <summary>Any collection but the regular one has something new.</summary>
[BadgeLeaf("root", UIWidgetBuilding.ThemeCollection)]
public class BadgeThemeCollections : Badge
{
    public BadgeThemeCollections(string name) : base(name)
    {
        var themes = Tables.event_items.Where(item => item.type == Collection.END_TYPE).Select(item => item.event_id);
        foreach (int id in themes.Distinct().Append(Collection.Special))
            Attach(new BadgeEventThemeCollection(BadgeEventThemeCollection.NameOf(id), id));
    }
}
