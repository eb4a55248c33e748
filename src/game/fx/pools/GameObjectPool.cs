using Engine;

/// <summary>The pool for things of the town: what guests carry, effects. Besides names it serves any template that is brought to it.</summary>
public class GameObjectPool : NamedPool<GameObjectPool>
{
    sealed class Pooled : Component;

    sealed class POOL(SceneObject template, SceneObject parent) : ComponentPool<Pooled>
    {
        protected override Pooled CreateInstance() => template.Copy(parent).GetOrAdd<Pooled>();
        protected override void OnBeforeReturn(Pooled instance) => instance.Object.SetParent(parent);
    }

    readonly Dictionary<SceneObject, POOL> pools = [];

    /// <summary>A copy, switched on and hanging below the pool.</summary>
    public SceneObject? Rent(SceneObject? template)
    {
        if (template == null) return null;
        if (!pools.TryGetValue(template, out var of)) pools[template] = of = new(template, Object);
        return of.Rent().Object;
    }

    public void Return(SceneObject? template, SceneObject instance)
    {
        if (template != null && instance != null && pools.TryGetValue(template, out var of)) of.Return(instance.GetOrAdd<Pooled>());
    }
}
