using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

// The picture story with which a new game begins, and the panel that closes the story.
public partial class Chapter
{
    public const string IntroClip = "intro_ani";
    const string Arrival = "1000_Intro";
    const float CaptionFade = .3f;

    public INTRO intro = new();
    public POPUP popup = new();

    [Record]
    public class INTRO
    {
        /// <summary>Where its pictures are put: under the blocker.</summary>
        public SceneObject stage = null!;
        public SceneObject skip = null!;
        [Runtime] public SceneObject main = null!, notice = null!;
        [Runtime] public ClipPlayer animation = null!;
        [Runtime] public Label label = null!;
        /// <summary>Shows who wrote the words of the caption.</summary>
        [Runtime] public Widget npc = null!;

        public void Load()
        {
            main = Widget.AddChild(stage, Resources.Load<SceneObject>("ui/tutorial/Intro_new")!);
            stage.Get<Widget>()!.TouchLayout();
            animation = main.FindDeep(IntroClip)!.Get<ClipPlayer>()!;
            label = main.FindDeep("Label")!.Get<Label>()!;
            npc = main.FindDeep("npc_txt")!.Get<Widget>()!;
            notice = main.FindDeep("bubble")!;
            label.Alpha = npc.Alpha = 0;
            notice.Scale = Vector3.Zero;
        }

        public void PauseAt(float seconds)
        {
            animation[IntroClip]!.Time = seconds;
            animation[IntroClip]!.Speed = 0;
        }

        public void Resume() => animation[IntroClip]!.Speed = 1;
    }

    [Record]
    public class POPUP
    {
        public SceneObject main = null!, name = null!;
        public Label nickname = null!;
    }

    static BGMManager Music => BGMManager.Instance;

    IEnumerator Intro(ChapterData row)
    {
        Preferences.Delete(ActionTownNudge.CoolTimesKey);
        OwnsScreen = true;
        Pages.FastOpen(-1);
        BlockActive(true);
        intro.skip.Active = true;
        StartRoutine(nameof(IntroSkip));
        intro.Load();
        while (!SceneTown.done) yield return null;

        yield return InTheCity();
        yield return TheLetter();
        yield return TheCrossing();

        CloseIntro();
        yield return null;
        EndIntro(row.id);
    }

    IEnumerator InTheCity()
    {
        intro.animation.Play(IntroClip);
        TurnOnCutSceneObject(Arrival);
        Music.PlaySub("introBG_0", false);
        yield return 4f;
        intro.PauseAt(4);
        yield return Captions("INTORO_0", "INTORO_1");
        intro.Resume();
        FadeMusic(0, 3.5f);
        yield return 3.5f;

        intro.PauseAt(7.5f);
        Music.PlaySub("introBG_1", false);
        PlaySound("bell_1");
        intro.notice.ScaleTo(1, CaptionFade).Eased(Ease.OutBack);
        yield return 1.5f;
        intro.notice.ScaleTo(0, CaptionFade);
        yield return .5f;
    }

    IEnumerator TheLetter()
    {
        const float FirstPage = 11.5f;
        intro.Resume();
        yield return .2f;
        PlaySound("swish");
        yield return 1.8f;
        intro.PauseAt(9.5f);
        yield return Captions("INTORO_2");
        yield return TurnPage();
        PlaySound("page_1");
        yield return 1f;

        string[] pages = ["INTORO_3", "INTORO_4", "INTORO_5", "INTORO_6"];
        foreach (var (number, page) in pages.Index())
        {
            intro.PauseAt(FirstPage + number);
            intro.npc.FadeTo(1, CaptionFade);
            PlaySound("pop_4");
            yield return Caption(page);
            intro.npc.FadeTo(0, CaptionFade);
            yield return TurnPage();
        }
    }

    IEnumerator TheCrossing()
    {
        intro.PauseAt(15.5f);
        Music.main_bgm.IsFirstForce = true;
        Music.PlayMain(false);
        Music.source.Volume = 0;
        FadeMusic(.2f, 3);
        yield return Captions("INTORO_7", "INTORO_8", "INTORO_9");
        intro.Resume();
        yield return .5f;
        PlaySound("stinger_2");
        yield return 1f;
        PlaySound("water_1");
        yield return 1f;
        Music.SpecialBGMVolumeUp();
        while (intro.animation.Playing) yield return null;
    }

    static void FadeMusic(float level, float seconds)
    {
        if (!Music.IsOff()) Music.Fade(level, seconds);
    }

    IEnumerator TurnPage()
    {
        intro.Resume();
        PlaySound("swish");
        yield return 1f;
    }

    IEnumerator Captions(params string[] keys)
    {
        foreach (string key in keys)
        {
            PlaySound("click_1");
            yield return Caption(key);
        }
    }

    IEnumerator Caption(string key)
    {
        var label = intro.label;
        while (label.Alpha > 0) yield return null;
        label.Text = GetTutorialScript(key);
        label.FadeTo(1, CaptionFade);
        while (label.Alpha < 1) yield return null;
        while (!Input.AnyDown || Input.WentDown(Key.Escape) || Popups.IsOpen()) yield return null;
        label.FadeTo(0, CaptionFade);
    }

    void CloseIntro()
    {
        intro.main.Destroy();
        intro.skip.Active = false;
        StopRoutine(nameof(IntroSkip));
    }

    void EndIntro(int row)
    {
        current = null;
        USER.User.me.tutorial.Index++;
        OwnsScreen = false;
        BlockActive(false);
        Next(row);
    }

    /// <summary>Escape asks to skip, unless it is closing that very question.</summary>
    IEnumerator IntroSkip()
    {
        while (true)
        {
            while (!Input.WentDown(Key.Escape) || Popups.IsOpen()) yield return null;
            while (Input.Held(Key.Escape)) yield return null;
            yield return null;
            OnIntroSkip();
        }
    }

    public void OnIntroSkip()
    {
        if (intro.skip.Active) AskToSkip(SkipIntro);
    }

    void SkipIntro()
    {
        if (!intro.skip.Active) return;
        StopRoutine(nameof(Intro));
        CloseIntro();
        Music.PlayMain(false);
        EndIntro(OpeningId);
    }

    IEnumerator Outro()
    {
        Begin();
        yield return StartRoutine(nameof(Celebration));
        End(false);
    }

    IEnumerator Celebration()
    {
        popup.nickname.Text = UserHelper.GetName();
        popup.main.Active = popup.name.Active = true;
        while (popup.main.Active) yield return null;
    }

    void OnCloseCelebration() => popup.main.Active = false;
}
