using System.Numerics;

namespace Engine;

/// <summary>The few values that make day, evening and night. Night: how much windows and lamps shine, 0 to 1.</summary>
public readonly record struct Daylight(Vector3 ToSun, Vector3 Sun, Vector3 Sky, Vector3 Bounce, Vector3 Fill, Vector3 Fog, float Night)
{
    const int StepsAnHour = 6;
    /// <summary>So much of the light of a veiled sun comes from the sky.</summary>
    const float Scattered = .5f;

    // From the left of a camera that looks north-west.
    static readonly Vector3 High = Vector3.Normalize(new(-.42f, 1, -.62f)), Low = Vector3.Normalize(new(-.82f, .48f, -.46f));

    /// <summary>For pictures of single things, which keep their own colours.</summary>
    public static readonly Daylight Studio =
        new(High, new(1.02f, .88f, .62f), new(.50f, .52f, .62f), new(.58f, .50f, .42f), new(.26f, .25f, .27f), new(.70f, .89f, .96f), 0);
    public static readonly Daylight StudioByNight =
        new(High, new(.74f, .66f, .66f), new(.40f, .42f, .60f), new(.40f, .36f, .40f), new(.16f, .16f, .22f), new(.30f, .36f, .62f), .8f);
    public static readonly Daylight Day =
        new(High, new(1, .80f, .36f), new(.42f, .40f, .60f), new(.54f, .46f, .38f), new(.22f, .21f, .26f), new(.72f, .89f, .95f), 0);
    public static readonly Daylight Evening =
        new(Low, new(1.62f, 1, .22f), new(.25f, .21f, .43f), new(.46f, .29f, .28f), new(.15f, .11f, .23f), new(1, .77f, .60f), .7f);
    public static readonly Daylight Dark =
        new(High, new(.78f, .76f, .68f), new(.47f, .48f, .56f), new(.26f, .25f, .30f), new(.08f, .08f, .10f), new(.06f, .11f, .32f), 1);
    static readonly Daylight Dawn =
        new(High, new(.78f, .54f, .42f), new(.40f, .40f, .62f), new(.44f, .36f, .36f), new(.18f, .16f, .24f), new(.92f, .80f, .84f), .6f);

    static readonly (float Hour, Daylight Light)[] Course =
        [(0, Dark), (4.5f, Dark), (6, Dawn), (7, Day), (17, Day), (18.5f, Evening), (19.5f, Evening), (21, Dark), (24, Dark)];

    /// <summary>How far the colours of the night have taken the place of those of the day: not before the sun has gone.</summary>
    public float Moon => Math.Clamp((Night - Evening.Night) / (1 - Evening.Night), 0, 1);

    /// <summary>The light at an hour of the day. It changes in steps, so that the picture can be kept between them.</summary>
    public static Daylight At(float hour) => Between(MathF.Floor(Within(hour) * StepsAnHour) / StepsAnHour);

    /// <summary>Without steps, for a picture that is drawn anew in every frame.</summary>
    public static Daylight Exactly(float hour) => Between(Within(hour));

    static float Within(float hour) => (hour % 24 + 24) % 24;

    static Daylight Between(float hour)
    {
        int next = 1;
        while (next < Course.Length - 1 && Course[next].Hour <= hour) next++;
        var ((from, a), (to, b)) = (Course[next - 1], Course[next]);
        if (a == b) return a;
        float t = (hour - from) / (to - from);
        Vector3 sun = Vector3.Lerp(a.Sun, b.Sun, t), sky = Vector3.Lerp(a.Sky, b.Sky, t);
        // The sun has two places. On its way it stands behind a veil, so that no shadow is seen to jump.
        float veil = a.ToSun == b.ToSun ? 0 : 1 - MathF.Abs(2 * t - 1);
        return new(t < .5f ? a.ToSun : b.ToSun, sun * (1 - veil), sky + sun * (veil * Scattered), Vector3.Lerp(a.Bounce, b.Bounce, t),
            Vector3.Lerp(a.Fill, b.Fill, t), Vector3.Lerp(a.Fog, b.Fog, t), float.Lerp(a.Night, b.Night, t));
    }
}

/// <summary>The sun and sky of the town: <c>&lt;light hour="19"/&gt;</c>. The one enabled last counts; without any it is day.</summary>
public sealed class Light : Component
{
    public const float Noon = 12, Evening = 19, Midnight = 0;

    static readonly List<Light> All = [];

    public static Daylight Now => All.Count > 0 ? Daylight.At(All[^1].Hour) : Daylight.Day;

    /// <summary>By which the town is drawn.</summary>
    internal static Daylight Shown => All.Count == 0 || Gpu.Software ? Now : Daylight.Exactly(All[^1].Hour);

    /// <summary>0 to 24: day from 7 to 17, evening around 19, night from 21 to half past 4. It may be set in every frame.</summary>
    public float Hour { get; set; } = Noon;

    protected override void OnEnable() => All.Add(this);
    protected override void OnDisable() => All.Remove(this);
}
