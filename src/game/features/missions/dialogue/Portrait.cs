using Engine;

namespace TOWN;

/// <summary>The picture of an islander, 300 units square.</summary>
public static class Portrait
{
    public static string IconOf(int npc_id) =>
        GameDatabase.FindNpc(npc_id) is { } npc ? $"icon_cha_{npc.resource}" : "";

    /// <summary>The name of a picture: the islander's, and the face he makes if that is given.</summary>
    public static string Resource(int npc_id, string face = "") =>
        GameDatabase.FindNpc(npc_id) is not { } npc ? "" : face == "" ? npc.resource : $"{npc.resource}_{face}";

    /// <summary>Null when there is no such portrait. A face that nobody drew is the usual one.</summary>
    public static SceneObject? Make(string resource, SceneObject parent) =>
        (Template(resource) ?? Template(resource.Split('_')[0])) is { } template
            ? Widget.AddChild(parent, template) : null;

    static SceneObject? Template(string resource) => Resources.Load<SceneObject>($"npc/portrait/portrait_{resource}");

    /// <summary>Makes the islander the only child of a frame.</summary>
    public static void Show(SceneObject frame, int npc_id, string face = "")
    {
        foreach (var old in frame.Children.ToArray()) old.DestroyNow();
        Make(Resource(npc_id, face), frame);
    }
}
