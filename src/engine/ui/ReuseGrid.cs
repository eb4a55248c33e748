using System.Numerics;

namespace Engine;

/// <summary>
/// A list or grid of any length in a scroll view, running the way that scrolls. It keeps only the cells that can be seen, copies of one
/// template, each named after its index.
/// </summary>
public class ReuseGrid : Component
{
    readonly Dictionary<int, SceneObject> _live = [];
    readonly Stack<SceneObject> _pool = [];
    readonly List<int> _indexes = [];
    /// <summary>Where each line begins, and the last one ends, if they differ in length.</summary>
    readonly List<float> _starts = [];
    Action<SceneObject, int>? _fill;

    public SceneObject? Template { get; set; }
    /// <summary>Makes cells instead of the template.</summary>
    [Runtime] public Func<SceneObject>? Create { get; set; }
    public Vector2 Cell { get; set; } = new(100);
    /// <summary>Cells side by side across the way of scrolling.</summary>
    public int Columns { get; set; } = 1;
    /// <summary>Room before the first and after the last line.</summary>
    public float Margin { get; set; }

    /// <summary>Shown while there are no cells.</summary>
    public SceneObject? Empty { get; set; }
    /// <summary>The room of each cell along a list of one column, where they differ. Cells are stretched to it.</summary>
    [Runtime] public Func<int, float>? LengthOf { get; set; }

    public int Count { get; private set; }

    /// <summary>Somebody has said how its cells are filled.</summary>
    public bool Ready => _fill != null;

    /// <summary>The cells that exist at present, by index.</summary>
    public IReadOnlyDictionary<int, SceneObject> Live => _live;

    public ScrollView Scroll => field ??= Object.GetInParents<ScrollView>()
        ?? throw new InvalidOperationException($"{Object.Path}: a list needs a scroll view around it");

    bool Sideways => Scroll.Horizontal;
    float Pitch => Sideways ? Cell.X : Cell.Y;

    float StartOf(int line) => LengthOf == null ? line * Pitch : _starts[Math.Clamp(line, 0, Count)];
    float PlaceIn(int line, float share) => float.Lerp(StartOf(line), StartOf(line + 1), share);

    int LineAt(float along)
    {
        if (LengthOf == null) return (int)MathF.Floor(along / Pitch);
        int found = _starts.BinarySearch(along);
        return found >= 0 ? found : ~found - 1;
    }

    /// <summary>Where the list begins, in the panel: the middle of its upper or left edge.</summary>
    Vector2 Origin => Sideways ? new(Scroll.Panel.Rect.X0, Scroll.Panel.Rect.Center.Y) : new(Object.Position.X, Object.Position.Y);

    /// <summary>The part of the list's length that is in view, counted from its first line.</summary>
    (float From, float To) Seen
    {
        get
        {
            var region = Scroll.Panel.ClipRect;
            float from = (Sideways ? region.X0 - Origin.X : Origin.Y - region.Y1) - Margin;
            return (from, from + (Sideways ? region.Width : region.Height));
        }
    }

    /// <summary>Shows this many cells from the start; <paramref name="fill"/> gets each cell and its index when it comes into view.</summary>
    public void Init(int count, Action<SceneObject, int> fill)
    {
        if (!Ready)
        {
            Scroll.Moved += Show;
            Scroll.Resized += () =>
            {
                Arrange();
                Fit();
            };
        }
        if (Template != null) Template.Active = false;
        _fill = fill;
        SetCount(0);
        Scroll.ResetPosition();
        SetCount(count);
    }

    /// <summary>Shows another number of cells, filled anew. The list stays where it is as far as it can, and each cell with its index.</summary>
    public void SetCount(int count)
    {
        Count = count;
        if (Empty != null) Empty.Active = count == 0;
        Measure();
        Keep(0, count);
        Arrange();
        Refresh();
        Fit();
    }

    void Arrange()
    {
        foreach (var (index, cell) in _live) Place(cell, index);
    }

    /// <summary>Tells the scroll view how far the list reaches, and fills what is in view.</summary>
    void Fit()
    {
        float length = StartOf((Count + Columns - 1) / Columns) + 2 * Margin;
        float half = Columns * (Sideways ? Cell.Y : Cell.X) / 2;
        Scroll.Bounds = (Sideways ? new Rect(0, -half, length, half) : new Rect(-half, -length, half, 0)).Move(Origin);
        Scroll.RestrictWithinBounds(instant: true);
        Show();
        Scroll.UpdateScrollbars();
    }

    /// <summary>Fills the cells in view anew.</summary>
    public void Refresh()
    {
        foreach (var (index, cell) in _live) _fill!(cell, index);
    }

    /// <summary>Scrolls so that a cell stands at a place of the view (0 first, 1 last), as far as the list allows.</summary>
    public void BringIntoView(int index, float place = .5f) => ShowAt(OffsetOf(index, place));

    /// <summary>The clip offset of the panel at which a cell stands there.</summary>
    public Vector2 OffsetOf(int index, float place)
    {
        var (from, to) = Seen;
        float way = PlaceIn(index / Columns, place) - float.Lerp(from + Margin, to - Margin, place);
        float last = MathF.Max(-Margin, (Sideways ? Scroll.Bounds.Width : Scroll.Bounds.Height) - Margin - (to - from));
        way = Math.Clamp(from + way, -Margin, last) - from;
        return Scroll.Panel.ClipOffset + (Sideways ? new(way, 0) : new Vector2(0, -way));
    }

    public void ShowAt(Vector2 clipOffset)
    {
        Scroll.StopScroll();
        Scroll.MoveRelative(Scroll.Panel.ClipOffset - clipOffset);
    }

    void Keep(int from, int to)
    {
        _indexes.Clear();
        foreach (int index in _live.Keys) if (index < from || index >= to) _indexes.Add(index);
        foreach (int index in _indexes)
        {
            _live.Remove(index, out var cell);
            cell!.Active = false;
            _pool.Push(cell);
        }
    }

    void Show()
    {
        int from = Math.Max(0, LineAt(Seen.From)) * Columns;
        int to = Math.Min(Count, (LineAt(Seen.To) + 1) * Columns);
        Keep(from, to);
        for (int i = from; i < to; i++)
        {
            if (_live.ContainsKey(i)) continue;
            var cell = _live[i] = _pool.Count > 0 ? _pool.Pop() : Create?.Invoke() ?? Template!.Copy(Object);
            cell.SetParent(Object);
            cell.Name = i.ToString();
            Place(cell, i);
            cell.Active = true;
            _fill!(cell, i);
        }
    }

    void Measure()
    {
        _starts.Clear();
        if (LengthOf == null) return;
        _starts.Add(0);
        for (int i = 0; i < Count; i++) _starts.Add(_starts[i] + LengthOf(i));
    }

    void Place(SceneObject cell, int index)
    {
        if (LengthOf != null && Template != null)
        {
            float more = StartOf(index + 1) - StartOf(index) - Pitch;
            cell.Get<Widget>()!.Size = Template.Get<Widget>()!.Size + (Sideways ? new(more, 0) : new Vector2(0, more));
        }
        float along = Margin + PlaceIn(index / Columns, .5f), across = index % Columns - (Columns - 1) / 2f;
        var place = Origin + (Sideways ? new(along, -across * Cell.Y) : new Vector2(across * Cell.X, -along));
        cell.Position = new(place.X - Object.Position.X, place.Y - Object.Position.Y, 0);
    }
}
