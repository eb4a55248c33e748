using System.Numerics;
using Engine;

/// <summary>A tiller that appears under the finger, and tells how far it is dragged to the side.</summary>
public class UIWidgetBoatControl : Component
{
    const float DegreesAUnit = -.4f, FadeSeconds = .2f;

    public Widget root = null!;
    public SceneObject key = null!;
    public SceneObject[] dot = [];
    public bool Play;

    [Runtime] public float Value { get; private set; }

    public void OnPress(bool down)
    {
        if (!Play) return;
        root.Object.KillTweens();
        Steer(0);
        if (!down)
        {
            root.FadeTo(0, FadeSeconds);
            return;
        }
        root.Alpha = 1;
        root.Object.WorldPosition = root.Canvas!.ToWorld(Input.Mouse);
    }

    public void OnDrag(Vector2 units)
    {
        if (Play) Steer(Value + units.X);
    }

    void Steer(float offset)
    {
        Value = offset;
        key.Angles = new(0, 0, offset * DegreesAUnit);
        foreach (var (i, mark) in dot.Index())
            mark.Position = mark.Position with { X = offset * (1 - MathF.Sin(MathF.PI / 2 * i / dot.Length)) };
    }
}

/// <summary>A bar of health that follows something in the town.</summary>
public class UIWidgetRedaguHealth : Component
{
    public Sprite bar = null!;
    public Tween tween = null!;
    public Vector3 offset;

    SceneObject? target;
    int total = 1;

    public void OnInit(int hp, SceneObject target)
    {
        total = Math.Max(1, hp);
        this.target = target;
        OnHit(hp);
    }

    public void OnHit(int hp) => bar.Amount = hp / (float)total;
    public void Show() => Get<Widget>()!.Alpha = 1;
    public void Hide() => Get<Widget>()!.Alpha = 0;

    protected override void OnEnable() => tween.PlayFromStart();

    protected override void Update()
    {
        if (target != null) Object.Position = UITools.GetPosition(target) + offset;
    }
}

/// <summary>How many hits came in a row, and how long the row may still go on.</summary>
public class UIWidgetCombo : Component
{
    public Label count = null!;
    public Sprite timer = null!;
    public Tween tween = null!;

    public void Time(float left) => timer.Amount = left;

    public void Set(int combo)
    {
        Object.Active = true;
        count.Text = $"{combo}";
        tween.PlayFromStart();
    }
}
