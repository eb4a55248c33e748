using System.Numerics;
using Engine;

public static partial class CommonUtility
{
    /// <summary>The first object of this name, depth first, itself and inactive ones included.</summary>
    public static SceneObject? Find(SceneObject? obj, string find) => obj == null ? null : obj.FindDeep(find);
    public static SceneObject? FindChild(SceneObject? obj, string find) => Find(obj, find);

    /// <summary>Lets an object, with all below it, outlive the scene that it was loaded with.</summary>
    public static void DontDestroyOnLoad(SceneObject? obj)
    {
        if (obj != null) obj.SetScene(Scene.Lasting);
    }

    public static void Layer(SceneObject obj, int layer) => obj.SetLayerDeep(layer);
    public static void ResetTransform(SceneObject transform) => transform.ResetLocal();

    /// <summary>Takes an object out of its parent, so that a list laid out next no longer counts it.</summary>
    public static void Detach(SceneObject? @object)
    {
        if (@object != null) @object.SetParent(null, keepWorld: true);
    }

    public static void DetachAll(List<SceneObject>? list) => list?.ForEach(Detach);

    /// <summary>Hides and destroys the objects of a list and lets go of the list.</summary>
    public static void DeleteAll(ref List<SceneObject>? list)
    {
        foreach (var old in list ?? [])
        {
            old.Active = false;
            old.Destroy();
        }
        list = null;
    }

    /// <summary>The same for objects that came from the pool: they go back to it.</summary>
    public static void DeleteAllPool(ref List<SceneObject>? list)
    {
        foreach (var old in list ?? []) GameObjectPool.Instance.Destroy(old);
        list = null;
    }

    /// <summary>Destroys an object, at once or at the end of the frame, and lets go of it.</summary>
    public static void Delete(ref SceneObject? @object, bool Immediate = false)
    {
        if (@object != null && Immediate) @object.DestroyNow();
        else if (@object != null) @object.Destroy();
        @object = null;
    }

    public static void DetachAndDelete(ref SceneObject? @object)
    {
        Detach(@object);
        Delete(ref @object);
    }

    /// <summary>An active copy of a template at a place below a parent, unturned and unscaled.</summary>
    public static SceneObject Instantiate(SceneObject obj, SceneObject parents, Vector3 position)
    {
        var copy = obj.Copy(parents, active: true);
        copy.ResetLocal();
        copy.Position = position;
        return copy;
    }

    /// <summary>The same beside the template.</summary>
    public static SceneObject Instantiate(SceneObject obj, Vector3 position) => Instantiate(obj, obj.Parent!, position);

    /// <summary>The model of the first child that has one.</summary>
    public static Model? GetSkinedMeshRendererInChildren(SceneObject obj) =>
        obj.Children.Select(child => child.Get<Model>()).FirstOrDefault(model => model != null);

    /// <summary>Lifts a whole tree of widgets in the drawing order.</summary>
    public static void AddWidgetDepth(SceneObject obj, int depth) => Widget.AddDepth(obj, depth);

    /// <summary>Whether the pointer belongs to the interface, so that the town must leave it alone.</summary>
    public static bool IsOverUI() => Pointer.OverUi;

    public static string GetPathGameObject(SceneObject? @object) => @object == null ? "" : @object.Path;
}
