using System.Numerics;
using TOWN;

/// <summary>The work center, in which product buildings run without standing in the town. It holds none yet, only the works that models share.</summary>
public class GameSparksWorkCenter : GameSparksItem
{
    readonly Dictionary<long, BuildingWork> works = [];

    public int GetCount(int id) => 0;

    public bool Exists(long index) => Find(index) != null;

    public BuildingWork? Find(long index) => works.TryGetValue(index, out var work) && work != null ? work : null;

    public void RedgisterRefrence(long index, BuildingWork work, Vector3 position)
    {
        work.Object.WorldPosition = position;
        works[index] = work;
    }

    public void ChangeID(long from, long to)
    {
        if (works.Remove(from, out var work)) works[to] = work;
    }

    public void RemoveWork(long index)
    {
        if (works.Remove(index, out var work) && work != null) work.Object.Destroy();
    }
}
