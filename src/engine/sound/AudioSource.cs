using System.Numerics;

namespace Engine;

/// <summary>
/// Plays a sound, and any number of short ones over it. Switching it off ends them all. Without a sound device everything
/// lasts as long as it would be heard.
/// </summary>
public class AudioSource : Component
{
    Mixer.Voice? _voice;
    int _ticket;

    public Sound? Clip { get; set; }
    /// <summary>0 to 1; heard at once, also by what plays already.</summary>
    public float Volume { get; set; } = 1;
    /// <summary>1 as recorded, 2 an octave up and twice as fast.</summary>
    public float Pitch { get; set; } = 1;
    public bool Loop { get; set; }
    /// <summary>0 to 255; when too much sounds at once, the highest number gives way.</summary>
    public int Priority { get; set; } = 128;
    /// <summary>How far from the listener it falls silent; 0 is heard everywhere alike.</summary>
    public float MaxDistance { get; set; }

    /// <summary>Whether the clip plays; short sounds do not count.</summary>
    public bool Playing => _voice is { IsPlaying: true } voice && voice.Ticket == _ticket;

    /// <summary>Seconds of the clip that have been played.</summary>
    public float PlaybackTime => Playing ? (float)_voice!.Seconds : 0;

    /// <summary>Plays the clip from its beginning. With a fade, it comes in over what the source played before while that goes out.</summary>
    public void Play(float fade = 0)
    {
        if (Playing) _voice!.End(fade);
        _voice = Begin(Clip, 1, Loop, fade);
        _ticket = _voice?.Ticket ?? 0;
    }

    /// <summary>
    /// Plays a short sound once, over everything else. None begins in a minimised window: they would all be heard together on the player's return.
    /// </summary>
    public void PlayOnce(Sound? sound, float volume = 1)
    {
        if (!World.Paused) Begin(sound, volume, loop: false, fade: 0);
    }

    /// <summary>Ends the clip and every short sound.</summary>
    public void Stop() => Mixer.End(this);

    // A neighbour's hook may play it while their object is being switched on, before this component's turn has come.
    Mixer.Voice? Begin(Sound? sound, float volume, bool loop, float fade) =>
        sound != null && Enabled && Object.ActiveInTree ? Mixer.Play(this, sound, volume, loop, fade) : null;

    protected override void OnDisable() => Stop();

    internal void Place(Mixer.Voice voice)
    {
        float gain = Math.Max(Volume, 0) * voice.Volume, side = 0;
        if (MaxDistance > 0 && AudioListener.Current is { } ears)
        {
            var to = Object.WorldPosition - ears.Object.WorldPosition;
            float far = to.Length();
            gain *= Math.Max(0, 1 - far / MaxDistance);
            side = Vector3.Dot(to, ears.Object.Right) / Math.Max(far, MaxDistance / 4) * .6f;
        }
        voice.Left = gain * Math.Min(1, 1 - side);
        voice.Right = gain * Math.Min(1, 1 + side);
        voice.Pitch = Pitch;
        if (ReferenceEquals(voice, _voice) && voice.Ticket == _ticket) voice.Loop = Loop;
    }
}

/// <summary>The ears in the town. The one switched on last listens.</summary>
public sealed class AudioListener : Component
{
    static readonly List<AudioListener> Listening = [];

    internal static AudioListener? Current => Listening.Count > 0 ? Listening[^1] : null;

    protected override void OnEnable() => Listening.Add(this);
    protected override void OnDisable() => Listening.Remove(this);
}
