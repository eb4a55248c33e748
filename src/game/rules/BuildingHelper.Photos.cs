using System.Numerics;
using Engine;
using TOWN;

// What a picture of the town scores in a photo contest.
public static partial class BuildingHelper
{
    const float FrameTop = .95f;

    public static float GetPhotoEventScore(BuildingData? data) => data switch
    {
        null => 0,
        { Type: KZMBuilding.DECO, sub_category: 2 or 3 or 6 or 10 } => data.town_exp * .5f,
        { Type: KZMBuilding.DECO } => data.town_exp * .8f,
        _ => data.town_exp,
    };

    /// <summary>What the town's buildings of an event score. An entry to its contest takes so many.</summary>
    public static float GetTownEventScore(int event_id)
    {
        if (SceneTownGroup.Instance == null) return 0;
        List<TOWN.ECS.Building> buildings = [];
        GetEventBuildings(event_id, buildings);
        return buildings.Select(entry => entry.script).Where(building => building != null).Sum(building => GetPhotoEventScore(building.data));
    }

    /// <summary>The same for any of the player's towns, by his record.</summary>
    public static float GetTownEventScore(int event_id, int map)
    {
        var isOfEvent = OfEvent(event_id);
        return Maps.Buildings(map).Where(place => isOfEvent(place.Data)).Sum(place => GetPhotoEventScore(place.Data));
    }

    /// <summary>The largest frame of these proportions in the middle of the screen, in pixels. In a narrow window it is less high.</summary>
    public static Rect GetPhotoFrame(Vector2 crop_ratio)
    {
        float width = MathF.Min(Screen.Width, crop_ratio.X * Screen.Height / crop_ratio.Y);
        return Rect.Around(Screen.Size / 2, new(width, width * crop_ratio.Y / crop_ratio.X));
    }

    /// <summary>The score of those of the buildings that stand inside that frame.</summary>
    public static float GetBuildingEventScore(Vector2 crop_ratio, List<TOWN.ECS.Building> buildings)
    {
        var camera = UITools.TownCamera;
        if (camera == null) return 0;
        var frame = GetPhotoFrame(crop_ratio);
        Vector2 corner = new(frame.X0, frame.Y0);
        return buildings.Select(entry => entry.script)
            .Where(building => building != null && InFrame(camera.ToViewport(building.Object.WorldPosition)))
            .Sum(building => GetPhotoEventScore(building.data));

        bool InFrame(Vector3 at) =>
            at.Z > 0 && (at.AsVector2() * Screen.Size - corner) / frame.Size is { X: > 0 and < 1, Y: >= 0 and < FrameTop };
    }

    /// <summary>Refills the list with the town's buildings that belong to an event.</summary>
    public static void GetEventBuildings(int event_id, List<TOWN.ECS.Building> list)
    {
        list.Clear();
        var isOfEvent = OfEvent(event_id);
        foreach (var entry in SceneTownGroup.Instance.building.GetComponent<TOWN.ECS.Building>())
            if (entry.script != null && entry.script.data is { } data && isOfEvent(data)) list.Add(entry);
    }

    /// <summary>Tells which buildings belong to an event.</summary>
    public static Predicate<BuildingData> OfEvent(int event_id)
    {
        var listed = GameSparksItemBook.GetEventItemIdList(event_id);
        return data => data.events.Contains(event_id) || listed.Contains(data.First);
    }
}
