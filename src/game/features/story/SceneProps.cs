using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A prop of a scene that stands on the ground wherever it is put; its y counts from there, as in the scripts.</summary>
public class PropOnGround : Component
{
    float? _above;

    protected override void OnEnable()
    {
        _above ??= Object.Position.Y;
        Object.WorldPosition = StoryView.OnGround(Object.WorldPosition with { Y = _above.Value });
    }
}

/// <summary>A prop of a scene that one of the cast has in the hand.</summary>
public class PropInHand : Component
{
    const float HandBelowShoulder = .12f;

    /// <summary>A figure of the cast, such as "model_gerold".</summary>
    public string who = "";

    protected override void LateUpdate()
    {
        var arm = SceneTownNpc.Instance.model_parent.Find(who)?.FindDeep("ARM_R");
        if (arm == null) return;
        Object.WorldPosition = arm.ToWorld(new Vector3(0, -HandBelowShoulder, 0));
        Object.WorldRotation = arm.WorldRotation;
    }
}
