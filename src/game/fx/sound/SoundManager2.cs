using System.Collections;
using Engine;

/// <summary>Plays every sound effect of the game, by the name of its recipe, at the level the player chose.</summary>
public class SoundManager2 : Singleton<SoundManager2>
{
    /// <summary>Effects that are made ready at the start, so that the first tap is heard at once.</summary>
    public List<Sound> package = [];
    /// <summary>An advertisement is playing: whoever loops a sound of their own holds it back.</summary>
    [Runtime] public bool isStop;

    float _volume = 1, custom_volume = 1;

    public static new SoundManager2 Instance => Audio.Of<SoundManager2>();

    public AudioSource Source => Object.GetOrAdd<AudioSource>();

    /// <summary>Reads the level that is heard; sets the base level under the player's.</summary>
    [Runtime]
    public float Volume { get => _volume * custom_volume; set => _volume = value; }

    protected override void Start() => VOLUE_SET(USER.Option.Instance.sound_effect_volume);

    public bool IsOff() => custom_volume <= 0;

    public Sound? FindClip(string key) => Resources.Load<Sound>("sounds/" + key);

    /// <summary>One of the known keys, by chance.</summary>
    public void Play(params string[] keys)
    {
        var known = keys.Select(FindClip).OfType<Sound>().ToList();
        if (known.Count > 0) Play(known[known.Count == 1 ? 0 : Dice.Range(0, known.Count)]);
    }

    /// <summary>All effects play at the player's level; <paramref name="volume"/> is not heard.</summary>
    public void Play(Sound? clip, float volume = 1)
    {
        if (IsOff() || isStop || clip == null) return;
        Source.Priority = 50;
        Source.Pitch = 1;
        Source.PlayOnce(clip, Volume);
    }

    public void VOLUE_SET(float volume)
    {
        custom_volume = volume;
        Source.Volume = Volume;
        BGMManager.Instance.VOLUME_EFFECT_SET(volume);
    }

    public void AdStart()
    {
        StopRoutines();
        isStop = true;
        Source.Stop();
    }

    public void AdEnd() => StartRoutine(_AD_END());

    IEnumerator _AD_END()
    {
        yield return .2f;
        isStop = false;
    }
}

/// <summary>The music player and the effects come into being together, when the first of them is wanted.</summary>
static class Audio
{
    public static T Of<T>() where T : Singleton<T>
    {
        if (Singleton<T>.Instance == null) SceneFiles.Place("system/audio", Scene.Active);
        return Singleton<T>.Instance!;
    }

    public static Tweener FadeTo(this AudioSource source, float level, float seconds) =>
        Tweens.Number(() => source.Volume, value => source.Volume = value, level, seconds).For(source.Object);

    public static IEnumerator FadeOut(this AudioSource source, float seconds)
    {
        if (!source.Playing) yield break;
        source.Object.KillTweens();
        source.FadeTo(0, seconds);
        yield return seconds;
        source.Object.KillTweens();
        source.Volume = 0;
        source.Stop();
    }

    public static void Play(this AudioSource source, Sound? clip, bool loop)
    {
        // The lists of pieces are older than what a host offers under the same names.
        source.Clip = clip == null ? null : Resources.Load<Sound>("sounds/music/" + clip.Name) ?? Resources.Load<Sound>("sounds/" + clip.Name) ?? clip;
        source.Loop = loop;
        source.Play();
    }
}
