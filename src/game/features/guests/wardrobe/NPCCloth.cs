using Engine;

namespace TOWN;

/// <summary>Changes a figure's clothes.</summary>
public class NPCCloth : Component
{
    public NPCItem.NAME @default = NPCItem.NAME.SUIT;

    public void Reset() => Change(@default);
    public void Change(NPCItem.NAME name) => Change(Get<NPCItem>()!.Get(name));

    public void Change(SceneObject? cloth)
    {
        if (cloth != null && cloth.Get<Outfit>() is { } outfit) UpdateMeshRenderer(outfit.shape);
    }

    public void UpdateMeshRenderer(ModelShape shape)
    {
        Object.GetOrAdd<SkinnedMeshUpdater>().UpdateMeshRenderer(shape);
        if (Get<NPCAccessory>() is { } accessory) accessory.FindParts();
    }
}

/// <summary>A figure in other clothes is a model of its own, with the same nodes.</summary>
public class Outfit : Component
{
    [Runtime] public ModelShape shape = null!;
}

/// <summary>A prop that a figure holds for as long as its animator is in a state.</summary>
public class AnimatorNPCItem : StateBehaviour
{
    public NPCItem.PART part;
    public NPCItem.NAME item;

    protected override void OnEnter(Animator animator)
    {
        if (animator.Get<NPCAccessory>() is { } accessory) accessory.Equip(part, item);
    }

    protected override void OnExit(Animator animator)
    {
        // A figure that is being switched off or destroyed keeps what it holds.
        if (animator.Running && animator.Get<NPCAccessory>() is { } accessory) accessory.Unequip(part);
    }
}
