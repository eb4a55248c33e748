using ECS;

namespace TOWN.ECS;

/// <summary>The one manager of the run. Its groups outlive every town; the entities leave with the town's objects.</summary>
[InjectableDependency(LifeTime.Singleton)]
public class EntityManager : VexaEntityManager;

public class RootSystem : VexaSystemRoot<EntityManager>
{
    public override void Update()
    {
        base.Update();
        // What the listeners of those deletions asked for goes in the same frame.
        _entityManager.HandleDeletion();
    }
}
