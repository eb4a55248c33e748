using Engine;

namespace TOWN;

/// <summary>The controller of the one town that is loaded, the player's own or a friend's.</summary>
public partial class SceneTown : Component
{
    /// <summary>Equals null while no town is loaded.</summary>
    public static SceneTown Instance { get; private set; } = null!;

    protected override void Awake() => Instance = this;
}
