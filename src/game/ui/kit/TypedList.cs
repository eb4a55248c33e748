using Engine;

/// <summary>The items of a <c>list</c> element. Rows are used again, so each is filled whole every time.</summary>
public sealed class TypedList<T>(ReuseGrid grid, Action<UIWidgetHelper, T> fill)
{
    List<T> _all = [], _shown = [];
    Action? _loadMore;

    /// <summary>Sorts the items: <c>all => all.OrderBy(mail => mail.time)</c>.</summary>
    public Func<IEnumerable<T>, IEnumerable<T>>? Order { get; set; }

    /// <summary>The text of an item that <see cref="Search"/> looks through.</summary>
    public Func<T, string>? SearchText { get; init; }

    /// <summary>The room that an item takes in the list, where rows differ. Its row is stretched to that.</summary>
    public Func<T, float>? Height { get; init; }

    /// <summary>What is listed, in its order.</summary>
    public IReadOnlyList<T> Items => _shown;

    public string Searched { get; private set; } = "";

    /// <summary>What stands in the place of an empty list, where its layout has a text for that.</summary>
    public void SayWhyEmpty(string key) => grid.Empty!.GetWidgetHelper().SetTextKey("txt_empty", key);

    /// <summary>Lists these items from the top.</summary>
    /// <param name="loadMore">Runs once when the last row comes into view, to fetch what is then appended.</param>
    public void Show(IEnumerable<T> items, Action? loadMore = null)
    {
        _all = [.. items];
        _loadMore = loadMore;
        List(fromTop: true);
    }

    /// <summary>Lists nothing while the items are on their way, and does not say that there are none.</summary>
    public void Await()
    {
        Show([]);
        grid.Empty!.Active = false;
    }

    /// <summary>Lists these items, and stays where the player has scrolled to.</summary>
    public void Update(IEnumerable<T> items, Action? loadMore = null)
    {
        _loadMore = loadMore ?? _loadMore;
        _all = [.. items];
        Refresh();
    }

    public void Append(IEnumerable<T> items, Action? loadMore = null)
    {
        _loadMore = loadMore;
        Update(_all.Concat(items));
    }

    /// <summary>What was to be appended has not come: it is asked for again when the last row next comes into view.</summary>
    public void TryAgain(Action loadMore) => _loadMore = loadMore;

    /// <summary>Sorts and fills the same items again, after they have changed.</summary>
    public void Refresh() => List(fromTop: !grid.Ready);

    /// <summary>Lists only the items whose text holds this; "" lists all.</summary>
    public void Search(string text)
    {
        Searched = text.Trim();
        List(fromTop: true);
    }

    /// <summary>The item of a row, or of any object in one.</summary>
    public T ItemOf(SceneObject inRow)
    {
        for (var row = inRow; row != null; row = row.Parent)
            if (row.Parent == grid.Object) return _shown[grid.Live.First(live => live.Value == row).Key];
        throw new ArgumentException($"{inRow.Path} is in no row of {grid.Object.Name}");
    }

    /// <summary>Scrolls to the first item that fits, and gives its row; null when none is listed.</summary>
    public SceneObject? ScrollTo(Predicate<T> fits)
    {
        int index = _shown.FindIndex(fits);
        if (index < 0) return null;
        grid.BringIntoView(index);
        return grid.Live[index];
    }

    void List(bool fromTop)
    {
        var found = _all.Where(IsFound);
        _shown = [.. Order?.Invoke(found) ?? found];
        grid.LengthOf = Height == null ? null : index => Height(_shown[index]);
        if (fromTop) grid.Init(_shown.Count, Fill);
        else grid.SetCount(_shown.Count);
    }

    bool IsFound(T item) =>
        SearchText == null || SearchText(item).Contains(Searched, StringComparison.OrdinalIgnoreCase);

    void Fill(SceneObject row, int index)
    {
        fill(row.GetWidgetHelper(), _shown[index]);
        // Not at once: an answer that is at hand would change the list while its rows are being made.
        if (index == _shown.Count - 1 && _loadMore != null) Tweens.After(0, LoadMore);
    }

    void LoadMore()
    {
        if (grid == null || !grid.Live.ContainsKey(_shown.Count - 1)) return;
        var load = _loadMore;
        _loadMore = null;
        load?.Invoke();
    }
}
