using System.Numerics;

namespace USER;

/// <summary>The parcels of a map: which are open, which are being opened, and what has been bought towards them.</summary>
public class Land : ISaveable
{
    public const int SIZE = 32;

    /// <summary>A bit for each of the parcels 0 to 31, 32 to 63 and 64 to 95.</summary>
    [Saved] public long data1, data2, data3;
    [Saved] public List<WORK> works = [];
    [Saved] public List<MATERIAL> materials = [];

    public class WORK
    {
        [Saved] public int id;
        /// <summary>Its end, in ticks of the server's clock.</summary>
        [Saved] public long time;
    }

    public class MATERIAL
    {
        [Saved] public int id;
        /// <summary>The materials bought for cash; 1 stands for the town rank.</summary>
        [Saved] public List<int> values = [];
    }

    public Land(string key) : base(key)
    {
        int[] start = key switch { "USER_Land" => [1, 8], "USER_Land2" => [64], _ => [] };
        foreach (int id in start) Open(id, false);
    }

    public void Open(int id, bool save)
    {
        if (Exists(id)) Word(id) |= 1L << id % SIZE;
        isChanged |= save;
    }

    public bool IsOpen(int id) => Exists(id) && (Word(id) >> id % SIZE & 1) != 0;
    public int GetOpenCount() => BitOperations.PopCount((uint)data1) + BitOperations.PopCount((uint)data2) + BitOperations.PopCount((uint)data3);

    static bool Exists(int id) => id is >= 0 and < 3 * SIZE;
    ref long Word(int id) => ref id < SIZE ? ref data1 : ref id < 2 * SIZE ? ref data2 : ref data3;

    public WORK? FindWork(int id) => works.Find(work => work.id == id);
    public void RemoveWork(int id) => Drop(works, work => work.id == id);

    public void AddWork(int id, long time)
    {
        if (FindWork(id) == null) Append(works, new() { id = id, time = time });
    }

    public MATERIAL? FindMaterial(int id) => materials.Find(material => material.id == id);
    public bool HasMaterial(int id, int material) => FindMaterial(id)?.values.Contains(material) ?? false;
    public void AddMaterial(int id, int material) => Include((FindMaterial(id) ?? Append(materials, new() { id = id })).values, material);
    public void RemoveMaterial(int id) => Drop(materials, material => material.id == id);
}
