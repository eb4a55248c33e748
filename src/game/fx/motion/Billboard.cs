using System.Numerics;
using Engine;
using R3;
using TOWN;

/// <summary>
/// Faces the town's camera. It turns only when the camera does; on the lowest graphics level, buildings go without
/// theirs.
/// </summary>
public class Billboard : Component
{
    static readonly uint BuildingLayers = Layers.Mask("Building1", "Building2", "Building3", "Building4");

    /// <summary>Degrees about its own axes.</summary>
    public Vector3 offset;

    bool IsLowBattery =>
        USER.Option.Instance.graphic_level <= 0 && (BuildingLayers >> Object.Layer & 1) != 0 && Get<Model>() != null;

    protected override void Awake()
    {
        if (!IsLowBattery) SceneTownCamera.onCameraRotationUpdate.Subscribe(DoUpdate).AddTo(this);
    }

    protected override void OnEnable()
    {
        if (IsLowBattery) Object.Active = false;
        else if (SceneTown.done) LootAt();
    }

    public void LootAt()
    {
        if (SceneTown.Instance != null) DoUpdate(SceneTown.Instance.camera.GetCameraRotationUpdateArg());
    }

    public void DoUpdate(SceneTownCamera.CameraRotationUpdateArg arg)
    {
        Object.LookAt(Object.WorldPosition + arg.position, arg.up);
        Object.Rotate(offset);
    }
}
