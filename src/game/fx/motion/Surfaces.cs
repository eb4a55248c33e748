using System.Numerics;
using Engine;

// Models carry colours and no textures, so whatever moves a texture does it on the Picture of its object.

/// <summary>Shows pictures in turn.</summary>
public class TextureAnimation : Component
{
    public Texture[] textures = [];
    /// <summary>Seconds for each.</summary>
    public float duration = .13f;

    float time;
    int index;

    protected override void Update()
    {
        time += Time.Delta;
        if (time < duration || Get<Picture>() is not { } render) return;
        time = 0;
        index = (index + 1) % textures.Length;
        render.Texture = textures[index];
    }
}

/// <summary>Slides the shown part over its picture.</summary>
public class TextureTiling : Component
{
    public float time_scale = 1;
    /// <summary>Picture sizes a second.</summary>
    public Vector2 offset;

    protected override void Update()
    {
        if (Get<Picture>() is { } render) render.Part = render.Part.Move(Time.Delta * time_scale * offset);
    }
}

/// <summary>Hands on a picture that others exchange.</summary>
public class AnimatedTexture : Component
{
    public Texture? texture;
    public Picture? renderer;

    protected override void LateUpdate()
    {
        if (renderer != null && texture != null) renderer.Texture = texture;
    }
}

/// <summary>Lets a picture of water flow sideways; all of one speed flow in step.</summary>
public class WaterShaderConfig : Component
{
    public float speed = 1;
    public Vector2 offset;

    protected override void Update()
    {
        if (Get<Picture>() is not { } water) return;
        offset.X = (float)(Time.Now * speed % 1);
        water.Part = water.Part.Move(offset - new Vector2(water.Part.X0, water.Part.Y0));
    }
}

/// <summary>A light that pulses around its model.</summary>
public class RimLitAni : Component
{
    const float Brightest = 2, Swing = 3, Pace = 5;

    protected override void Update()
    {
        float falloff = Brightest + Swing * MathF.Abs((float)Math.Sin(Pace * Time.Now));
        if (Get<Model>() is { } model) model.Outline = Color.White with { A = Brightest / falloff };
    }
}

/// <summary>Holds its widget at a depth. Models need none: they hide each other by their distance.</summary>
public class MaterialRenderQueue : Component
{
    public int value;

    protected override void Update()
    {
        if (Get<Widget>() is { } widget) widget.Depth = value;
    }
}

/// <summary>Gives its widget a depth at the start.</summary>
public class MeshRendererSortingHelper : Component
{
    public int sortingOrder;

    protected override void Start() => SetSortingLayerAndOrder();

    public void SetSortingLayerAndOrder()
    {
        if (Get<Widget>() is { } widget) widget.Depth = sortingOrder;
    }
}

/// <summary>For a tree whose pictures show textures of their own: frees each when its object is destroyed.</summary>
public class AutoDestroyMaterials : Component
{
    public bool IsRoot = true;

    protected override void Start()
    {
        if (!IsRoot) return;
        foreach (var picture in Object.GetAllBelow<Picture>(inactive: true))
            if (picture.Object != Object) picture.Object.Add(new AutoDestroyMaterials { IsRoot = false });
    }

    protected override void OnDestroy()
    {
        foreach (var picture in Object.Components.OfType<Picture>()) picture.Texture?.Dispose();
    }
}
