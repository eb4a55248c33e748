using TOWN;
using USER;

// Brings the layout of an old saved game up to date.
public static partial class BuildingHelper
{
    static readonly int[] RetiredInVersion1 =
        [54112, 54184, 54077, 54186, 54191, 54125, 54132, 54045, 54134, 54067, 54169, 54002, 54085, 54022, 54152, 54100];
    static readonly int[] RetiredInVersion2 = [54086, 54175, 54172];

    public static void CheckVersion(User user)
    {
        KeepLobbyOpen(user);
        var town = user.town;
        for (town.version = Math.Max(town.version, 1); town.version < Town.VERSION; town.version++)
        {
            switch (town.version)
            {
                case 1:
                    Retire(user, RetiredInVersion1);
                    break;
                case 2:
                    Retire(user, RetiredInVersion2);
                    CheckOverlap(town);
                    break;
                case 3:
                    CheckOverlap(town);
                    break;
                case 4 or 5 or 6:
                    RecountTownExp(user);
                    break;
                case 7:
                    ConvertLayout(user);
                    break;
            }
            town.isChanged = true;
        }
    }

    /// <summary>Who had the second map before its lobby could be closed keeps it open.</summary>
    static void KeepLobbyOpen(User user)
    {
        if (user.map_state.version >= MapState.VERSION) return;
        user.map_state.version = MapState.VERSION;
        user.map_state.isChanged = true;
        if (!user.map_state.IsOpen(Maps.CoralHill) || Tables.building_lobby_unlocks.Find(row => row.map == Maps.CoralHill) == null) return;
        if (Maps.Buildings(Maps.CoralHill).FirstOrDefault(place => place.Data.id == BuildingIds.HillLobby) is not { } lobby) return;
        user.work.Add(lobby.Index);
        var record = user.work.Get(lobby.Index)!;
        if ((record.GetInt("finest") ?? record.GetInt("resource") ?? 0) >= BuildingWorkResort.FirstStyle) return;
        record.AddNumber("resource", BuildingWorkResort.FirstStyle).AddNumber("finest", BuildingWorkResort.FirstStyle);
        user.work.isChanged = true;
    }

    /// <summary>Of the buildings that share an instance index only the first stays, and no index in use is handed out again.</summary>
    public static void CheckOverlap(Town town)
    {
        var seen = new HashSet<long>();
        if (town.buildings.RemoveAll(building => !seen.Add(building.index)) > 0) town.isChanged = true;
        town.instance_id = Math.Max(town.instance_id, seen.Append(0).Max() + 1);
    }

    static void Retire(User user, int[] ids)
    {
        foreach (var building in user.town.buildings.Where(building => ids.Contains(building.id))) user.building.AddCount(building.id, 1);
        user.town.buildings.RemoveAll(building => ids.Contains(building.id));
    }

    static void RecountTownExp(User user)
    {
        int total = user.town.buildings.Sum(building => GetTownExp(building.id));
        if (Tables.map_deco_scores.GetValueOrDefault(0)?.FindLast(row => row.exp <= total) is { } reached) user.info.TownRank = reached.rank;
        user.info.TownExp = total;
        if (user != User.me) return;
        var ranking = GameSparksContents.Instance.ranking;
        ranking.SET_TOWNRANK2(0, () => ranking.SET_TOWNRANK2(1));
    }

    // Decorations become sorted lists of positions; everything else keeps its instance index.
    static void ConvertLayout(User user)
    {
        var layout = new GameSparksData();
        foreach (var kind in user.town.buildings.GroupBy(building => building.id).OrderBy(kind => !hasLimited(kind.Key)))
        {
            if (hasLimited(kind.Key)) layout.AddData($"{kind.Key}", ByIndex(kind));
            else layout.AddNumberList($"{kind.Key}", kind.Select(Position).Order().ToList());
        }
        user.town2.Load(new GameSparksData().AddNumber("version", 1).AddNumber("instance_id", user.town.instance_id).AddData("data", layout));
        user.town2.isChanged = true;

        static int Position(Town.BUILDING building) => building.xy * 10 + building.z;

        static IData ByIndex(IEnumerable<Town.BUILDING> buildings)
        {
            var positions = new GameSparksData();
            foreach (var building in buildings) positions.AddNumber($"{building.index}", Position(building));
            return positions;
        }
    }
}
