namespace Engine;

/// <summary>The 32 layers that cameras, lights and rays choose objects by.</summary>
public static class Layers
{
    public const int Default = 0, Building = 1, BuildingFlat = 5, Overlay = 9, Guest = 10, Land = 11, WorldUi = 12, CutScene = 13, Ui = 14;

    static readonly Dictionary<string, int> Known = new()
    {
        ["Default"] = Default, ["Building1"] = 1, ["Building2"] = 2, ["Building3"] = 3, ["Building4"] = 4,
        ["Building1_Flat"] = 5, ["Building2_Flat"] = 6, ["Building3_Flat"] = 7, ["Building4_Flat"] = 8,
        ["Overlay"] = Overlay, ["Guest"] = Guest, ["Land"] = Land, ["World_UI"] = WorldUi, ["CutScene"] = CutScene, ["UI"] = Ui,
    };

    /// <summary>The layer of this name; 31 when there is none.</summary>
    public static int Index(string name) => Known.GetValueOrDefault(name, 31);

    public static string Name(int layer)
    {
        foreach (var (name, index) in Known) if (index == layer) return name;
        return "";
    }

    /// <summary>One bit a layer. "Building" stands for its four kinds together.</summary>
    public static uint Mask(params ReadOnlySpan<string> names)
    {
        uint mask = 0;
        foreach (var name in names) mask |= name == "Building" ? 0b11110u : 1u << Index(name);
        return mask;
    }
}
