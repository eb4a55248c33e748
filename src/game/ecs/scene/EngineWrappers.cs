using Engine;

namespace ECS;

/// <summary>The wrappers that hand an object's own engine components to the systems.</summary>
static class EngineWrappers
{
    public static void AddTo(SceneObject owner)
    {
        owner.GetOrAdd<ECSTransform>();
        if (owner.Get<Animator>() != null) owner.GetOrAdd<ECSAnimator>();
        if (owner.Get<Collider>() != null) owner.GetOrAdd<ECSColliders>();
    }
}

/// <summary>A component that only refers to something of the engine; a clone refers to the same.</summary>
[Record]
public abstract class EngineReference : IComponent, ICloneable
{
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
    protected override void Awake() => _component.collider ??= [.. Object.Components.OfType<Collider>()];
}
