using System.Collections;
using Engine;
using USER;

namespace TOWN;

/// <summary>Fills the town that has been loaded from the record of the player whose town it is.</summary>
public static class TownFiller
{
    const float SeatedShare = .9f;
    const int ModelsAFrame = 6;

    static SceneTown Town => SceneTown.Instance;

    /// <summary>Hands the town what the batch scene and the map scene bring. What they lack stays as the lobby has it.</summary>
    public static void Bind(Scene batch)
    {
        if (batch.Roots.FirstOrDefault(root => root.Name == "build") is { } build) Town.build = build;
        if (batch.Roots.FirstOrDefault(root => root.Name == "guest")?.Get<Guest>() is { } guest) Town.guest = guest;
        if (batch.Roots.FirstOrDefault(root => root.Name == "deco") is { } deco) Town.deco = deco;
        if (World.FindNamed("town_env") is { } land) Town.land = land;
        Town.camera_height.ground = Ground.Current;
        Town.camera.MoveTo2(Town.camera.root.Position, 0);
        Archive.player_id = User.current.info.player_id;
    }

    /// <summary>Reads the models of the town in which a player begins, a few in each frame, while something else is awaited.</summary>
    public static IEnumerator ReadModels(User user)
    {
        var layout = UserHelper.GetTown(user, user.map_state.start_map_id).data.BaseData.Keys;
        var ids = layout.Select(key => int.TryParse(key, out int id) ? id : 0).Concat(user.town.buildings.Select(building => building.id));
        int read = 0;
        foreach (int id in ids.Distinct().ToList())
        {
            if (GameDatabaseSearch.Building(id) is not { } building || !ModelShape.Exists(building.resource)) continue;
            ModelShape.Find(building.resource)?.Prepare();
            if (++read % ModelsAFrame == 0) yield return null;
        }
    }

    /// <summary>Buildings stand where the record says, also on land that is closed.</summary>
    public static void Buildings()
    {
        Town.grid.check_open_ground = false;
        try
        {
            var buildings = Place();
            Town.grid.ShowClosedLand();
            foreach (var land in Town.land.GetAllBelow<Land>()) land.Init();
            foreach (var building in buildings) Init(building);
            foreach (var building in buildings) ClearThickets(building);
            BuildingHelper.CheckBuildingNeighbor();
            // The bingo board counts what the player does on either map.
            if (Town.FindBuildingWorkDaily() == null && Maps.Find(BuildingIds.Bingo) is { } bingo)
                BuildingInside.Make(bingo.Data.id, bingo.Index, Town.build);
        }
        finally { Town.grid.check_open_ground = true; }
    }

    /// <summary>What stands on land that is still wild can be seen, above all from the side of the camera.</summary>
    static void ClearThickets(BuildingBase building)
    {
        const float Front = 1.5f;
        var at = building.Object.WorldPosition;
        if (Ground.Current == null || building.data is not { } data || Town.ClosedLandAt(at) == null) return;
        float half = Math.Max(data.x, data.y) / 2f;
        Ground.Current.KeepClear(new(at.X - half, at.Z - half - Front, at.X + half + Front, at.Z + half));
    }

    /// <summary>Each slot of the scene shows what the player has chosen for it, or what its object is named after.</summary>
    public static void Decorations()
    {
        var slots = Town.deco.GetAllBelow<Deco>();
        foreach (var slot in slots)
        {
            int chosen = User.current.deco_slots.Find(slot.Index);
            Deco.Place(slot.Object, chosen > 0 ? chosen : StringUtility.GetIndex(slot.Name), slot.Index, slot.rank);
        }
        foreach (var slot in slots) slot.Open();
    }

    // One building that fails must not keep the player out of the town.
    static void Init(BuildingBase building)
    {
        try { building.Init(building.ID, true); }
        catch (Exception e) { Log.Error(e, $"building {building.ID}"); }
    }

    static List<BuildingBase> Place()
    {
        var buildings = Town.build.Children.Where(child => child.Active).Select(child => child.Get<BuildingBase>()).OfType<BuildingBase>().ToList();
        var ofTheScene = buildings.DistinctBy(building => building.Index).ToDictionary(building => building.Index);
        HashSet<BuildingBase> recorded = [];
        foreach (var saved in Saved())
        {
            if (GameDatabaseSearch.Building(saved.id) == null)
            {
                Log.Warning($"The town's record names a building {saved.id}, which does not exist");
                continue;
            }
            if (saved.index < 0 || !ofTheScene.TryGetValue(saved.index, out var building)) buildings.Add(building = Town.MakeBuilding(saved.index));
            building.Load(saved.id, saved.index, saved.xy, saved.z);
            recorded.Add(building);
        }
        foreach (var piece in ofTheScene.Values.OfType<Building>()) piece.of_the_scene = true;
        LeaveOutPieces(buildings, recorded);
        foreach (var building in buildings)
            if (GameDatabaseSearch.Building(building.ID) is { } data && Maps.Repaired(User.current, building.Index, data) is var now && now != data)
                building.ID = now.id;
        return buildings;
    }

