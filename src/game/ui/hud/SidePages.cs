using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The bar of counters beside a page. It stays active while hidden, so that they go on counting.</summary>
public class UIPageTop : UIPageBase
{
    public Widget panel = null!, icon = null!;

    public UIPageTop() => inactive_on_close = false;

    public void Show(bool shown) => panel.Alpha = shown ? 1 : 0;
    public void ShowRank(bool shown) => icon.Alpha = shown ? 1 : 0;
}

/// <summary>The chat beside the town. Fading hides it for a while; only <see cref="Close"/> means that the player has shut it.</summary>
public class UIPageChat : UIPageBase
{
    public static bool open;

    public SceneObject main = null!;

    public override void Open() => Slide(true);
    public override void Close() => Slide(false);
    public void FadeIn() => base.Open();
    public void FadeOut() => base.Close();

    void Slide(bool shown)
    {
        open = shown;
        if (shown) FadeIn();
        else FadeOut();
        TweenPosition.Begin(main, fade_time, shown ? Vector3.Zero : new(-500, 0, 0));
        if (main.Active) main.Send(shown ? "Open" : "Close");
    }
}

/// <summary>Folds the side menu of a page; all pages fold together.</summary>
public class UIPageSideMenu : Component
{
    public static bool open;

    public SceneObject on_icon = null!, off_icon = null!, menu = null!;

    protected override void OnEnable() => Refresh();

    public void Init() => Refresh();
    public void Refresh() => (on_icon.Active, menu.Active, off_icon.Active) = (open, open, !open);

    public void Go()
    {
        open = !open;
        Refresh();
    }
}
