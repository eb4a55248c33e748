using Engine;
using R3;
using TOWN;
using USER;

namespace Game.Tests;

/// <summary>A new player in an empty town, with empty tables that a test fills with the records it needs.</summary>
public abstract class SmallTown : IDisposable
{
    readonly SmallContent _content = new();
    readonly SceneObject _town;

    protected SmallTown()
    {
        Tables = _content.Read();
        Tables.map_deco_scores[0] = [];
        Preferences.DeleteAll();
        Clock.SetTime(1_800_000_000_000);
        _town = new("town");
        _town.Add<SceneTownGroup>();
        var eye = new SceneObject("camera").Add<Camera>().Object;
        var rig = new SceneTownCamera { root = new("root"), child = eye, overlay = eye, world_ui = eye, stickMaxZoom = 1 };
        _town.Add(new SceneTown { camera = rig, build = _town, deco = _town, land = _town, focus = new("focus"), input_update = false });
    }

    protected SmallContent Content => _content;
    protected GameDatabaseImpl Tables { get; }
    protected static User Me => User.me;
    protected static SyncTimeControl Clock => SyncTimeControl.Instance;

    public void Dispose()
    {
        (SceneTown.map_id, SceneTown.owner, SceneTown.done) = (0, true, false);
        _content.Dispose();
        GC.SuppressFinalize(this);
    }

    protected T Start<T>() where T : Component, new()
    {
        var component = new SceneObject(typeof(T).Name).Add<T>();
        World.Step();
        return component;
    }

    protected static void Pass(double seconds)
    {
        for (int frame = 0; frame < Math.Round(seconds / Time.Step); frame++) World.Step();
    }

    /// <summary>Collects from now on every event of these kinds, as "KIND id count".</summary>
    protected static List<string> Listen(params GameEvent.BEHAVIOUR[] kinds)
    {
        var heard = new List<string>();
        GameEvent.Receive(kinds).Subscribe(e => heard.Add($"{e.behaviour} {e.id} {e.count}"));
        return heard;
    }

    protected void Offer(params BuildingData[] buildings)
    {
        BuildingData.Complete(buildings);
        Tables.buildings.AddRange(buildings);
        Tables.buildings.Sort((a, b) => a.id - b.id);
    }

    protected void Offer(params RecipeData[] recipes)
    {
        Tables.recipes.AddRange(recipes);
        Tables.items.AddRange(recipes);
    }

    /// <summary>Lands a building in the town; the marker is the one that its kind carries.</summary>
    protected Building Place<TMarker>(int id, Func<Building, TMarker> marker) where TMarker : ECS.IComponent
    {
        var building = new SceneObject($"{id}", _town).Add<Building>();
        (building.ID, building.data) = (id, GameDatabaseSearch.Building(id));
        building.attribute |= Selectable.Attribute.LANDED | Selectable.Attribute.ONCELANDED;
        building.Carry(marker(building));
        return building;
    }
}
