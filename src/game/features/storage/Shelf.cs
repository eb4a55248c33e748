using Engine;
using USER;

namespace TOWN;

/// <summary>A place where buildings are stored: the normal storage, or a tab of the special one, by its key.</summary>
public readonly record struct Shelf(string Key)
{
    const int ReformWidget = 108, SecondMap = 1;

    public static Shelf Normal => new(TownGlobalSetting.Instance.special_building_storage.normal_propertie_id);

    /// <summary>The tabs of the special storage that the player has, in their order.</summary>
    public static List<Shelf> Special =>
        [.. Tabs.GetIds().Where(Tabs.datas.ContainsKey).Select(key => new Shelf(key))];

    public static bool IsReformOpen => User.me.widget.Exists(ReformWidget);
    public static bool IsSecondMapOpen => User.me.map_state.FindMapState(SecondMap).opened;

    static BuildingStorage Tabs => User.me.building_storage;

    public bool IsNormal => this == Normal;

    /// <summary>The picture of a special tab; null when the table has none of its number.</summary>
    public string? Icon => IconOf(Tabs.GetIcon(Key));

    /// <summary>The kinds that lie here.</summary>
    public IEnumerable<BuildingData> Buildings =>
        (IsNormal ? User.me.building.data : Tabs.datas.GetValueOrDefault(Key)?.list ?? [])
        .Where(stored => stored.count > 0).Select(stored => GameDatabaseSearch.Building(stored.id))
        .OfType<BuildingData>();

    /// <summary>Where one of these buildings lies, and which; null when none does.</summary>
    public static (Shelf Shelf, int Id)? Find(List<int> ids)
    {
        foreach (var shelf in Special.Prepend(Normal))
            if (ids.Find(id => shelf.Count(id) > 0) is > 0 and var stored) return (shelf, stored);
        return null;
    }

    public static string? IconOf(int number) =>
        GameDatabase.Instance.special_storage_icons.Find(row => row.id == number)?.resource;

    /// <summary>Whether a building's menu offers its reform.</summary>
    public static bool OffersReform(BuildingData data) => data.next > 0 && IsReformOpen && IsSecondMapOpen;

    public int Count(int id) => IsNormal ? User.me.building.GetCount(id) : Tabs.GetCount(Key, id);
    public bool HasRoomFor(int id) => IsNormal || Tabs.HasId(Key, id) || !Tabs.IsFull(Key);

    /// <summary>A negative count takes.</summary>
    public void Add(int id, int count)
    {
        if (IsNormal) User.me.building.AddCount(id, count);
        else Tabs.AddCount(Key, id, count);
    }

    /// <summary>Moves all copies of a building. False when there are none, or when they find no room.</summary>
    public bool MoveAll(int id, Shelf target)
    {
        int count = Count(id);
        if (count < 1 || target == this) return false;
        if (!target.HasRoomFor(id)) return Refuse("1337 That storage is full.");
        target.Add(id, count);
        Add(id, -count);
        if (target.IsNormal)
        {
            UIPopupShopStorage.SpecialStorageTakeOutIds.AddOnce(id);
            GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_STORAGE);
        }
        return true;
    }

    /// <summary>Puts a building into the player's hand, or tells him why not. Placing it takes it from here.</summary>
    public bool Install(BuildingData data)
    {
        var offer = new ShopOffer(data);
        bool isService = BuildingHelper.GetCategory(data.id) == KZMBuilding.SERVICE;
        if (!data.IsAreaInstallable()) return Refuse("1538 Not possible in this area.");
        if (!isService && offer.Count - Normal.Count(data.id) - SpecialCount(data.id) >= offer.Total)
            return Refuse("842 Build limit reached.");
        return HandOver(data, enter_edit_page: false);
    }

    /// <summary>The same without a look at the area and the limit.</summary>
    public bool HandOver(BuildingData data, bool enter_edit_page)
    {
        if (Count(data.id) < 1) return Refuse("883 None in storage.");
        if (!data.EnableCurrentMap) return Refuse("1475 It cannot stand on this map.");
        UIPageStore.isStorage = true;
        UIPageStore.storage_key = Key;
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_ITEM_SELECT, data.id, 1);
        SceneTown.Instance.BuildingAdd(data.id, enter_edit_page);
        return true;
    }

    static int SpecialCount(int id) => Special.Sum(shelf => shelf.Count(id));

    /// <summary>Only what was bought with tips is bought back. The player is told when it is not.</summary>
    public bool CheckSell(BuildingData data)
    {
        if (Count(data.id) < 1) return Refuse("883 None in storage.");
        return data.cost.type == KZMType.Clover && data.sell.count > 0 || Refuse("798 This cannot be sold.");
    }

    /// <param name="from">Where the price flies from.</param>
    public bool Sell(BuildingData data, int count, SceneObject from)
    {
        if (count < 1 || Count(data.id) < count) return false;
        Add(data.id, -count);
        var payment = AssetHelper.GetBehaviour((int)data.sell.type, true);
        GameEvent.Publish(payment, 0, data.sell.count * count, UIPosition.Instance.GetLocalPosition(from));
        return true;
    }

    /// <summary>A building's picture flies from one place of the interface to another.</summary>
    public static void FlyOut(int id, System.Numerics.Vector3 from, SceneObject to) => UI.BaseObjectMovement.Create(
        "ui_obtain_object_3", AssetHelper.GetResource(id), 0, from, Space.World, to.WorldPosition, Space.World);

    static bool Refuse(string key)
    {
        UIToast.Message(Localization.Get(key));
        return false;
    }
}
