using Engine;

namespace TOWN;

/// <summary>A short film of the town in small frames, which runs for ever.</summary>
public sealed class TownClip
{
    const int Height = 270, HundredthsPerFrame = 10;
    public const float SecondsPerFrame = HundredthsPerFrame / 100f;

    public readonly List<byte[]> frames = [];
    public int width, height;

    /// <summary>Whether it is time for another frame.</summary>
    public bool IsDue(float elapsed) => elapsed >= frames.Count * SecondsPerFrame;

    public void Add(Snapshot picture)
    {
        using (picture)
        {
            // The window may change its size meanwhile.
            if (frames.Count == 0) (width, height) = (picture.Width * Height / picture.Height, Height);
            using var small = picture.Scaled(width, height);
            frames.Add(small.Pixels());
        }
    }

    public byte[] Encode() => AnimatedPicture.Encode(frames, width, height, HundredthsPerFrame);
}

/// <summary>Plays a film on a picture, in a loop from its start.</summary>
public class UIClipPlayer : Component
{
    Picture Screen => Get<Picture>()!;

    TownClip? _clip;
    Texture? _texture;
    float _time;
    int _shown;

    public void Play(TownClip clip)
    {
        Stop();
        _clip = clip;
        _texture = new("film of the town", clip.width, clip.height);
        _time = 0;
        _shown = -1;
        Screen.Texture = _texture;
        Show();
    }

    public void Stop()
    {
        if (_texture != null && Screen.Texture == _texture) Screen.Texture = null;
        _texture?.Dispose();
        _clip = null;
        _texture = null;
    }

    protected override void Update()
    {
        _time += Time.RealDelta;
        Show();
    }

    void Show()
    {
        if (_clip is not { frames.Count: > 0 } clip || _texture == null) return;
        int frame = (int)(_time / TownClip.SecondsPerFrame) % clip.frames.Count;
        if (frame == _shown) return;
        _shown = frame;
        _texture.Write(clip.frames[frame]);
    }

    protected override void OnDisable() => Stop();
}
