using Engine;

/// <summary>
/// A strip of tabs (the template Tabs): the toggles among its children, counted from 0. A tab may hold objects named
/// "mark" and "lock".
/// </summary>
public class UITabs : Component
{
    public const int None = -1;

    /// <summary>One for each tab, shown while that is selected. Tabs that only filter a list have none.</summary>
    public SceneObject[] pages = [];
    /// <summary>How many tabs are seen at a time; 0 for all.</summary>
    public int at_a_time;
    /// <summary>The buttons that leaf through a long strip. Each is marked when a tab on its side is.</summary>
    public SceneObject? previous, next;

    /// <summary>Hears of the tab that the player, or <see cref="Select"/>, has chosen.</summary>
    [Runtime] public Action<int>? onSelect;

    readonly Dictionary<int, string?> _refusals = [];
    int _firstSeen;

    public int Current { get; private set; } = None;

    public IReadOnlyList<Toggle> Tabs =>
        field ??= [.. Object.Children.Select(tab => tab.Get<Toggle>()).OfType<Toggle>()];

    protected override void Awake()
    {
        foreach (var (index, tab) in Tabs.Index())
            tab.Change.Add(() =>
            {
                if (tab.Value) Choose(index);
            });
    }

    public void Select(int index)
    {
        Show(index);
        onSelect?.Invoke(index);
    }

    /// <summary>Selects a tab, or <see cref="None"/>, and tells nobody.</summary>
    public void Show(int index)
    {
        Current = index;
        Highlight();
        foreach (var (number, page) in pages.Index()) page.Active = number == index;
        if (at_a_time > 0 && index != None) LeafTo(index - index % at_a_time);
    }

    /// <summary>The dot that says that something waits behind a tab.</summary>
    public void SetMark(int index, bool marked)
    {
        Tabs[index].Object.Find("mark")!.Active = marked;
        ShowArrows();
    }

    /// <summary>A locked tab answers a tap with this sentence. Null unlocks it.</summary>
    public void SetLock(int index, string? refusal)
    {
        _refusals[index] = refusal;
        Tabs[index].Object.Find("lock")!.Active = refusal != null;
    }

    /// <summary>Shows the next tabs of a long strip (1) or the ones before (-1).</summary>
    public void Leaf(int way)
    {
        int first = _firstSeen + way * at_a_time;
        if (first >= 0 && first < Tabs.Count) LeafTo(first);
    }

    /// <summary>Selects a tab as a tap does: not if it is locked.</summary>
    public void Choose(int index)
    {
        if (_refusals.GetValueOrDefault(index) is not { } refusal)
        {
            Select(index);
            return;
        }
        Highlight();
        UIToast.Message(refusal);
    }

    void Highlight()
    {
        foreach (var (index, tab) in Tabs.Index()) tab.Set(index == Current, notify: false);
    }

    void LeafTo(int first)
    {
        _firstSeen = first;
        foreach (var (index, tab) in Tabs.Index()) tab.Object.Active = index >= first && index < first + at_a_time;
        ShowArrows();
    }

    void ShowArrows()
    {
        if (previous != null) ShowArrow(previous, Tabs.Take(_firstSeen));
        if (next != null) ShowArrow(next, Tabs.Skip(_firstSeen + at_a_time));
    }

    static void ShowArrow(SceneObject arrow, IEnumerable<Toggle> beyond)
    {
        arrow.Active = beyond.Any();
        arrow.Find("mark")!.Active = beyond.Any(tab => tab.Object.Find("mark")!.Active);
    }
}
