using Engine;

namespace TOWN;

/// <summary>What a kind of building does.</summary>
public class BuildingWork : Component
{
    public BuildingBase building = null!;

    /// <summary>Saves the behaviour's state, at once or a moment later. No kind has any state yet.</summary>
    public void Save(bool implement) { }
}
