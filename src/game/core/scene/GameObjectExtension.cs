using System.Numerics;
using Engine;

public static class GameObjectExtension
{
    /// <summary>Switches an object's own flag; one that has it already gets no call-backs.</summary>
    public static void SetActiveOnce(this SceneObject @object, bool active) => @object.Active = active;

    /// <summary>Puts an object under a parent, at its origin, unturned and unscaled; the engine's SetParent keeps the object's own place.</summary>
    public static void PutInto(this SceneObject obj, SceneObject parent)
    {
        obj.SetParent(parent, keepWorld: false);
        obj.ResetLocal();
    }

    /// <summary>The older name of <see cref="PutInto"/>.</summary>
    public static void SetParent(SceneObject obj, SceneObject parent) => obj.PutInto(parent);

    /// <summary>Enables or disables the object's component of a kind, when it has one.</summary>
    public static T? EnableComponent<T>(this SceneObject obj, bool enabled) where T : Component
    {
        var component = obj.Get<T>();
        if (component != null) component.Enabled = enabled;
        return component;
    }

    /// <summary>The same for a collider, which is a component like any other.</summary>
    public static T? EnableCollider<T>(this SceneObject obj, bool enabled) where T : Collider => obj.EnableComponent<T>(enabled);

    public static T GetOrAddComponent<T>(this SceneObject obj) where T : Component, new() => obj.GetOrAdd<T>();
}

public static class Extensions
{
    /// <summary>Changes how far a picture is seen through, and not its colour.</summary>
    public static void SetTransparency(this Sprite? p_image, float p_transparency)
    {
        if (p_image != null) p_image.Color = p_image.Color with { A = p_transparency };
    }

    /// <summary>0 for an absent picture.</summary>
    public static float GetTransparency(this Sprite? p_image) => p_image == null ? 0 : p_image.Color.A;
}

public enum Space { World, Self }

public static class TranformExtension
{
    public static void SetPosition(this SceneObject transform, Vector3 value, Space space)
    {
        if (space == Space.Self) transform.Position = value;
        else transform.WorldPosition = value;
    }
    public static void SetPosition(this SceneObject transform, float x, float y, float z, Space space) => transform.SetPosition(new(x, y, z), space);

    static Vector3 At(SceneObject transform, Space space) => space == Space.Self ? transform.Position : transform.WorldPosition;

    // Replace some coordinates and keep the others.
    public static void SetPositionX(this SceneObject transform, float x, Space space) => transform.SetPosition(At(transform, space) with { X = x }, space);
    public static void SetPositionY(this SceneObject transform, float y, Space space) => transform.SetPosition(At(transform, space) with { Y = y }, space);
    public static void SetPositionZ(this SceneObject transform, float z, Space space) => transform.SetPosition(At(transform, space) with { Z = z }, space);
    public static void SetPositionXY(this SceneObject transform, float x, float y, Space space) =>
        transform.SetPosition(At(transform, space) with { X = x, Y = y }, space);
    public static void SetPositionXZ(this SceneObject transform, float x, float z, Space space) =>
        transform.SetPosition(At(transform, space) with { X = x, Z = z }, space);
    public static void SetPositionYZ(this SceneObject transform, float y, float z, Space space) =>
        transform.SetPosition(At(transform, space) with { Y = y, Z = z }, space);

    public static void MovePositionX(this SceneObject transform, float x, Space space) => Move(transform, new(x, 0, 0), space);
    public static void MovePositionY(this SceneObject transform, float y, Space space) => Move(transform, new(0, y, 0), space);
    public static void MovePositionZ(this SceneObject transform, float z, Space space) => Move(transform, new(0, 0, z), space);
    public static void MovePositionXY(this SceneObject transform, float x, float y, Space space) => Move(transform, new(x, y, 0), space);
    public static void MovePositionXZ(this SceneObject transform, float x, float z, Space space) => Move(transform, new(x, 0, z), space);
    public static void MovePositionYZ(this SceneObject transform, float y, float z, Space space) => Move(transform, new(0, y, z), space);

    static void Move(SceneObject transform, Vector3 by, Space space) => transform.SetPosition(At(transform, space) + by, space);

    /// <summary>Where the object stands in a camera's picture, in pixels from the lower left.</summary>
    public static Vector3 WorldToScreenPoint(this SceneObject transform, Camera camera, Vector3 offset = default) =>
        camera.ToScreen(transform.WorldPosition) + offset;

    /// <summary>Sets the layer of everything below an object, but for inactive branches and those on a layer to be ignored.</summary>
    public static void SetChildLayerOnActive(this SceneObject t, int layer, uint ignoreLayer = 0)
    {
        foreach (var child in t.Children) if (child.Active) SetLayer(child, layer, ignoreLayer);
    }

    /// <summary>The same, but the object's own children take part even when they are inactive.</summary>
    public static void SetChildLayer(this SceneObject t, int layer, uint ignoreLayer)
    {
        foreach (var child in t.Children) SetLayer(child, layer, ignoreLayer);
    }

    static void SetLayer(SceneObject child, int layer, uint ignored)
    {
        if ((ignored >> child.Layer & 1) != 0) return;
        child.Layer = layer;
        child.SetChildLayerOnActive(layer, ignored);
    }
}
