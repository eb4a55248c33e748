using System.Xml.Linq;
using Engine;
using USER;

namespace TOWN;

/// <summary>
/// The player's two towns as one. Whatever looks for a building, counts buildings or leads to one asks here where it stands. <see cref="SceneTown"/>
/// only knows the town on the screen, which may also be somebody else's.
/// </summary>
public static class Maps
{
    public const int Sunmere = 0, CoralHill = 1;

    static readonly Dictionary<string, Dictionary<long, SceneBuilding>> FixedBuildings = [];

    /// <param name="IsPiece">It stands on the grid, and may be gone.</param>
    sealed record SceneBuilding(int Id, bool IsPiece);

    /// <summary>For the harbour's stall the one that the player is led to; any other building is itself.</summary>
    public static int StallFor(int building) =>
        building == BuildingIds.HarbourStall && Find(BuildingIds.HarbourStall, BuildingIds.HillStall) is { } stall ? stall.Data.id : building;

    /// <summary>Something that stands on one of the player's maps. A decoration has no instance index.</summary>
    public sealed record Place(int Map, long Index, BuildingData Data)
    {
        public bool IsBuilt => User.me.construct.IsComplete(Index);

        /// <summary>Whether it does this work, or will once it is built.</summary>
        public bool Does<TWork>() where TWork : BuildingWork => BuildingModels.KindOf(Data).Get<TWork>() != null;
    }

    /// <summary>The map that is not shown.</summary>
    public static int Other => 1 - SceneTown.map_id;

    public static bool IsOpen(int map) => map == Sunmere || User.me.map_state.IsOpen(map);

    /// <summary>The player's own maps that are not shown: while he visits somebody, all that he may go to.</summary>
    public static IEnumerable<int> Elsewhere =>
        ((int[])[Sunmere, CoralHill]).Where(static map => IsOpen(map) && !(SceneTown.owner && map == SceneTown.map_id));

    /// <summary>What stands on a map: what the player's record says, and what the scene brings beside that.</summary>
    public static IEnumerable<Place> Buildings(int map)
    {
        HashSet<long> recorded = [];
        var layout = UserHelper.GetTown(map).data;
        foreach (string key in layout.BaseData.Keys.ToList())
        {
            if (GameDatabaseSearch.Building(StringUtility.GetID(key)) is not { } data) continue;
            if (Town2.IsDecoration(data.id))
            {
                foreach (int _ in layout.GetIntList(key) ?? []) yield return new(map, -1, data);
                continue;
            }
            foreach (string name in layout.GetData(key)?.BaseData.Keys.ToList() ?? [])
                if (long.TryParse(name, out long index) && recorded.Add(index)) yield return new(map, index, Repaired(User.me, index, data));
        }
        foreach (var (index, piece) in FixedOn(map))
            if (!recorded.Contains(index) && GameDatabaseSearch.Building(piece.Id) is { } data && !IsGone(index, piece))
                yield return new(map, index, Repaired(User.me, index, data));
    }

    /// <summary>Where the first such building stands: on the map that is shown, or else on the other one if it is open.</summary>
    public static Place? Find(Predicate<Place> wanted) =>
        Elsewhere.Prepend(SceneTown.map_id).SelectMany(Buildings).FirstOrDefault(place => wanted(place));

    /// <summary>Whether something that does this work stands in one of the player's towns. A ruin does not.</summary>
    public static bool Has<TWork>() where TWork : BuildingWork => Find(static place => place.Does<TWork>()) != null;

    public static Place? Find(params int[] ids) => Find(place => ids.Contains(place.Data.id));

    /// <summary>Opens the first of these buildings that there is, as a tap would; one of the other map after a question.</summary>
    /// <returns>False when the player has none of them.</returns>
    public static bool Open(params int[] ids) => Open(Find(ids));

    /// <summary>The same for one of which the instance is known, as what stands there may change.</summary>
    public static bool OpenInstance(long index) => Open(Find(place => place.Index == index));

    static bool Open(Place? place)
    {
        if (place == null) return false;
        if (place.Map != SceneTown.map_id) AskToGo(place.Map, place.Index);
        else if (SceneTown.Instance.FindBuilding(place.Index) is { } building) SceneTown.Instance.BuildingSelect(building);
        return true;
    }

    /// <summary>Takes the player to a map, and there to a building that it looks at and selects.</summary>
    public static void Go(int map, long building = 0)
    {
        if (map == SceneTown.map_id) return;
        GameSparksVisit.isReturnToHome = true;
        SceneTownTimeOfDay.Instance.run = false;
        SceneTown.default_page = 0;
        SceneTown.first_look_building_index = SceneTown.first_select_building_index = building;
        SceneLoader.Instance.LoadTown(map, true);
    }

    /// <summary>The same after a question, for a tap that did not say that it leads away.</summary>
    public static void AskToGo(int map, long building = 0) => AskToGo(map, () => Go(map, building));

    public static void AskToGo(int map, Action go) => UIPopupMessageSystem.Set(Localization.Get("451 Notice"), "",
        Localization.Get(map == Sunmere ? "1394 Go to Sunmere?" : "1395 Go to Coral Hill?"),
        UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, go);

    /// <summary>What stands there by now: a ruin that both maps share may have been repaired on one of them.</summary>
    public static BuildingData Repaired(User owner, long index, BuildingData data) =>
        owner.map_state.HasShare(index) && data is BuildingSystemData { products: [var repaired, ..] }
            ? GameDatabaseSearch.Building(repaired) ?? data : data;

    static bool IsGone(long index, SceneBuilding building) => building.IsPiece && ScenePieces.StateOf(User.me, index) == ScenePieces.STATE.GONE;

    /// <summary>What a map's scene brings, by instance index.</summary>
    static Dictionary<long, SceneBuilding> FixedOn(int map)
    {
        string scene = TownMap.Instance?.GetSceneBatch(map) ?? "";
        if (FixedBuildings.TryGetValue(scene, out var known)) return known;
        var found = new Dictionary<long, SceneBuilding>();
        if (Resources.Text($"scenes/{scene}", ".xml") is { } text)
            foreach (var component in XDocument.Parse(text).Descendants("component"))
                if ((long?)component.Attribute("Index") is { } index && (int?)component.Attribute("ID") is { } id)
                    found[index] = new(id, (string?)component.Attribute("class") == typeof(Building).FullName);
        return FixedBuildings[scene] = found;
    }
}
