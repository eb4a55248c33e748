namespace ECS;

/// <summary>What a root does to a system that it takes in or lets go; kept out of sight of the system's own code.</summary>
public interface IComponentSystemSetup
{
    void AddGroup(ComponentGroup? group, string? groupName);
    void RemoveGroup(ComponentGroup? group);
    void RemoveAllGroups();
    void SetEntityManager(EntityManager entityManager);
}

/// <summary>
/// Logic over the entities of some groups, which it names with <see cref="InjectTupleAttribute"/>. A root runs only the hooks that the
/// system's own class declares: an override inherited from a base class does not count.
/// </summary>
public class ComponentSystem : IComponentSystemSetup, IEntityAddedEventListener, IEntityRemovingEventListener, IEntityRemovedEventListener
{
    readonly Dictionary<ComponentGroup, string?> groups = [];

    public EntityManager EntityManager { get; private set; } = null!;
    public IReadOnlyCollection<ComponentGroup> Groups => groups.Keys;

    public virtual void OnStart() { }
    public virtual void OnUpdate() { }
    public virtual void OnFixedUpdate() { }

    public virtual void OnEntityAdded(string? groupName, Entity entity) { }
    public virtual void OnEntityRemoving(string? groupName, Entity entity) { }
    public virtual void OnEntityRemoved(string? groupName, Entity entity) { }

    internal bool Declares(string hook) => GetType() != typeof(ComponentSystem) && GetType().GetMethod(hook, [])!.DeclaringType == GetType();

    void IEntityAddedEventListener.OnEntityAdded(object sender, Entity entity)
    {
        if (Holds(sender, out string? name)) OnEntityAdded(name, entity);
    }

    void IEntityRemovingEventListener.OnEntityRemoving(object sender, Entity entity)
    {
        if (Holds(sender, out string? name)) OnEntityRemoving(name, entity);
    }

    void IEntityRemovedEventListener.OnEntityRemoved(object sender, Entity entity)
    {
        if (Holds(sender, out string? name)) OnEntityRemoved(name, entity);
    }

    bool Holds(object sender, out string? name)
    {
        name = null;
        return sender is ComponentGroup group && groups.TryGetValue(group, out name);
    }

    void IComponentSystemSetup.SetEntityManager(EntityManager entityManager) => EntityManager = entityManager;

    void IComponentSystemSetup.AddGroup(ComponentGroup? group, string? groupName)
    {
        if (group is null) return;
        groups.Add(group, groupName);
        group.SubscribeOnEntityAdded(this);
        group.SubscribeOnEntityRemoving(this);
        group.SubscribeOnEntityRemoved(this);
    }

    void IComponentSystemSetup.RemoveGroup(ComponentGroup? group)
    {
        if (group is null || !groups.Remove(group)) return;
        group.UnsubscribeOnEntityAdded(this);
        group.UnsubscribeOnEntityRemoving(this);
        group.UnsubscribeOnEntityRemoved(this);
    }

    void IComponentSystemSetup.RemoveAllGroups()
    {
        foreach (var group in Groups.ToArray()) ((IComponentSystemSetup)this).RemoveGroup(group);
    }
}
