using Engine;

/// <summary>
/// Live portraits of figures: each rig is a copy of <see cref="item"/>, with a camera and an object "slot" before it.
/// </summary>
public class RenderToGuestFace : Component
{
    const int Pixels = 256;
    const float Spacing = 2;

    public SceneObject item = null!;

    readonly List<SceneObject> list = [];

    public static RenderToGuestFace? Instance { get; private set; }

    protected override void Awake() => Instance = this;
    protected override void OnDestroy() => Clear();

    public void Add()
    {
        var rig = item.Copy(Object, active: true);
        rig.ResetLocal();
        CameraOf(rig).Target = new("portrait", Pixels, Pixels);
        list.Add(rig);
    }

    public void Align()
    {
        foreach (var (index, rig) in list.Index()) rig.Position = new(index * Spacing, 0, 0);
    }

    /// <summary>Whoever sat there before is destroyed.</summary>
    public void SetModel(int index, SceneObject? model)
    {
        if (list.ElementAtOrDefault(index) is not { } rig || rig.FindDeep("slot") is not { } slot) return;
        foreach (var sitter in slot.Children.ToArray()) sitter.Destroy();
        if (model == null) return;
        model.SetParent(slot);
        model.ResetLocal();
        model.SetLayerDeep(slot.Layer);
    }

    public Texture? GetTarget(int index) => list.ElementAtOrDefault(index) is { } rig ? CameraOf(rig).Target : null;

    public void Clear()
    {
        foreach (var rig in list.Where(rig => rig != null))
        {
            rig.Active = false;
            if (rig.GetBelow<Camera>(inactive: true) is { } camera) camera.Target?.Dispose();
            rig.Destroy();
        }
        list.Clear();
    }

    static Camera CameraOf(SceneObject rig) => rig.GetBelow<Camera>(inactive: true)!;
}
