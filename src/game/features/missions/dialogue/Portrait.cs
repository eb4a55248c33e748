using Engine;

namespace TOWN;

/// <summary>The framed picture of an islander.</summary>
public static class Portrait
{
    public static string IconOf(int npc_id) => GameDatabase.FindNpc(npc_id) is { } npc ? $"icon_cha_{npc.resource}" : "";

    /// <summary>The name of a picture: the islander's, and the face he makes if that is given.</summary>
    public static string Resource(int npc_id, string face = "") =>
        GameDatabase.FindNpc(npc_id) is not { } npc ? "" : face == "" ? npc.resource : $"{npc.resource}_{face}";

    /// <summary>A portrait that fills its parent; null when there is none. A face that nobody drew is the usual one.</summary>
    public static SceneObject? Make(string resource, SceneObject parent)
    {
        string picture = $"icon_cha_{resource}";
        if (!Atlas.Main.Has(picture)) picture = $"icon_cha_{resource.Split('_')[0]}";
        if (!Atlas.Main.Has(picture)) return null;
        var portrait = Widget.AddChild(parent, Resources.Load<SceneObject>("ui/portrait")!);
        portrait.GetWidgetHelper().SetAtlasImage("img_face", picture);
        return portrait;
    }

    /// <summary>Makes the islander the only child of a frame.</summary>
    public static void Show(SceneObject frame, int npc_id, string face = "")
    {
        foreach (var old in frame.Children.ToArray()) old.DestroyNow();
        Make(Resource(npc_id, face), frame);
    }
}
