using System.Numerics;
using Engine;
using TOWN;

/// <summary>One line of text that shows for a moment, in the middle of the screen, under the open windows or over an object.</summary>
public class UIToast : Component
{
    const double Pause = .1;

    public static UIToast Instance { get; private set; } = null!;

    public SceneObject item = null!;
    /// <summary>The next toast shows however soon it follows the last.</summary>
    [Runtime] public bool ignore_time_wait;

    double time = double.MinValue;
    UIToastItem? _last;

    protected override void Awake() => Instance = this;

    public static void Message(string text, SceneObject? parent = null, Camera? camera = null)
    {
        if (Instance != null) Instance.Show(text, parent, default, camera);
    }

    public static void Message(string text, Vector3 offset, Camera? camera = null)
    {
        if (Instance != null) Instance.Show(text, null, offset, camera);
    }

    void Show(string text, SceneObject? parent, Vector3 offset, Camera? camera)
    {
        if (!ignore_time_wait && Time.RealNow < time + Pause - 1e-6) return;
        time = Time.RealNow;
        ignore_time_wait = false;
        // Two at one place could not be read.
        if (_last != null && _last.parent == parent && _last.offset == offset) _last.Object.Destroy();
        _last = Widget.AddChild(Object, item).Get<UIToastItem>()!;
        _last.parent = parent;
        _last.offset = offset;
        _last.camera = camera;
        _last.label.Text = text;
        _last.lifetime = MathF.Max(_last.lifetime, Reading.Seconds(text));
    }
}

/// <summary>A toast on the screen: it follows its object, fades and goes.</summary>
public class UIToastItem : Component
{
    const float Fade = .3f, Gap = 8, Usual = 2.4f;

    public Label label = null!;
    /// <summary>The ground of the text. A toast that has one, and no object to follow, makes way for windows.</summary>
    public Widget? board;
    /// <summary>In seconds. A toast with more to read stays for longer, unless the player goes on.</summary>
    public float lifetime = Usual;
    [Runtime] public SceneObject? parent;
    [Runtime] public Vector3 offset;
    [Runtime] public Camera? camera;

    readonly List<UIPopupWindow> _windows = [];
    float _age;

    public Camera? TargetCamera => camera != null ? camera : UITools.TownCamera;

    // One that comes in the middle of a frame is drawn before it has been placed.
    protected override void Awake() => Get<Widget>()!.Alpha = 0;

    protected override void Start() => Place(new Vector3(UITools.Half, 0) + offset with { Z = 0 });

    protected override void LateUpdate()
    {
        if (parent != null) Place(UITools.GetPosition(parent, TargetCamera));
        else if (board != null) StandUnderWindows(board.Height / 2f);
        _age += Time.Step;
        Get<Widget>()!.Alpha = Math.Clamp((lifetime - _age) / Fade, 0, 1);
        if (_age >= lifetime || _age >= Usual && Input.AnyDown) Object.Destroy();
    }

    // Under the tallest there is too little room, and it lies on their empty rim. It stays put when they close.
    void StandUnderWindows(float half)
    {
        _windows.Clear();
        foreach (var popup in UIPopupRoot.Instance.items) if (popup.Active) popup.GetAllBelow(_windows);
        foreach (var window in _windows)
            Object.Position = Object.Position with { Y = MathF.Max(half, MathF.Min(Object.Position.Y, window.Foot - Gap - half)) };
    }

    // Whole, even when its object stands at the edge.
    void Place(Vector3 at)
    {
        float half = MathF.Min(label.Width / 2f + 30, UITools.Half.X), rise = (board != null ? board.Height : label.Height) / 2f;
        Object.Position = at with { X = Math.Clamp(at.X, half, UITools.Width - half), Y = Math.Clamp(at.Y, rise, UITools.Half.Y * 2 - rise) };
    }
}
