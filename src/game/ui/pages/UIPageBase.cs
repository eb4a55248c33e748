using Engine;

namespace TOWN;

/// <summary>Base of every page of the HUD: it fades in and out and brings the top bar along, or sends it away.</summary>
public class UIPageBase : Component
{
    /// <summary>While set, pages come and go without fading.</summary>
    public static bool fast;

    public bool open_top = true;
    public bool inactive_on_close = true;
    public float fade_time = .5f;

    public bool isCurrent() => UIPageManager.Instance.CurrentPage == Object;

    public virtual void Open()
    {
        TweenAlpha.Begin(Object, fast ? 0 : fade_time, 1);
        if (Object == UIPageManager.Instance.top || Object == UIPageManager.Instance.chat) return;
        if (open_top) UIPageManager.Instance.OpenTop();
        else UIPageManager.Instance.CloseTop();
    }

    public virtual void Close()
    {
        var fade = TweenAlpha.Begin(Object, fast ? 0 : fade_time, 0);
        if (fade.Playing) fade.Finished.Add(Closed);
        else Closed();
    }

    void Closed()
    {
        if (inactive_on_close) Object.Active = false;
    }

    public virtual void Esc() => UIPageManager.Instance.Default();

    /// <summary>The frame's touch, while no popup is open. True keeps it from the camera.</summary>
    public virtual bool Tick(bool point_on_ui) => point_on_ui;

    /// <summary>Forgets a touch that is under way.</summary>
    public virtual void Reset() { }
}
