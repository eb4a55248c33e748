using System.Numerics;
using Engine;

/// <summary>A picture of content/ui/popup_bg, held only while it is seen. No layout has one at present.</summary>
public class UITextureDynamicLoad : Component
{
    public string file = "";

    string Path => "ui/popup_bg/" + file;

    protected override void OnEnable()
    {
        if (Get<Picture>() is { } picture) picture.Texture = Resources.Load<Texture>(Path);
    }

    protected override void OnDisable()
    {
        if (Get<Picture>() is not { Texture: { } texture } picture) return;
        picture.Texture = null;
        texture.Dispose();
        Resources.Forget<Texture>(Path);
    }
}

public class UITextureDynamicLoadWithFadeIn : UITextureDynamicLoad
{
    protected override void OnEnable()
    {
        base.OnEnable();
        Get<TweenAlpha>()?.PlayFromStart();
    }
}

/// <summary>Shows textures in turn.</summary>
public class UITextureAni : Component
{
    public Texture[] textures = [];
    public float duration = .13f;

    float time;
    int index;

    protected override void Update()
    {
        if (textures.Length == 0 || (time += Time.Delta) < duration) return;
        time = 0;
        index = (index + 1) % textures.Length;
        if (Get<Picture>() is { } picture) picture.Texture = textures[index];
    }
}

/// <summary>Lets a pattern drift, repeated as often as the picture is stretched.</summary>
public class UITextureTiling : Component
{
    public Vector2 speed;

    protected override void Update()
    {
        if (Get<Picture>() is not { } picture) return;
        float x = (float)(Time.Now * speed.X % 1), y = (float)(Time.Now * speed.Y % 1), height = picture.Part.Height;
        picture.Part = new(x, y, x + Object.Scale.X / Object.Scale.Y * height, y + height);
    }
}
