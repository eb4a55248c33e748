namespace USER;

/// <summary>
/// What stands where on a map. A position is cell * 10 + direction, or 0 off the grid. Under the id of a decoration lie its positions in
/// ascending order, under any other id a record of position by instance index.
/// </summary>
public class Town2(string key) : ISaveable(key)
{
    public const int VERSION = 1;

    /// <summary>Buildings that no longer exist.</summary>
    internal static readonly int[] Retired = [50921, 50922];

    // The story counts on the first building that the player builds being the next one.
    const long BeforeFirstBuilt = 1206;

    [Saved(Missing = 1)] public int version = VERSION;
    /// <summary>The last instance index handed out; that of the main map serves both.</summary>
    [Saved(Missing = 1100)] public long instance_id = 1100;
    [Saved] public IData data = UserHelper.data_creator.AddInstance();

    /// <summary>Decorations have no instance index.</summary>
    public static bool IsDecoration(int id) => (KZMBuilding)IDHelper.GetBuilding(id) is KZMBuilding.DECO or KZMBuilding.DECO2;

    public override void Save(IData stream, IDataCreator creator)
    {
        if (data.BaseData.Count == 0) instance_id = Math.Max(instance_id, BeforeFirstBuilt);
        base.Save(stream, creator);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        foreach (int id in Retired) data.BaseData.Remove($"{id}");
    }

    public bool IsContain(string id) => data.ContainsKey(id);

    /// <summary>Always 0 for a decoration.</summary>
    public int GetCount(string id) => data.GetData(id)?.BaseData.Count ?? 0;

    /// <summary>The id of the building with that instance index, 0 when there is none.</summary>
    public int FindBuildingServiceId(long index)
    {
        foreach (var name in data.BaseData.Keys)
            if (data.GetData(name)?.ContainsKey($"{index}") == true && int.TryParse(name, out int id)) return id;
        return 0;
    }

    internal void Push(long index, int id, int xyz, int xyzOld)
    {
        var name = $"{id}";
        if (!IsDecoration(id))
        {
            data.AddData(name, (data.GetData(name) ?? UserHelper.data_creator.AddInstance()).AddNumber($"{index}", xyz));
            return;
        }
        var positions = data.GetIntList(name) ?? [];
        positions.Remove(xyzOld);
        positions.AddOnce(xyz);
        positions.Sort();
        data.AddNumberList(name, positions);
    }

    /// <returns>0 when the id has no entry, 1 when others of its kind remain, 2 when the entry is gone.</returns>
    internal int Pop(long index, int id, int xyz)
    {
        var name = $"{id}";
        int left;
        if (IsDecoration(id))
        {
            if (data.GetIntList(name) is not { } positions) return 0;
            positions.Remove(xyz);
            data.AddNumberList(name, positions);
            left = positions.Count;
        }
        else
        {
            if (data.GetData(name) is not { } instances) return 0;
            instances.BaseData.Remove($"{index}");
            left = instances.BaseData.Count;
        }
        if (left > 0) return 1;
        data.BaseData.Remove(name);
        return 2;
    }
}
