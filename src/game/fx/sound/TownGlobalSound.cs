using Engine;

namespace TOWN;

/// <summary>Sounds that the whole interface shares.</summary>
public class TownGlobalSound : DesignAsset<TownGlobalSound>
{
    /// <summary>For buttons that bring no list of their own.</summary>
    public SoundList button_click = new();
}

/// <summary>Sounds that stand for one another.</summary>
public class SoundList : Asset
{
    public Sound[] list = [];

    public Sound? Draw() => list.Length == 0 ? null : list[Dice.Range(0, list.Length)];
}
