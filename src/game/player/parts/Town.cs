namespace USER;

/// <summary>The main map in the first storage format, from which the layout of an old record is made.</summary>
public class Town() : ISaveable("USER_Town")
{
    public const int VERSION = 8;

    [Saved(Missing = 1)] public int version = VERSION;
    [Saved(Missing = 1100)] public long instance_id = 1100;
    [Saved(Former = true)] public List<BUILDING> buildings = [];

    public class BUILDING
    {
        [Saved] public long index;
        [Saved] public int id, xy, z;

        public override string ToString() => $"{id},{xy},{z}";
    }

    public override void Save(IData stream, IDataCreator creator)
    {
        base.Save(stream, creator);
        var data = creator.AddInstance();
        foreach (var building in buildings) data.AddString($"{building.index}", $"{building}");
        stream.AddData("data", data);
    }

    public override void Load(IData stream)
    {
        base.Load(stream);
        if (stream.GetData("data") is { } data)
            buildings = [.. data.BaseData.Keys.Select(name => Parse(name, data.GetString(name))).OfType<BUILDING>()];
        buildings.RemoveAll(building => Town2.Retired.Contains(building.id));
    }

    static BUILDING? Parse(string name, string text) =>
        long.TryParse(name, out long index) && text.Split(',') is [var first, var second, var third, ..]
        && int.TryParse(first, out int id) && int.TryParse(second, out int xy) && int.TryParse(third, out int z)
            ? new() { index = index, id = id, xy = xy, z = z }
            : null;

    public BUILDING? Find(long index) => buildings.Find(building => building.index == index);
    public void Remove(long index) => buildings.RemoveAll(building => building.index == index);

    public BUILDING Add(long index)
    {
        if (Find(index) is { } known) return known;
        buildings.Add(new() { index = index });
        return buildings[^1];
    }
}
