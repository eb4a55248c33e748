namespace TOWN;

/// <summary>A tab of a list of buildings: a category and a sub-category.</summary>
/// <param name="view_name">The key of its title.</param>
/// <param name="chapter_index">The widget that opens it in the older store; 0 for none.</param>
public sealed record StoreTab(int main, int sub, string view_name, string resource, int chapter_index = 0)
{
    public const int ProductCategory = 1, ServiceCategory = 2, DecoCategory = 4, EventCategory = 9;

    public static readonly StoreTab All = new(0, 0, "28 All", "storage");

    public static readonly StoreTab[] Products = [new(ProductCategory, 0, "27 Production", "")];

    public static readonly StoreTab[] Services =
    [
        new(ServiceCategory, 1, "440 Rest", "icon_category_service_1", 301),
        new(ServiceCategory, 2, "441 Activity", "icon_category_service_5", 302),
        new(ServiceCategory, 3, "113 Food", "icon_category_service_3", 303),
        new(ServiceCategory, 4, "114 Shops", "icon_category_service_4", 305),
        new(ServiceCategory, 5, "115 Comfort", "icon_category_service_6", 306),
        new(ServiceCategory, 6, "116 Beauty", "icon_category_service_8", 306),
        new(ServiceCategory, 7, "442 Shows", "icon_category_service_10", 306),
        new(ServiceCategory, 8, "443 Rides", "icon_category_service_9", 306),
        new(ServiceCategory, 9, "444 Nature", "icon_category_service_11", 306),
        new(ServiceCategory, 10, "445 Facilities", "icon_category_service_12", 306),
    ];

    public static readonly StoreTab[] Decorations =
    [
        new(DecoCategory, 7, "122 Furniture", "icon_category_deco_1", 401),
        new(DecoCategory, 8, "123 Lights", "icon_category_deco_2", 402),
        new(DecoCategory, 4, "124 Plants", "icon_category_deco_3", 403),
        new(DecoCategory, 1, "125 Statues", "icon_category_deco_4", 404),
        new(DecoCategory, 9, "126 Fountains", "icon_category_deco_5", 405),
        new(DecoCategory, 12, "127 Signs", "icon_category_deco_9", 408),
        new(DecoCategory, 13, "128 Seasonal", "icon_category_deco_11", 408),
        new(DecoCategory, 2, "129 Fences", "icon_category_deco_10", 406),
        new(DecoCategory, 10, "130 Props", "icon_category_deco_6", 406),
        new(DecoCategory, 6, "131 Paths", "icon_category_deco_7", 407),
        new(DecoCategory, 3, "132 Ground", "icon_category_deco_8", 408),
    ];

    public static readonly StoreTab[] Events =
    [
        new(EventCategory, 8, "store.event_services", "icon_category_service_1"),
        new(EventCategory, 9, "store.event_decorations", "icon_category_deco_1"),
    ];

    /// <summary>The tabs of a list of what the player owns.</summary>
    public static readonly StoreTab[] Owned = [All, .. Services, .. Decorations];

    public string name => main == 0 ? "0" : $"{main}_{sub}";
    public string Title => Localization.Get(view_name);
    public bool IsOpen => chapter_index < 1 || USER.User.me.widget.Exists(chapter_index);

    public bool Holds(BuildingData data) => main == 0 || data.category == main && data.sub_category == sub;

    /// <summary>Fills the template PagedTab.</summary>
    public static void Paint(UIWidgetHelper cell, StoreTab tab)
    {
        cell.Object.Name = tab.name;
        cell.SetAtlasImage("img_icon", tab.resource).Optional.SetText("txt_name", tab.Title);
    }
}
