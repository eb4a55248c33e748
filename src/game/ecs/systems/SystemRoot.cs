using System.Reflection;
using ECS.Extensions;
using Engine;

namespace ECS;

/// <summary>Wires systems to the manager and runs them in the order of adding. One that throws is logged and stops no other.</summary>
[InjectableDependency(LifeTime.PerInstance)]
public class SystemRoot<TEntityManager> where TEntityManager : EntityManager
{
    readonly List<ComponentSystem> _startSystemList = [], _updateSystemList = [], _fixedUpdateSystemList = [];
    [InjectDependency] protected readonly TEntityManager _entityManager = null!;
    ComponentSystem? _failed;

    public SystemRoot() => InjectionManager.ResolveDependency(this);

    public virtual void AddSystem<TComponentSystem>() where TComponentSystem : ComponentSystem =>
        AddSystem(InjectionManager.CreateObject<TComponentSystem>());

    public virtual void AddSystem(ComponentSystem componentSystem)
    {
        // Wired first, so that a system that cannot be wired never runs.
        InjectionManager.ResolveDependency(componentSystem);
        HandleTupleInjection(componentSystem);
        if (componentSystem.Declares(nameof(ComponentSystem.OnStart))) _startSystemList.Add(componentSystem);
        if (componentSystem.Declares(nameof(ComponentSystem.OnUpdate))) _updateSystemList.Add(componentSystem);
        if (componentSystem.Declares(nameof(ComponentSystem.OnFixedUpdate))) _fixedUpdateSystemList.Add(componentSystem);
    }

    public virtual void RemoveSystem(ComponentSystem system)
    {
        _startSystemList.Remove(system);
        _updateSystemList.Remove(system);
        _fixedUpdateSystemList.Remove(system);
        ((IComponentSystemSetup)system).RemoveAllGroups();
    }

    public virtual void Start() => Run(_startSystemList, static system => system.OnStart());

    public virtual void Update()
    {
        Run(_updateSystemList, static system => system.OnUpdate());
        _entityManager.HandleDeletion();
    }

    public virtual void FixedUpdate() => Run(_fixedUpdateSystemList, static system => system.OnFixedUpdate());

    protected virtual void OnError(Exception ex) => Log.Error(ex, _failed?.GetType().FullName);

    protected void HandleTupleInjection(ComponentSystem system)
    {
        IComponentSystemSetup setup = system;
        var arrays = system.GetType().FieldsMarked<InjectTupleAttribute>().Where(field => field.FieldType.IsAssignableTo(typeof(ComponentArray)));
        foreach (var tuple in arrays.GroupBy(field => field.GetCustomAttribute<InjectTupleAttribute>()!))
        {
            var group = _entityManager.GetComponentGroup([.. tuple.Select(ElementType)])!;
            foreach (var field in tuple) field.SetValue(system, group.GetComponent(ElementType(field)));
            setup.AddGroup(group, tuple.Key.GroupName);
        }
        setup.SetEntityManager(_entityManager);

        static Type ElementType(FieldInfo field) => field.FieldType.GenericTypeArguments[0];
    }

    void Run(List<ComponentSystem> systems, Action<ComponentSystem> hook)
    {
        for (int i = 0; i < systems.Count; i++)
        {
            var system = systems[i];
            try
            {
                hook(system);
            }
            catch (Exception ex)
            {
                _failed = system;
                OnError(ex);
            }
        }
    }
}

public class StandardSystemRoot : SystemRoot<EntityManager>;

/// <summary>The root of a world that lives in a scene.</summary>
public class VexaSystemRoot<TEntityManager> : SystemRoot<TEntityManager> where TEntityManager : EntityManager;

[InjectableDependency(LifeTime.PerInstance)]
public class VexaStandardSystemRoot : VexaSystemRoot<VexaEntityManager>;
