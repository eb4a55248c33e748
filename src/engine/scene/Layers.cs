namespace Engine;

/// <summary>The 32 layers that cameras, lights and rays choose objects by.</summary>
public static class Layers
{
    public const int Default = 0, Building = 1, Overlay = 9, Guest = 10, Land = 11, WorldUi = 12, Ui = 14;
    /// <summary>What only the camera of a picture within the interface sees.</summary>
    public const int Preview = 15;

    static readonly string[] Names =
    [
        "Default", "Building1", "Building2", "Building3", "Building4", "Building1_Flat", "Building2_Flat", "Building3_Flat", "Building4_Flat",
        "Overlay", "Guest", "Land", "World_UI", "CutScene", "UI", "Preview",
    ];

    /// <summary>The layer of this name; 31 when there is none.</summary>
    public static int Index(string name) => Array.IndexOf(Names, name) is >= 0 and var index ? index : 31;

    /// <summary>One bit a layer. "Building" stands for its four kinds together.</summary>
    public static uint Mask(params ReadOnlySpan<string> names)
    {
        uint mask = 0;
        foreach (var name in names) mask |= name == "Building" ? 0b11110u : 1u << Index(name);
        return mask;
    }
}
