using Engine;
using TOWN;

/// <summary>
/// Where Escape goes, one receiver a press: a search that is being typed or the newest <see cref="UIButtonEsc"/> as it goes down; else, when it
/// is let go, the top popup, the town's handlers or the HUD page.
/// </summary>
public class BackKey : Component
{
    /// <summary>The key does nothing while one of these answers true: a tutorial step, a purchase under way.</summary>
    public static readonly List<Func<bool>> Locks = [];
    /// <summary>Asked in order while no popup is open; one that answers false has taken the key.</summary>
    public static readonly List<Func<bool>> Handlers = [];

    bool _taken;

    static BackKey() => World.Emptied += static () =>
    {
        Locks.Clear();
        Handlers.Clear();
    };

    // What is in the player's hand would lose the window that it came from.
    static bool Locked => Pointer.IgnoreAll || DragItem.AnyCarried || Locks.Exists(static locked => locked());

    static bool ClearSearch() => Pointer.Selected != null && Pointer.Selected.Get<InputField>() is { } field && field.Clear();

    protected override void Update()
    {
        UIButtonEnter.Follow();
        if (Input.WentDown(Key.Escape)) _taken = Locked || ClearSearch() || UIButtonEsc.Click();
        if (!Input.WentUp(Key.Escape) || _taken || Locked) return;
        if (UIPopupRoot.Instance.GetOpenList() is { } top) top.Esc();
        else if (Handlers.TrueForAll(static passes => passes())) UIPageManager.Instance.Esc();
    }
}

/// <summary>A button that the back key clicks while it is the newest of its kind on the screen.</summary>
public class UIButtonEsc : Component
{
    static readonly List<UIButtonEsc> Shown = [];

    public static UIButtonEsc? current => Shown.Count > 0 ? Shown[^1] : null;

    protected override void OnEnable() => Shown.Add(this);
    protected override void OnDisable() => Shown.Remove(this);

    // While an answer is awaited it takes the key, and does nothing.
    internal static bool Click() => current != null && !IsCovered(current) && (IsWaiting || current.Object.Send("OnClick"));

    static bool IsWaiting => NetWait.Instance != null && NetWait.Instance.IsShow();

    // Part of a popup with another one over it.
    static bool IsCovered(UIButtonEsc button) =>
        button.Object.GetInParents<UIPopupBase>() is { } popup && popup != UIPopupRoot.Instance.GetOpenList();
}

/// <summary>
/// The one button of a window that only gives or tells. Enter clicks it, too, unless a line is being typed. As with clicks, whoever has begun to strike
/// the key before the button came up, and goes on, has read nothing: it waits until he pauses.
/// </summary>
public class UIButtonEnter : Component
{
    /// <summary>Seconds between two strikes of a hand that goes on.</summary>
    const float LongestRest = .7f;

    static double _last;
    /// <summary>The frame of the first strike in the present row.</summary>
    static int _began;

    int _shown;

    protected override void OnEnable() => _shown = Time.Frame;

    protected override void Update()
    {
        Follow();
        // As for clicks, a ReadFirst that is switched off leaves its button out.
        bool hears = _began > _shown || Get<ReadFirst>() is { Enabled: false };
        if (hears && Input.WentDown(Key.Enter) && Pointer.Selected == null) Pointer.Click(Get<Widget>()!);
    }

    /// <summary>To be called in every frame, also while there is no such button.</summary>
    internal static void Follow()
    {
        if (!Input.WentDown(Key.Enter)) return;
        if (Math.Abs(Time.RealNow - _last) > LongestRest) _began = Time.Frame;
        _last = Time.RealNow;
    }
}
