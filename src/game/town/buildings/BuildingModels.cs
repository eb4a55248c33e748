using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Puts a building's model together with the behaviour that content/building/kinds names for it. See docs/buildings.md.</summary>
public static class BuildingModels
{
    const string Fallback = "building_50001";

    static readonly Color[] FlatColors = [new(.96f, .72f, .3f, .8f), new(.55f, .6f, .9f, .8f), new(.96f, .5f, .42f, .8f), new(1, 1, .9f, .7f)];

    public static SceneObject Make(BuildingData data, SceneObject parent) =>
        Assemble(KindOf(data), ModelShape.Exists(data.resource) ? data.resource : Fallback, parent);

    /// <summary>The template of its behaviour.</summary>
    public static SceneObject KindOf(BuildingData data) =>
        Kind(data.resource) ?? Kind($"building_{data.id % 100_000}") ?? Kind($"category_{data.category}_{data.sub_category}")
            ?? Kind($"category_{data.category}") ?? Kind("any")!;

    /// <summary>What stands there while it is being built.</summary>
    public static SceneObject Site(BuildingData data, SceneObject parent) => Sized("building_base", "build", data, parent);

    /// <summary>The wrapping in which it waits to be opened.</summary>
    public static SceneObject Marker(BuildingData data, SceneObject parent) => Sized("building_complete", "ready", data, parent);

    /// <summary>The look of a site ("build") or a wrapping ("ready") without their behaviour.</summary>
    public static SceneObject Cover(string family, BuildingData data, SceneObject parent) => Sized($"cover_{family}", family, data, parent);

    public static SceneObject Flat(BuildingData data, SceneObject parent, int layer)
    {
        var flat = new SceneObject("building_flat", parent) { Layer = layer, Position = new(0, .02f, 0) };
        flat.Add(new FlatMesh { Size = new(data.x, data.grid_mode ? data.y : .2f), Color = FlatColors[data.material_index % FlatColors.Length] });
        return flat;
    }

    static SceneObject? Kind(string name) => Resources.Load<SceneObject>("building/kinds")!.Find(name);

    static SceneObject Sized(string kind, string family, BuildingData data, SceneObject parent)
    {
        string own = $"{family}_{data.x}x{data.y}";
        if (ModelShape.Exists(own)) return Assemble(Kind(kind)!, own, parent);
        var stretched = Assemble(Kind(kind)!, $"{family}_3x3", parent);
        stretched.Scale = new Vector3(data.x, Math.Min(data.x, data.y), data.y) / 3;
        return stretched;
    }

    static SceneObject Assemble(SceneObject kind, string source, SceneObject parent)
    {
        var made = kind.Copy(parent, active: false);
        made.Name = source;
        var model = made.GetOrAdd<Model>();
        if (model.Src == "") model.Src = source;
        if (made.Get<Collider>() == null) model.AddCollider();
        made.SetLayerDeep(parent.Layer);
        made.Active = true;
        return made;
    }
}
