using System.Numerics;
using Engine;

/// <summary>Shows its widget in one language only.</summary>
public class UIWidgetLocalization : Component
{
    public string key = "";

    protected override void OnEnable() => OnLocalize();

    void OnLocalize()
    {
        if (key != "" && Get<Widget>() is { } widget) widget.Alpha = key == Texts.Language ? 1 : 0;
    }
}

/// <summary>Writes the frame rate into a label.</summary>
public class UIFPS : Component
{
    public float frequency = .5f;
    public Label label = null!;

    (int Frame, double Time) _last;

    public int FramesPerSec { get; private set; }

    protected override void OnEnable() => _last = (Time.Frame, Time.RealNow);

    protected override void Update()
    {
        if (Time.RealNow - _last.Time < frequency) return;
        FramesPerSec = (int)Math.Round((Time.Frame - _last.Frame) / (Time.RealNow - _last.Time));
        label.Text = $"{FramesPerSec} fps";
        _last = (Time.Frame, Time.RealNow);
    }
}

/// <summary>Keeps a widget over a thing of the town. Its parent stands at the lower left corner of the screen.</summary>
public class UIFollowObject : Component
{
    public Camera? main_camera;
    public SceneObject? target;
    public Vector3 offset;

    protected override void LateUpdate() => DoUpdate();

    public void DoUpdate()
    {
        if (target != null) Object.Position = UITools.GetPosition(target, main_camera != null ? main_camera : UITools.TownCamera) + offset;
    }
}

/// <summary>A pointer of one's own in place of the system's. Its parent stands at the lower left corner of the screen.</summary>
public class UICursor2 : Component
{
    protected override void OnEnable() => Window.ShowsCursor = false;
    protected override void OnDisable() => Window.ShowsCursor = true;
    protected override void Update() => Object.Position = UITools.GetPosition(InputControl.GetPosition());
}

/// <summary>Switches its object on or off when a button is not held, or Escape is pressed.</summary>
public class UIInputActive : Component
{
    const string Finger = "Fire1";
    /// <summary>The left, the right and the middle one of the mouse.</summary>
    static readonly string[] Buttons = [Finger, "Fire2", "Fire3"];

    public string key = Finger;
    public bool state;

    bool IsHeld => Input.ButtonHeld(Array.IndexOf(Buttons, key)) || key == Finger && Input.Touches.Count > 0;

    protected override void Update()
    {
        if (Input.WentDown(Key.Escape) || !IsHeld) Object.Active = state;
    }
}

/// <summary>Shrinks a widget that is wider than the screen.</summary>
public class UIAspectScale : Component
{
    /// <summary>Room that it needs beside its own width.</summary>
    public int extend;

    protected override void Update()
    {
        if (Get<Widget>() is { } widget) Object.Scale = new(MathF.Min(1, MathF.Ceiling(UITools.Width) / (widget.Width + extend)));
    }
}

/// <summary>Objects of a layout by number.</summary>
public class UIIndexer : Component
{
    [Record]
    public class ITEM
    {
        public int index;
        public SceneObject? obj;
    }

    public List<ITEM> items = [];

    public SceneObject? this[int index] => FIND(index)?.obj;

    public ITEM? FIND(int index) => items.Find(item => item.index == index);
    public int Count() => items.Count;
    public bool Remove(int index) => FIND(index) is { } item && items.Remove(item);

    public void Add(int index, SceneObject obj)
    {
        if (FIND(index) == null) items.Add(new() { index = index, obj = obj });
    }
}

/// <summary>An item that can be carried about, with handlers that a layout sets.</summary>
public class UIDragDropItemEventTrigger : DragItem
{
    public Callbacks onDragDropStart = new(), onDragDropMove = new(), onDragDropRelease = new(), onDragDropEnd = new();

    protected override void OnDragDropStart() => onDragDropStart.Run();
    protected override void OnDragDropEnd() => onDragDropEnd.Run();

    protected override void OnDragDropMove(Vector2 by)
    {
        base.OnDragDropMove(by);
        onDragDropMove.Run();
    }

    protected override void OnDragDropRelease(SceneObject? surface)
    {
        base.OnDragDropRelease(surface);
        onDragDropRelease.Run();
    }
}

/// <summary>A value with its unit, and in <see cref="option"/> how much it would rise or fall.</summary>
public class UIWidgetProperty : Component
{
    public enum SUFFIX { NONE, WEIGHT, TIME, RATE }

    public SUFFIX suffix;
    public SceneObject option = null!;
    public Label txt_value = null!, txt_gap = null!;
    public Sprite img_arrow = null!;

    protected override void Awake()
    {
        ShowOption(false);
        Set(0);
    }

    public void Set(string text) => txt_value.Text = text + suffix switch
    {
        SUFFIX.WEIGHT => Localization.Get("1034 kg"),
        SUFFIX.TIME => Localization.Get("1035 s"),
        SUFFIX.RATE => Localization.Get("1036 %"),
        _ => "",
    };
    public void Set(float value) => Set($"{value:0.#}");
    public void ShowOption(bool show) => option.Active = show;
    public void SetOption(bool up, float value) => SetOption(up, $"{value:0.#}");

    public void SetOption(bool up, string text) =>
        (txt_gap.Text, img_arrow.Image) = up ? ($"[23e8ff]+{text}[-]", "sort_rising") : ($"[ff5f11]-{text}[-]", "sort_falling");
}
