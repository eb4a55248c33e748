using Engine;

namespace TOWN;

/// <summary>
/// Makes a model into a figure that moves, carries props and changes its clothes. See docs/guests.md.
/// </summary>
public static class Characters
{
    /// <summary>The spot over a figure's head.</summary>
    public const string Crown = "CROWN";

    /// <summary>An outfit is the model that has this after the figure's name.</summary>
    static readonly (NPCItem.NAME Name, string Ending)[] Outfits =
        [(NPCItem.NAME.SUIT, ""), (NPCItem.NAME.SWIM_SUIT, "_swim")];

    public static SceneObject Make(string resource, SceneObject? parent)
    {
        var figure = Model.Make(resource, parent).Object;
        figure.Add(new Animator { Definition = "guest" });
        figure.Add<FaceIdle>();
        figure.Add<NPCCloth>();
        var shared = Resources.Load<SceneObject>("character/props")!;
        // Its states bring it out.
        figure.Add(new FaceEmotion { face = shared.Get<FaceEmotion>()!.face, Enabled = false });
        var item = figure.Add<NPCItem>();
        item.common = shared.Get<NPCItemCommon>();
        foreach (var (name, ending) in Outfits)
        {
            if (ModelShape.Find(resource + ending) is not { } shape) continue;
            var outfit = new SceneObject($"{name}", figure).Add(new Outfit { shape = shape });
            item.list.Add(new() { name = name, objects = [outfit.Object] });
        }
        figure.Add(new NPCAccessory { item = item }).FindParts();
        return figure;
    }
}
