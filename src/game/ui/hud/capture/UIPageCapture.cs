using System.Collections;
using System.Numerics;
using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>Takes a picture or a short film of the town as soon as it opens, and shows it. The player may then save it.</summary>
public class UIPageCapture : UIPageBase
{
    public enum MODE : byte { DEFAULT, GIF }

    const float HalfFlash = .15f, ClipSeconds = 1.5f;

    /// <summary>What the next opening takes.</summary>
    public static MODE Mode;
    /// <summary>Width to height of a picture for the contest.</summary>
    public static Vector2 CropRatio = new(4, 3);

    /// <summary>The taken picture in its frame.</summary>
    [Record]
    public class PREVIEW
    {
        public SceneObject main = null!, wait = null!;
        public UIClipPlayer player = null!;
        public Picture texture = null!;

        public bool IsOpen => main.Active;

        public void Open(TownClip clip)
        {
            Open();
            player.Play(clip);
        }

        public void Open(Texture picture)
        {
            Open();
            texture.Texture = picture;
        }

        void Open()
        {
            main.Active = true;
            wait.Active = false;
            player.Stop();
        }

        public void Close()
        {
            player.Stop();
            texture.Texture = null;
            main.Active = false;
        }
    }

    public PREVIEW preview = new();
    /// <summary>The page's controls, which are hidden from the shutter on.</summary>
    public Widget widgets = null!;
    public Widget flash = null!, rec = null!;
    /// <summary>The part of the film that is taken.</summary>
    public Sprite progress = null!;
    public Label message = null!;
    public UIWidgetFOV fov = null!;

    /// <summary>From the shutter until the preview has been left.</summary>
    [Runtime] public bool run;
    [Runtime] public TownClip? gif_clip;
    [Runtime] public Texture? screen_shot;

    public override void Open()
    {
        base.Open();
        GameEvent.Publish(PAGE_CAPTURE_OPEN, count: 1);
        UIWaterMark.Show(true);
        Forget();
        rec.Alpha = 0;
        preview.Close();
        fov.Initialize();
        StartRoutine(Mode == MODE.GIF ? CaptureGIF() : CaptureScreenShot());
    }

    public override void Close()
    {
        fov.Restore();
        UIWaterMark.Show(false);
        base.Close();
    }

    void Forget()
    {
        gif_clip = null;
        screen_shot?.Dispose();
        screen_shot = null;
        message.Text = "";
        progress.Amount = 0;
        run = false;
    }

    void Prepare()
    {
        Forget();
        run = true;
        widgets.Alpha = 0;
    }

    public void OnCapture()
    {
        if (!run) StartRoutine(CaptureGIF());
    }

    public void OnCaptureScreenShot()
    {
        if (!run) StartRoutine(CaptureScreenShot());
    }

    public void OnClose()
    {
        if (!run) Esc();
    }

    /// <summary>What the shutter takes.</summary>
    protected virtual Snapshot ScreenShot() => Town.Picture();

    /// <summary>Keeps a picture, flashes and shows it. The page's opening, the picture and its texture have a frame each: together they would be felt.</summary>
    IEnumerator CaptureScreenShot()
    {
        Prepare();
        yield return null;
        yield return Wait.EndOfFrame;
        using (var picture = ScreenShot())
        {
            yield return null;
            screen_shot = picture.ToTexture("picture of the town");
        }
        yield return StartRoutine(Flash());
        preview.Open(screen_shot);
    }

    IEnumerator Flash()
    {
        flash.Object.Active = true;
        flash.Alpha = 0;
        TweenAlpha.Begin(flash.Object, HalfFlash, 1);
        yield return HalfFlash;
        TweenAlpha.Begin(flash.Object, HalfFlash, 0);
        yield return HalfFlash;
        flash.Object.Active = false;
    }

    IEnumerator CaptureGIF()
    {
        Prepare();
        rec.Alpha = 1;
        yield return StartRoutine(Flash());
        var clip = new TownClip();
        for (float elapsed = 0; elapsed < ClipSeconds; elapsed = MathF.Min(elapsed + Time.RealDelta, ClipSeconds))
        {
            if (clip.IsDue(elapsed)) clip.Add(Town.Picture(quick: true));
            progress.Amount = elapsed / ClipSeconds;
            yield return null;
        }
        progress.Amount = 1;
        gif_clip = clip;
        rec.Alpha = 0;
        preview.Open(clip);
    }

    public virtual async void OnPreviewShare()
    {
        GameEvent.Publish(PAGE_CAPTURE_SHARE, count: 1);
        if (preview.wait.Active) return;        // it is being written
        var (clip, picture) = (gif_clip, screen_shot);
        if (clip == null && picture == null) return;
        preview.wait.Active = true;
        message.Text = Localization.Get("789 Saving...");
        // The player may have left meanwhile; what he asked for is saved all the same.
        bool saved;
        if (clip != null) saved = ShareSheet.Share("capture", "gif", await Task.Run(clip.Encode));
        else
        {
            using var pixels = Snapshot.Of(picture!);
            saved = ShareSheet.Share("pictures", "png", await Task.Run(pixels.ToPng));
        }
        if (this == null || gif_clip != clip || screen_shot != picture) return;
        if (saved)
        {
            OnPreviewClose();
            return;
        }
        // He may make room for it and try again.
        preview.wait.Active = false;
        message.Text = "";
    }

    public void OnPreviewClose()
    {
        preview.Close();
        TerminateCapture();
    }

    public virtual void TerminateCapture()
    {
        Forget();
        widgets.Alpha = 1;
        Esc();
    }

    /// <summary>While a picture is being taken there is no way back.</summary>
    public override void Esc()
    {
        if (!run) Leave();
        else if (preview.IsOpen) OnPreviewClose();
    }

    protected virtual void Leave() => UIPageManager.Instance.Open("view");

    /// <summary>Pictures of the town alone.</summary>
    protected static class Town
    {
        static float InterfaceDepth => UIPopupRoot.Instance.Get<Canvas>()!.Depth;

        public static Snapshot Picture(bool quick = false) => Picture(new(0, 0, Screen.Width, Screen.Height), quick);

        public static Snapshot Picture(Rect part, bool quick = false) =>
            Snapshot.OfScreen((int)part.X0, (int)part.Y0, (int)part.Width, (int)part.Height, below: InterfaceDepth, quick);
    }
}
