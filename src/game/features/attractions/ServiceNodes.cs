using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A place in a pool at which one swimmer can rest.</summary>
public class ServiceNode : Component
{
    /// <summary>Where one can swim from here.</summary>
    public ServiceNode[] nexts = [];
}

/// <summary>The places of a pool, and who holds each. A place is named by its index; -1 is none.</summary>
public class ServiceNodes : Component
{
    public ServiceNode[] nodes = [];

    readonly List<int> temp = [];

    ServiceSlotBase?[] slots => field ??= new ServiceSlotBase?[nodes.Length];

    public int GetIndex(ServiceNode node) => Array.IndexOf(nodes, node);
    public int SelectNode() => SelectAmong(nodes);
    public int SelectNextNode(int index) => nodes.Get(index) is { } node ? SelectAmong(node.nexts) : -1;

    public Vector3 GetPosition(int index) => Place(index) is { } place ? place.Position : default;
    public Vector3 GetWorldPosition(int index) => Place(index) is { } place ? place.WorldPosition : default;
    public Quaternion GetRotation(int index) => Place(index) is { } place ? place.Rotation : Quaternion.Identity;

    public void Use(int index, ServiceSlotBase? slot)
    {
        if (index >= 0 && index < slots.Length) slots[index] = slot;
    }

    public void Unuse(int index) => Use(index, null);

    SceneObject? Place(int index) => nodes.Get(index) is { } node ? node.Object : null;

    int SelectAmong(ServiceNode[] candidates)
    {
        temp.Clear();
        foreach (var node in candidates)
            if (GetIndex(node) is >= 0 and var index && slots[index] == null) temp.Add(index);
        return temp.Count > 0 ? CommonUtility.RandomSelect(temp) : -1;
    }
}
