/*
 * Gives the systems access to a scene object's engine parts through ordinary components. AddTo
 * puts on the wrappers that fit the object, and each wrapper's Awake writes the engine reference
 * into its component. Awake fills the component object and does not replace it; as a class
 * component is shared with the entity, the entity sees the reference even if it was bound earlier.
 */
using Engine;

namespace ECS;

/// <summary>The wrappers that hand an object's own engine components to the systems.</summary>
static class EngineWrappers
{
    public static void AddTo(SceneObject owner)
    {
        // The transform wrapper needs no check, as it refers to the object itself. GetOrAdd keeps
        // a wrapper that is already there.
        owner.GetOrAdd<ECSTransform>();
        if (owner.Get<Rigidbody>() != null) owner.GetOrAdd<ECSRigidbody>();
        if (owner.Get<Animator>() != null) owner.GetOrAdd<ECSAnimator>();
        if (owner.Get<Collider>() != null) owner.GetOrAdd<ECSColliders>();
        if (owner.Get<CharacterController>() != null) owner.GetOrAdd<ECSCharacterController>();
    }
}

/// <summary>A component that only refers to something of the engine; a clone refers to the same.</summary>
[Record]
public abstract class EngineReference : IComponent, ICloneable
{
    /// <summary>
    /// The copy is shallow: a cloned ColliderComponent has the same array, not just the same
    /// colliders.
    /// </summary>
    public object Clone() => MemberwiseClone();
}

public sealed class TransformComponent : EngineReference
{
    public SceneObject? transform;
}

public sealed class AnimatorComponent : EngineReference
{
    public Animator? animator;
}

public sealed class ColliderComponent : EngineReference
{
    public Collider[]? collider;
}

public sealed class RigidbodyComponent : EngineReference
{
    public Rigidbody? rigidbody;
}

public sealed class CharacterControllerComponent : EngineReference
{
    public CharacterController? characterController;
}

public sealed class ECSTransform : ComponentWrapper<TransformComponent>
{
    protected override void Awake() => _component.transform = Object;
}

public sealed class ECSAnimator : ComponentWrapper<AnimatorComponent>
{
    protected override void Awake() => _component.animator = Get<Animator>();
}

public sealed class ECSColliders : ComponentWrapper<ColliderComponent>
{
    /// <summary>
    /// An array that is already set is kept. Otherwise the colliders are listed once, so one added
    /// after Awake does not appear.
    /// </summary>
    protected override void Awake() => _component.collider ??= [.. Object.Components.OfType<Collider>()];
}

public sealed class ECSRigidbody : ComponentWrapper<RigidbodyComponent>
{
    protected override void Awake() => _component.rigidbody = Get<Rigidbody>();
}

public sealed class ECSCharacterController : ComponentWrapper<CharacterControllerComponent>
{
    protected override void Awake() => _component.characterController = Get<CharacterController>();
}
