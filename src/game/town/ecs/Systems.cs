using ECS;

namespace TOWN.ECS;

/// <summary>Runs the town's systems, and its deferred deletions, once a frame. One object of the town scene carries it.</summary>
public class Systems : ScriptBehaviour
{
    readonly ComponentSystem[] _systems =
    [
        new Product.WorkingSystem(), new Board.EmptySystem(), new Board.TrashSystem(), new Board.CloseSystem(),
        new Service.ServiceOrderSystem(), new Service.ServiceScriptSystem(),
    ];
    RootSystem root = null!;

    protected override void Awake()
    {
        base.Awake();
        root = new();
        foreach (var system in _systems) root.AddSystem(system);
    }

    protected override void Start() => root.Start();
    protected override void Update() => root.Update();

    // The groups outlive the town and would keep its systems.
    protected override void OnDestroy()
    {
        foreach (var system in _systems) root.RemoveSystem(system);
    }
}
