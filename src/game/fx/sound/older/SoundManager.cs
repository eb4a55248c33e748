using System.Collections;
using Engine;

/// <summary>Effects as they were called once: by a part of their name, and as loud as the caller wants.</summary>
public class SoundManager : Singleton<SoundManager>
{
    public Sound[] clips = [];

    public void Play(string name, float volume)
    {
        var fitting = Array.FindAll(clips, clip => clip.Name.Contains(name, StringComparison.Ordinal));
        if (fitting.Length > 0) SoundManager2.Instance.Source.PlayOnce(fitting[Dice.Range(0, fitting.Length)], volume);
    }
}

/// <summary>Beside a timeline, it gives the clip a voice: the event "Sound bell_1" plays that effect at the player's level.</summary>
public class SoundManagerBinding : Component
{
    void Sound(string key) => SoundManager2.Instance.Play(key);
}

/// <summary>Times the pulse of a motor, for whatever machine has one. A new pulse takes the place of the last.</summary>
public class DeviceVibrate : Singleton<DeviceVibrate>
{
    Routine? _pulse;

    public bool IsOn { get; private set; }

    /// <summary>Both in seconds.</summary>
    public static void Play(float time, float delay)
    {
        Instance._pulse?.Stop();
        Instance.IsOn = false;
        Instance._pulse = Instance.StartRoutine(Instance._Play(time, delay));
    }

    IEnumerator _Play(float time, float delay)
    {
        if (delay > 0) yield return delay;
        IsOn = true;
        yield return time;
        IsOn = false;
    }
}
