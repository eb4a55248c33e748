/*
 * Starts the entity side of a scene and passes the engine's Start, Update and FixedUpdate on to
 * the system root. Awake must keep its order: injection fills the two fields, Initialize adds
 * systems to the root, and then the scene's objects get entities.
 */
using Engine;

namespace ECS;

/// <summary>Runs a root in a scene, and gives each <see cref="GameObjectEntity"/> that is already there its entity.</summary>
public abstract class ECSController<TSystemRoot, TEntityManager> : ScriptBehaviour
    where TSystemRoot : SystemRoot<TEntityManager> where TEntityManager : VexaEntityManager
{
    /// <summary>
    /// Resolved by field type, so both types must be registered in the container before Awake, or
    /// it throws.
    /// </summary>
    [InjectDependency] protected readonly TEntityManager _entityManager = null!;
    [InjectDependency] protected readonly TSystemRoot _systemRoot = null!;

    public void AddSystem(ComponentSystem componentSystem) => _systemRoot.AddSystem(componentSystem);
    public void AddSystem<TComponentSystem>() where TComponentSystem : ComponentSystem => _systemRoot.AddSystem<TComponentSystem>();

    protected override void Awake()
    {
        base.Awake();
        Initialize();
        AddSceneEntitiesToSystem();
    }

    /// <summary>The place to add the systems.</summary>
    protected abstract void Initialize();

    protected virtual void AddSceneEntitiesToSystem()
    {
        // The check comes before Instantiate, because SetEntity would ignore a bound link and
        // leave the new entity without an object. The entity gets its copies first, and the
        // wrappers then take over those values.
        foreach (var link in World.FindAll<GameObjectEntity>())
            if (!link.IsInitialized) link.SetEntity(_entityManager.Instantiate(link.Object), _entityManager);
    }

    protected override void Start() => _systemRoot.Start();
    protected override void Update() => _systemRoot.Update();
    protected override void FixedUpdate() => _systemRoot.FixedUpdate();
}
