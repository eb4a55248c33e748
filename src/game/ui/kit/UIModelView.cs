using System.Numerics;
using Engine;

/// <summary>A model inside a popup (the template ModelView), which the player turns by dragging.</summary>
public class UIModelView : Component
{
    const float DegreesPerPixel = .6f, Room = 1.12f;
    /// <summary>Each view has a stage of its own, far under the island and out of the others' sight.</summary>
    const float StageDepth = -200, StageDistance = 200;

    static readonly List<UIModelView> Staged = [];

    /// <summary>How steeply it is seen from above, in degrees.</summary>
    public float pitch = 24;
    /// <summary>Degrees a second that it turns by itself.</summary>
    public float spin;
    /// <summary>Off where another component reads the pointer.</summary>
    public bool draggable = true;

    SceneObject? _stage, _table;
    Texture? _picture;
    float _distance;

    /// <summary>What the model stands on and turns with; null while nothing is shown.</summary>
    public SceneObject? Table => _table;
    public Camera Camera { get; private set; } = null!;

    /// <summary>Shows a model until the view is hidden. The caller may dress it and play clips.</summary>
    public Model Show(string source)
    {
        var model = Model.Make(source);
        Show(model.Object);
        return model;
    }

    /// <summary>Shows an object with all models below it. The view destroys it when it is hidden.</summary>
    /// <param name="subject">It becomes a child of <see cref="Table"/>.</param>
    /// <param name="leastDistance">Keeps the camera from blowing a small thing up to the size of a large one.</param>
    public void Show(SceneObject subject, float leastDistance = 0)
    {
        Clear();
        _stage = new SceneObject("model view");
        _table = new SceneObject("turntable", _stage);
        subject.SetParent(_table);
        subject.Position = Vector3.Zero;
        subject.SetLayerDeep(Layers.Preview);

        var corners = subject.GetAllBelow<Model>().SelectMany(model => Corners(model.Bounds)).ToList();
        var low = corners.Aggregate(Vector3.Min);
        var high = corners.Aggregate(Vector3.Max);
        subject.Position = -(low + high) / 2;
        _table.Angles = new(0, 168, 0);         // as on its icon
        _stage.Position = new(TakePlace() * StageDistance, StageDepth, 0);
        Film(_stage, high - low, leastDistance);
    }

    public void Clear()
    {
        if (_stage != null) _stage.DestroyNow();
        if (Staged.IndexOf(this) is >= 0 and var place) Staged[place] = null!;
        if (Get<Picture>() is { } picture) picture.Texture = null;
        _picture?.Dispose();
        _picture = null;
    }

    static IEnumerable<Vector3> Corners(Bounds bounds) => Enumerable.Range(0, 8).Select(corner => bounds[corner]);

    int TakePlace()
    {
        if (!Staged.Exists(view => view == null)) Staged.Add(null!);
        int place = Staged.FindIndex(view => view == null);
        Staged[place] = this;
        return place;
    }

    void Film(SceneObject stage, Vector3 size, float leastDistance)
    {
        var picture = Get<Picture>()!;
        if (picture.Canvas != null) picture.Canvas.LayoutNow();
        var pixels = Vector2.Max(Vector2.One, picture.Size * Screen.Height / Canvas.Height);
        picture.Texture = _picture = new("model view", (int)pixels.X, (int)pixels.Y);
        Camera = new SceneObject("camera", stage)
            .Add(new Camera { Mask = 1u << Layers.Preview, Target = _picture });

        // However it is turned, the model stays within an upright cylinder.
        float width = new Vector2(size.X, size.Z).Length();
        var (sin, cos) = MathF.SinCos(float.DegreesToRadians(pitch));
        float height = MathF.Max(size.Y * cos + width * sin, width * pixels.Y / pixels.X);
        float fitting = Room * height / 2 / MathF.Tan(float.DegreesToRadians(Camera.FieldOfView / 2));
        _distance = MathF.Max(fitting, leastDistance);
        Camera.Near = _distance / 4;
        Camera.Far = _distance * 2;
        TiltTo(pitch);
    }

    public void TiltTo(float degrees)
    {
        pitch = degrees;
        if (_stage != null) Camera.Aim(_stage.Position, _distance, pitch: pitch);
    }

    void OnDrag(Vector2 by)
    {
        if (draggable) TurnBy(-by.X * DegreesPerPixel);
    }

    protected override void Update() => TurnBy(spin * Time.Delta);

    void TurnBy(float degrees)
    {
        if (_table != null && degrees != 0) _table.Rotation *= Turn.FromAngles(new(0, degrees, 0));
    }

    protected override void OnDisable() => Clear();
}
