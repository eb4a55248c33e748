namespace Engine;

/// <summary>
/// Stages the objects below it by one clip: a camera's flight, a ship's arrival. It shows any moment that it is set to,
/// the first one as soon as it appears, and keeps the last.
/// </summary>
public sealed class Timeline : Poser
{
    /// <summary>The name of a clip in content/clips.</summary>
    public string Clip { get; set; } = "";

    /// <summary>Starts whenever the object appears.</summary>
    public bool PlayOnEnable { get; set; }

    public bool Playing { get; private set; }
    public float Duration => Track.Length;

    /// <summary>Seconds from its beginning. Setting it sends none of the events on the way.</summary>
    [Runtime]
    public float Time
    {
        get;
        set
        {
            field = Math.Clamp(value, 0, Duration);
            Mix(Track, field, loop: false, weight: 1);
            Pose();
        }
    }

    Clip Track => MotionFiles.Clip(Clip) ?? throw new InvalidDataException($"no clip '{Clip}' in content/clips");

    /// <summary>From its beginning.</summary>
    public void Play()
    {
        Time = 0;
        Playing = true;
    }

    public void Stop() => Playing = false;

    protected override void OnEnable()
    {
        base.OnEnable();
        Time = 0;
        Playing = PlayOnEnable;
    }

    public override void Advance(float seconds)
    {
        if (!Playing) return;
        float before = Time;
        Time += seconds;
        Playing = Time < Duration;
        Track.SendEvents(Object, before, Time, loop: false);
    }
}
