using System.Collections;
using Engine;

/// <summary>The music of a small scene outside the town: one piece, round and round.</summary>
public class BGMPlayer : Singleton<BGMPlayer>
{
    public List<Sound> clips = [];
    public float rolloff = .3f, master_volume = .35f;
    public string default_clip = "bgm_0";

    AudioSource source => Object.GetOrAdd<AudioSource>();

    public Sound? Get(string clip) => clips.Find(known => known.Name == clip);

    /// <summary>An unknown name ends in silence.</summary>
    public void Play(string clip) => Run(_PlayFade(Get(clip)));

    /// <param name="entry">At once and at the present level, instead of fading over.</param>
    public void DefaultPlay(bool entry)
    {
        StopRoutines();
        if (entry) source.Play(Get(default_clip), loop: true);
        else Play(default_clip);
    }

    public void Stop() => Run(source.FadeOut(rolloff));
    public void FadeVolume(float volume, float time) => source.FadeTo(volume, time);

    void Run(IEnumerator change)
    {
        StopRoutines();
        StartRoutine(change);
    }

    IEnumerator _PlayFade(Sound? next)
    {
        yield return source.FadeOut(rolloff);
        source.Play(next, loop: true);
        FadeVolume(master_volume, rolloff);
    }
}

public class BGMAutoPlay : Component
{
    public string clip = "";

    protected override void Start() => BGMPlayer.Instance.Play(clip);
}
