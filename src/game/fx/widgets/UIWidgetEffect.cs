using System.Numerics;
using Engine;

/// <summary>A shadow or outline behind the widget of its object, made of shifted copies of what the widget draws.</summary>
public abstract class UIWidgetEffect : Component
{
    public enum Effect { None, Shadow, Outline, Outline8 }

    static readonly Vector2[] Shifts = [new(1, -1), new(-1, 1), new(1, 1), new(-1, -1), new(-1, 0), new(1, 0), new(0, 1), new(0, -1)];

    public Effect mEffectStyle { get; set { field = value; Redraw(); } }
    public Color mEffectColor { get; set { field = value; Redraw(); } } = new(0, 0, 0, 1);
    public Vector2 mEffectDistance { get; set { field = value; Redraw(); } } = Vector2.One;

    protected override void OnEnable() => Hook(AddCopies);
    protected override void OnDisable() => Hook(null);

    void Hook(Action<WidgetMesh>? afterFill)
    {
        if (Get<Widget>() is not { } widget) return;
        widget.AfterFill = afterFill;
        widget.Changed();
    }

    void Redraw()
    {
        if (Running) Hook(AddCopies);
    }

    // Each pass moves the widget's own quads to the end, where they are drawn last, and turns those it leaves behind into a shadow.
    void AddCopies(WidgetMesh mesh)
    {
        int own = mesh.Count, passes = mEffectStyle switch { Effect.Shadow => 1, Effect.Outline => 4, Effect.Outline8 => 8, _ => 0 };
        for (int pass = 0; pass < passes; pass++)
        {
            for (int i = 0; i < own; i += 4) mesh.Add();
            var shadow = mesh.Vertices.AsSpan(pass * own, own);
            shadow.CopyTo(mesh.Vertices.AsSpan((pass + 1) * own));
            foreach (ref var vertex in shadow)
            {
                vertex.Place += Shifts[pass] * mEffectDistance;
                vertex.Color = mEffectColor with { A = mEffectColor.A * vertex.Color.A / 255 };
            }
        }
    }
}

public class UISpriteEffect : UIWidgetEffect;

public class UILabelEffect : UIWidgetEffect;
