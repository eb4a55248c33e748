using Engine;
using R3;

namespace TOWN;

/// <summary>Shows one page of the HUD at a time, with the top bar and the chat panel beside it. Pages are the children of its object.</summary>
public class UIPageManager : Component
{
    /// <summary>The pages that code knows by index; the others follow. One without a layout leaves its place empty.</summary>
    static readonly string[] Numbered = ["center", "friend", "view", "store"];

    public static UIPageManager Instance { get; private set; } = null!;

    public SceneObject? top { get; private set; }
    public SceneObject? chat { get; private set; }
    public SceneObject?[] pages { get; private set; } = [];

    /// <summary>The shown page; -1 for none.</summary>
    [Runtime] public int Current { get; set; } = -1;
    public SceneObject? CurrentPage => Current >= 0 && Current < pages.Length ? pages[Current] : null;

    /// <summary>Who gets the town's input. With the HUD hidden that is the first page, so that the town can still be touched.</summary>
    public UIPageBase? current_page { get; private set; }
    public bool loaded_complete { get; private set; }

    protected override void Awake()
    {
        Instance = this;
        top = Object.Find("top");
        chat = Object.Find("chat");
        pages = [.. Numbered.Select(Object.Find), .. Object.Children.Where(page => page != top && page != chat && !Numbered.Contains(page.Name))];
        GameEvent.onLoadComplete.Subscribe(_ => loaded_complete = true).AddTo(this);
    }

    /// <summary>Whoever sends the HUD away need not remember to bring it back: it returns once nothing on the screen wants it gone.</summary>
    protected override void LateUpdate()
    {
        if (Current < 0 && loaded_complete && SceneTown.done && !Pointer.IgnoreAll && !Chapter.HoldsScreen
            && !SceneTown.Instance.HudRests && !UIPopupRoot.Instance.HidesPage) Default();
    }

    public void Open(int index, object? data = null)
    {
        if (index == Current) return;
        Tell(CurrentPage, "Close");
        Current = index;
        current_page = null;
        if (index < 0 && SceneTown.owner) CloseTop();
        if (data == null) Show(CurrentPage, "Open");
        else Show(CurrentPage, "OpenWithData", data);
        // A page may have opened another while it opened.
        var page = pages[Math.Max(0, Current)];
        current_page = page != null ? page.Get<UIPageBase>() : null;
    }

    public void Open(string name, object? data = null)
    {
        if (Array.FindIndex(pages, page => page != null && page.Name == name) is >= 0 and var index) Open(index, data);
        else Log.Error($"There is no page '{name}'");
    }

    public void Default()
    {
        SceneTown.default_page = SceneTown.owner ? 0 : 1;
        Open(SceneTown.default_page);
    }

    public void FastOpen(int index) => WithoutFading(() => Open(index));
    public void FastOpen(string name) => WithoutFading(() => Open(name));
    public void FastDefault() => WithoutFading(Default);

    static void WithoutFading(Action change)
    {
        UIPageBase.fast = true;
        try { change(); }
        finally { UIPageBase.fast = false; }
    }

    public void Esc()
    {
        Reset();        // what is let go after that was no tap on the page to come
        Tell(CurrentPage, "Esc");
    }

    /// <summary>Hands the frame's touch to the page; true when it has taken it, and the camera must not move.</summary>
    public bool Tick(bool point_on_ui) => loaded_complete && current_page != null && current_page.Tick(point_on_ui);

    public void Reset()
    {
        if (loaded_complete && current_page != null) current_page.Reset();
    }

    public void OpenTop() => Show(top, "Open");
    public void CloseTop() => Tell(top, "Close");
    public void OpenChat(bool quick) => Show(chat, quick ? "FadeIn" : "Open");
    public void CloseChat(bool quick) => Tell(chat, quick ? "FadeOut" : "Close");

    static void Show(SceneObject? page, string message, params ReadOnlySpan<object?> data)
    {
        if (page == null) return;
        page.Active = true;
        page.Send(message, data);
    }

    static void Tell(SceneObject? page, string message)
    {
        if (page != null && page.Active) page.Send(message);
    }
}
