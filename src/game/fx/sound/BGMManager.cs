using System.Collections;
using Engine;

/// <summary>
/// The music of the whole run: the title piece, then the main sequences by chance, or the piece of a story scene. Now and then the
/// music steps back for the sounds of the island ("deco"), which follow the level of the effects.
/// </summary>
public class BGMManager : Singleton<BGMManager>
{
    const float DecoFadeTime = 2;

    [Record] public class BGM_SEQUENCE { public List<Sound> clips = []; }
    [Record] public class BGM_ITEM { public Sound? clip; }
    [Record] public class VOLUME { public float bgm_scale = 1, deco_scale = 1; }

    [Record]
    public class MAIN_BGM
    {
        /// <summary>The next choice is the first sequence.</summary>
        public bool IsFirstForce;
        public int current = -1;
        public List<BGM_SEQUENCE> sequences = [];

        /// <summary>Never the same twice in a row, where there is a choice.</summary>
        public BGM_SEQUENCE? Get()
        {
            if (sequences.Count == 0) return null;
            int next = 0;
            if (sequences.Count > 1 && !IsFirstForce)
                do next = Dice.Range(0, sequences.Count); while (next == current);
            IsFirstForce = false;
            return sequences[current = next];
        }
    }

    [Record]
    public class SUB_BGM
    {
        public List<Sound> clips = [];
        public Sound? select;

        public bool Select(string name) => (select = clips.Find(clip => clip.Name == name)) != null;
    }

    [Record]
    public class DECO
    {
        public List<BGM_ITEM> bgms = [];
        /// <summary>The shortest and longest pause, in seconds.</summary>
        public List<float> delay = [60, 120];
        /// <summary>The fewest and most clips in a row.</summary>
        public List<int> loop = [1, 1];
    }

    public MAIN_BGM main_bgm = new();
    public SUB_BGM sub_bgm = new();
    public DECO deco = new();
    public VOLUME volume = new();
    public float master_volume = .1f;
    public AudioSource source = null!, deco_source = null!;
    public float rolloff = .3f;

    bool isBgmDownForDeco, isDecoDown, isDecoOff;
    float custom_bgm_volume = 1, custom_effect_volume = 1;
    Routine? _music;

    public static new BGMManager Instance => Audio.Of<BGMManager>();

    float Level => master_volume * custom_bgm_volume * (isBgmDownForDeco && !isDecoOff ? volume.bgm_scale : 1);
    float DecoLevel => master_volume * volume.deco_scale * custom_effect_volume;

    protected override void Start()
    {
        if (_music == null) Switch(_Title());
        StartRoutine(_PlayDeco());
        VOLUME_BGM_SET(USER.Option.Instance.sound_bgm_volume);
    }

    public bool IsOff() => custom_bgm_volume <= 0;

    public void PlayMain(bool fade) => Switch(_PlayForMain(fade));

    /// <summary>Loops a piece until the main music is asked for; an unknown name changes nothing.</summary>
    public void PlaySub(string name, bool fade)
    {
        if (sub_bgm.Select(name)) Switch(_PlayForSub(sub_bgm.select, fade));
    }

    public void Stop() => Switch(source.FadeOut(rolloff));

    // One routine owns the music at a time.
    void Switch(IEnumerator music)
    {
        _music?.Stop();
        _music = StartRoutine(music);
    }

    IEnumerator _Title()
    {
        sub_bgm.Select("title");
        source.Play(sub_bgm.select, loop: false);
        while (source.Playing) yield return null;
        main_bgm.IsFirstForce = true;
        yield return _PlayForMain(fade: false);
    }

    IEnumerator _PlayForMain(bool fade)
    {
        if (fade) yield return source.FadeOut(rolloff);
        SetLevel(Level);
        while (true)
        {
            foreach (var clip in main_bgm.Get()?.clips ?? [])
            {
                source.Play(clip, loop: false);
                while (source.Playing) yield return null;
            }
            yield return null;
        }
    }

    IEnumerator _PlayForSub(Sound? piece, bool fade)
    {
        if (fade) yield return source.FadeOut(rolloff);
        source.Play(piece, loop: true);
        Fade(Level, rolloff);
    }

    IEnumerator _PlayDeco()
    {
        while (deco.bgms.Count > 0)
        {
            yield return Dice.Range(deco.delay[0], deco.delay[1]);
            isBgmDownForDeco = true;
            isDecoDown = false;
            deco_source.Volume = 0;
            Fade(Level, DecoFadeTime);
            if (!isDecoOff) DecoFade(DecoLevel, DecoFadeTime);
            for (int left = Dice.Range(deco.loop[0], deco.loop[1] + 1); left > 0; left--)
            {
                var clip = deco.bgms[Dice.Range(0, deco.bgms.Count)].clip!;
                deco_source.Play(clip, loop: false);
                while (deco_source.Playing && (left > 1 || clip.Length - deco_source.PlaybackTime > DecoFadeTime)) yield return null;
            }
            isBgmDownForDeco = false;
            isDecoDown = true;
            DecoFade(0, DecoFadeTime);
            Fade(Level, DecoFadeTime);
        }
    }

    public void Fade(float end, float duration)
    {
        source.Object.KillTweens();
        source.FadeTo(end, duration);
    }

    public void DecoFade(float end, float duration)
    {
        deco_source.Object.KillTweens();
        deco_source.FadeTo(end, duration);
    }

    // A fade that ran on would undo what the player has just set.
    void SetLevel(float level)
    {
        source.Object.KillTweens();
        source.Volume = level;
    }

    void SetDeco(bool off, float level)
    {
        isDecoOff = off;
        if (isDecoDown && !off) return;
        deco_source.Object.KillTweens();
        deco_source.Volume = level;
    }

    public void PlayDeco() => SetDeco(off: false, DecoLevel);
    public void StopDeco() => SetDeco(off: true, 0);

    public void VOLUME_EFFECT_SET(float v)
    {
        custom_effect_volume = v;
        SetDeco(off: v <= 0, DecoLevel);
    }

    public void VOLUME_BGM_SET(float v)
    {
        custom_bgm_volume = v;
        SetLevel(Level);
    }

    public void VOLUME_MASTER_SETTING(float v)
    {
        master_volume = v;
        SetLevel(Level);
    }

    /// <summary>Makes room for a celebration.</summary>
    public void SpecialBGMVolumeDown() => SetLevel(master_volume * custom_bgm_volume * volume.bgm_scale);
    public void SpecialBGMVolumeUp() => Fade(Level, 2);

    public void AdStart()
    {
        StopRoutines();
        isBgmDownForDeco = false;
        source.Stop();
        deco_source.Stop();
    }

    public void AdEnd()
    {
        StopRoutines();
        StartRoutine(_AD_END());
    }

    IEnumerator _AD_END()
    {
        yield return .2f;
        PlayMain(fade: false);
        StartRoutine(_PlayDeco());
    }
}
