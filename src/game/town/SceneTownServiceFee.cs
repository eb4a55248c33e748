using Engine;

namespace TOWN;

/// <summary>The fee box of the town that is shown. No building earns a fee yet: it holds what the record says.</summary>
public class SceneTownServiceFee : Component
{
    /// <summary>Equals null while no town is loaded.</summary>
    public static SceneTownServiceFee Instance { get; private set; } = null!;

    public int Value => USER.User.me.service_fee.GetValue(SceneTown.map_id);

    protected override void Awake() => Instance = this;
}
