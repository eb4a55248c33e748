using System.Numerics;

namespace Engine;

/// <summary>Shows a texture of its own: a photo, the picture of a camera. Costs a draw call.</summary>
public class Picture : Widget
{
    [Authored] Rect _part = new(0, 0, 1, 1);
    [Authored] FillWay _way;
    [Authored] float _amount = 1;

    public Texture? Texture
    {
        get;
        set
        {
            if (field == value) return;
            if (field != null) field.Changed -= Changed;
            field = value;
            if (value != null && Running) value.Changed += Changed;
            ContentChanged();
        }
    }

    /// <summary>The part of the texture that is shown, 0 to 1 from the lower left; beyond that it ends, or repeats if it was made so.</summary>
    public Rect Part { get => _part; set { if (_part != value) { _part = value; Changed(); } } }

    /// <summary>Shown part of the rectangle, as with a <see cref="Sprite"/>; a clock is not possible here.</summary>
    public FillWay Way { get => _way; set { if (_way != value) { _way = value; Changed(); } } }
    public float Amount { get => _amount; set { if (_amount != value) { _amount = Math.Clamp(value, 0, 1); Changed(); } } }

    /// <summary>A camera draws into the texture in every frame.</summary>
    public bool Live { get; set; }

    public override Vector2 NaturalSize(float limit) => Texture is { } t ? new(t.Width, t.Height) : Vector2.Zero;
    protected internal override Texture? Source => Texture;

    protected override void Fill(WidgetMesh mesh)
    {
        if (Texture is not { Id: not 0 } texture) return;
        var p = _part.Filled(_way, _amount);
        // What a camera has drawn begins with its bottom row, a file with its top row.
        var (top, bottom) = texture.IsDrawn ? (p.Y1, p.Y0) : (1 - p.Y1, 1 - p.Y0);
        mesh.Quad(Rect.Filled(_way, _amount), new(0, p.X0, top, p.X1, bottom, 0, 0), Tint, Tint);
    }

    protected override void OnEnable()
    {
        base.OnEnable();
        if (Texture != null) Texture.Changed += Changed;
        Changed();
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        if (Texture != null) Texture.Changed -= Changed;
    }

    protected internal override void Update()
    {
        if (Live) Changed();
    }
}
