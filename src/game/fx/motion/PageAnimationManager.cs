using System.Collections;
using Engine;

/// <summary>
/// Opens queued pages in turn; each first closes the one that is open. It begins with its first page.
/// </summary>
public class PageAnimationManager : Singleton<PageAnimationManager>
{
    public PageAnimation[] pages = [];
    [Runtime] public PageAnimation? current_page;

    readonly List<PageAnimation> next_pages = [];
    /// <summary>What a change of pages has gathered to close and to open.</summary>
    readonly List<PageAnimation> _currentPages = [], _nextPages = [];

    protected override void Start()
    {
        foreach (var page in pages) page.Object.Active = true;
        Play(pages.FirstOrDefault());
    }

    public void Initialize() => pages[0].openStart?.Invoke();

    public PageAnimation? Get(string name) => Array.Find(pages, page => IsNamed(page, name));

    public void Clear() => next_pages.Clear();
    public void Add(string name) => Add(Get(name));

    public void Add(PageAnimation? page)
    {
        if (page != null) next_pages.AddOnce(page);
    }

    /// <summary>A run that is under way begins again.</summary>
    public void Play()
    {
        StopRoutines();
        StartRoutine(Run());
    }

    public void Play(string name) => Play(Get(name));

    public void Play(PageAnimation? page)
    {
        Clear();
        Add(page);
        Play();
    }

    public void Reset()
    {
        _currentPages.Clear();
        _nextPages.Clear();
    }

    public void AddCurrent(PageAnimation? page)
    {
        if (page == null) return;
        page.SetBackward();
        _currentPages.Add(page);
    }

    public void AddNext(PageAnimation? page)
    {
        if (page == null) return;
        page.SetForward();
        _nextPages.Add(page);
    }

    public void ChangePage(PageAnimation? current, PageAnimation? next) => Change([current], next);
    public void OnEnter() => Change([pages[0]], pages[1]);
    public void OnExit() => Change([pages[2], pages[1]], pages[0]);

    public void ChangePage(string current, string next)
    {
        var leaving = Array.FindLast(pages, page => IsNamed(page, current));
        var coming = Array.FindLast(pages, page => !IsNamed(page, current) && IsNamed(page, next));
        if (leaving != null || coming != null) ChangePage(leaving, coming);
    }

    static bool IsNamed(PageAnimation page, string name) => page.Name.Equals(name, StringComparison.OrdinalIgnoreCase);

    void Change(PageAnimation?[] leaving, PageAnimation? coming)
    {
        Reset();
        foreach (var page in leaving) AddCurrent(page);
        AddNext(coming);
        Play();
    }

    IEnumerator Run()
    {
        PageAnimation[] leaving = [.. _currentPages], coming = [.. _nextPages];
        Reset();
        foreach (var page in leaving) yield return Close(page);
        foreach (var page in coming) yield return Open(page);
        for (int i = 0; i < next_pages.Count; i++)
        {
            yield return Close(current_page);
            yield return Open(next_pages[i]);
        }
        Clear();
    }

    IEnumerator Close(PageAnimation? page)
    {
        if (page == null) yield break;
        page.SetBackward();
        page.closeStart?.Invoke();
        while (page != null && !page.UpdateClips(Time.Delta)) yield return null;
        if (page != null) page.closeComplete?.Invoke();
        if (page == current_page) current_page = null;
    }

    IEnumerator Open(PageAnimation? page)
    {
        if (page == null) yield break;
        page.SetForward();
        page.openStart?.Invoke();
        while (page != null && !page.UpdateClips(Time.Delta)) yield return null;
        if (page != null) page.openComplete?.Invoke();
        current_page = page;
    }
}
