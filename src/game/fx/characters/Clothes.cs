using Engine;

/// <summary>
/// Changes a figure's clothes. A set of clothes is a whole figure; the joints stay, with whatever they hold.
/// </summary>
public class SkinnedMeshUpdater : Component
{
    public void UpdateMeshRenderer(ModelShape clothes)
    {
        if (Object.GetBelow<Model>(inactive: true) is { } figure) figure.Wear(clothes);
    }
}

/// <summary>A developer's test of changing clothes: a button of the scene calls <see cref="OnChange"/>.</summary>
public class ChangeItemPart : Component
{
    public SceneObject sourceObject = null!;
    /// <summary>The model to change into.</summary>
    public string clothes = "";

    public void OnChange()
    {
        if (sourceObject.Get<Model>() is { } figure && ModelShape.Find(clothes) is { } shape) figure.Wear(shape);
    }
}
