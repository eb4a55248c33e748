using System.Diagnostics.CodeAnalysis;
using Engine;

namespace USER;

/// <summary>Everything that one player has, in parts that are loaded and saved one by one.</summary>
public class User
{
    static User? _instance, _current;

    static User() => World.Emptied += static () => _instance = _current = null;

    public static User me => _instance ??= new();

    /// <summary>The player whose town is shown. Setting null returns to <see cref="me"/>.</summary>
    [AllowNull]
    public static User current { get => _current ?? me; set => _current = value; }

    /// <summary>The minutes played by the player whose town is shown.</summary>
    public static long PlayTime => current.play_time.value;

    public Info info = new();
    public Inventory barn = new("USER_Barn");
    /// <summary>Buildings that are owned and stand nowhere.</summary>
    public Inventory building = new("USER_Building");
    public Inventory build_limit = new("USER_BuildLimit");
    public BarnInventory2 barn2 = new();
    public Town town = new();
    public Town2 town2 = new("USER_Town2"), town3 = new("USER_Town3");
    public Work work = new();
    public Land land = new("USER_Land"), land2 = new("USER_Land2");
    public MapState map_state = new("USER_Map");
    public Guest guest = new("USER_Guest", false), guest2 = new("USER_Guest2", true);
    public Achievement achievement = new();
    public PlayTime play_time = new();
    public NPC npc = new("USER_NPC"), npc2 = new("USER_NPC2");
    public Mission mission = new();
    public DailyMission daily_mission = new();
    public WeeklyMission weekly_mission = new();
    public Construct construct = new();
    public Tutorial tutorial = new();
    public RichFriend rich_friend = new();
    public Buff buff = new();
    public Chapter chapter = new();
    public PlayTimeReward play_time_reward = new();
    public ServiceFee service_fee = new();
    public Widget widget = new();
    public BuildingUpgrade building_upgrade = new();
    public Record record = new();
    public ServiceLimitRelease service_limit_release = new();
    public BuildingStorage building_storage = new();
    public Lobby lobby = new();
    public Staff staff = new();
    public DecoSlots deco_slots = new();
    public Outbox outbox = new();

    // These last for the run only.
    public Help help = new();
    public MineInventory mine = new();

    /// <summary>False for a friend who is visited.</summary>
    public bool own = true;

    ISaveable[]? list;

    public bool NameIsBanned { get; set; }
    public bool Own { get => own; set => own = value; }

    /// <summary>The parts that the server keeps, in the order of saving. Made once: a part replaced afterwards is not in it.</summary>
    public ISaveable[] GetList() => list ??=
    [
        town, work, town2, land, guest, npc,
        town3, land2, guest2, npc2,
        info, barn, building, build_limit, map_state, achievement, play_time, mission, daily_mission, construct, tutorial, rich_friend, buff,
        chapter, play_time_reward, service_fee, widget, building_upgrade, record, service_limit_release, barn2, building_storage, lobby,
        staff, weekly_mission, deco_slots, outbox,
    ];

    /// <summary>Replaces every part by a new one.</summary>
    public void Reset()
    {
        var fresh = new User();
        foreach (var field in typeof(User).GetFields())
            if (field.GetValue(fresh) is ISaveable part) field.SetValue(this, part);
        list = null;
    }

    public ISaveable? Find(string? key) => Array.Find(GetList(), part => part.key == key);
    public Town2? GetTown(string? key) => key == town2.key ? town2 : key == town3.key ? town3 : null;

    /// <summary>Whether the player has the building: on a map, in the work center or in a store.</summary>
    public bool HasBuilding(int id) =>
        GameSparksContents.Instance.work_center.Owns(id) || town2.IsContain($"{id}") || town3.IsContain($"{id}") || building.IsContain(id) || building_storage.IsContain(id);

    public bool HasChanged() => Array.Exists(GetList(), part => part.isChanged);
    public int GetStatus() => 0;
}

/// <summary>The profile that the HUD shows while its numbers count up to the real ones.</summary>
public class Temp
{
    public static Temp me { get; } = new();

    public Info info = new();
}