    /// <summary>
    /// What the scene has on the grid is left out once it is gone, and where something has stood before it was there. A ruin, which nobody can
    /// move before it is mended, then never comes: it would take the place of what the player only puts away for a while. It still comes once
    /// litter or a decoration is gone from there.
    /// </summary>
    static void LeaveOutPieces(List<BuildingBase> buildings, HashSet<BuildingBase> recorded)
    {
        var built = recorded.OfType<Building>().ToList();
        foreach (var piece in buildings.OfType<Building>().Where(piece => !recorded.Contains(piece)).ToList())
        {
            var state = ScenePieces.StateOf(User.current, piece.Index);
            if (state == ScenePieces.STATE.UNDER_REPAIR) continue;
            if (state == ScenePieces.STATE.UNTOUCHED)
            {
                var inTheWay = built.FindAll(other => Collide(piece, other));
                if (inTheWay.Count == 0) continue;
                if (User.current.own && Does<BuildingWorkRepair>(piece) && !inTheWay.TrueForAll(IsSmall)) ScenePieces.NoteGone(piece.Index);
            }
            buildings.Remove(piece);
            piece.Object.DestroyNow();
        }
    }

    static bool IsSmall(Building building) =>
        Town2.IsDecoration(building.ID) || Does<BuildingWorkClearable>(building);

    static bool Does<TWork>(Building building) where TWork : BuildingWork =>
        GameDatabaseSearch.Building(building.ID) is { } data && BuildingModels.KindOf(data).Get<TWork>() != null;

    /// <summary>A floor lies under anything, and a fence may stand on the outline.</summary>
    static bool Collide(Building piece, Building other) =>
        GameDatabaseSearch.Building(piece.ID) is { } data && GameDatabaseSearch.Building(other.ID) is { } built
        && BuildingHelper.GetLayer(data.category, data.sub_category) == BuildingHelper.GetLayer(built.category, built.sub_category)
        && Footprint(piece, data).IntersectsWith(Footprint(other, built));

    static System.Drawing.RectangleF Footprint(Building building, BuildingData data)
    {
        var size = data.grid_mode ? building.Turned(new(data.x, data.y)) : Town.grid_edge.Along(building.tilePos) * (data.x - 1);
        return new(building.tilePos.X, building.tilePos.Y, size.X, size.Y);
    }

    static IEnumerable<USER.Town.BUILDING> Saved()
    {
        var layout = RichFriendsMonth() ?? UserHelper.GetTown(User.current).data;
        if (SceneTown.map_id == 0 && layout.BaseData.Count == 0) return User.current.town.buildings;
        return layout.BaseData.Keys.SelectMany(key => int.TryParse(key, out int id) ? Saved(layout, key, id) : []).ToList();
    }

    /// <summary>In some months the rich friend dresses her main map for the season.</summary>
    static IData? RichFriendsMonth()
    {
        if (SceneTown.map_id != 0 || !TownRichFriend.IsFirst(User.current.info.player_id)) return null;
        int month = new DateTime(SyncTimeControl.Calendar.DateTimeUtc).Month;
        return Resources.Text($"rich/Rora_{month}", ".json") is { } json ? new GameSparksData(json).GetData("data") : null;
    }

    static IEnumerable<USER.Town.BUILDING> Saved(IData layout, string key, int id)
    {
        if (Town2.IsDecoration(id))
            foreach (int position in layout.GetIntList(key) ?? []) yield return At(-1, position);
        else if (layout.GetData(key) is { } instances)
            foreach (string name in instances.BaseData.Keys)
                if (long.TryParse(name, out long index) && instances.GetInt(name) is { } position) yield return At(index, position);

        USER.Town.BUILDING At(long index, int position) =>
            new() { index = index, id = id, xy = Math.Max(0, position) / 10, z = Math.Max(0, position) % 10 };
    }

    /// <summary>Guests who were in the middle of something go back to it; of the others most take a seat and the rest stroll.</summary>
    public static void Guests()
    {
        SceneTownActions.Instance.Sort();
        var (user, record) = (User.current, UserHelper.GetGuest(User.current));
        int allowed = GuestHelper.GetGuestCount(UserHelper.GetTownRank(user));
        int limit = GuestHelper.Limited(Math.Max(allowed, record.events.Count));
        var busy = record.events.Select(saved => record.items.Find(item => item.id == saved.id)).OfType<USER.Guest.ITEM>().ToList();
        var free = Spawn(busy).Where(guest => !user.own || !SceneTownActions.Instance.BatchGuest(guest)).ToList();
        free.AddRange(Spawn(record.items.Except(busy).Take(Math.Max(1, limit - busy.Count))));
        if (World.FindAny<Holidaymakers>() is { } holidaymakers) holidaymakers.Invite();
        foreach (var guest in free)
            if (Dice.Value >= SeatedShare || !GuestHelper.BatchService(UserHelper.GetRank(user), guest)) Stroll(guest);
    }

    static void Stroll(NPCGuest guest)
    {
        guest.movement.Warp(GuestHelper.Somewhere());
        guest.SetState(new NPCFSMStateMove());
    }

    static IEnumerable<NPCGuest> Spawn(IEnumerable<USER.Guest.ITEM> items) =>
        items.Select(item => Town.guest.Add(item.id, item.data, null).Get<NPCGuest>()!);
}
