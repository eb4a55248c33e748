using System.Numerics;

namespace Engine;

/// <summary>A list or grid of any length in a scroll view. It keeps only the cells that can be seen, copies of one template.</summary>
public class ReuseGrid : Component
{
    readonly Dictionary<int, SceneObject> _live = [];
    readonly Stack<SceneObject> _pool = [];
    readonly List<int> _gone = [];
    ScrollView? _scroll;
    Action<SceneObject, int>? _fill;

    public SceneObject? Template { get; set; }
    public Vector2 Cell { get; set; } = new(100);
    public int Columns { get; set; } = 1;
    /// <summary>Room above the first and below the last row.</summary>
    public float Margin { get; set; }

    public int Count { get; private set; }

    /// <summary>The cells that exist at present, by index.</summary>
    public IReadOnlyDictionary<int, SceneObject> Live => _live;

    /// <summary>Shows this many cells from the start; <paramref name="fill"/> gets each cell and its index when it comes into view.</summary>
    public void Init(int count, Action<SceneObject, int> fill)
    {
        _fill = fill;
        SetCount(count);
        _scroll!.ResetPosition();
    }

    /// <summary>Shows another number of cells, filled anew; the list stays where it is as far as it can.</summary>
    public void SetCount(int count)
    {
        Count = count;
        if (_scroll == null)
        {
            _scroll = Object.GetInParents<ScrollView>() ?? throw new InvalidOperationException($"{Object.Path}: a list needs a scroll view around it");
            _scroll.Moved += Show;
            Template!.Active = false;
        }
        foreach (var cell in _live.Values) Store(cell);
        _live.Clear();
        int rows = (count + Columns - 1) / Columns;
        var at = Object.Position;
        _scroll.Bounds = new(at.X - Columns * Cell.X / 2, at.Y - rows * Cell.Y - 2 * Margin, at.X + Columns * Cell.X / 2, at.Y);
        _scroll.RestrictWithinBounds(instant: true);
        Show();
        _scroll.UpdateBars();
    }

    /// <summary>Fills the cells in view anew.</summary>
    public void Refresh()
    {
        foreach (var (index, cell) in _live) _fill!(cell, index);
    }

    /// <summary>Scrolls so that a cell stands in the middle, as far as the list allows.</summary>
    public void BringIntoView(int index)
    {
        float y = Object.Position.Y - Margin - (index / Columns + .5f) * Cell.Y;
        _scroll!.Stop();
        _scroll.MoveRelative(new(0, _scroll.Panel.ClipRect.Center.Y - y));
        _scroll.RestrictWithinBounds(instant: true);
    }

    void Store(SceneObject cell)
    {
        cell.Active = false;
        _pool.Push(cell);
    }

    void Show()
    {
        var region = _scroll!.Panel.ClipRect;
        float start = Object.Position.Y - Margin;
        int from = Math.Max(0, (int)MathF.Floor((start - region.Y1) / Cell.Y)) * Columns;
        int to = Math.Min(Count, ((int)MathF.Floor((start - region.Y0) / Cell.Y) + 1) * Columns);
        _gone.Clear();
        foreach (int index in _live.Keys) if (index < from || index >= to) _gone.Add(index);
        foreach (int index in _gone)
        {
            Store(_live[index]);
            _live.Remove(index);
        }
        for (int i = from; i < to; i++)
        {
            if (_live.ContainsKey(i)) continue;
            var cell = _pool.Count > 0 ? _pool.Pop() : Template!.Copy(Object);
            cell.Name = i.ToString();
            cell.Position = new((i % Columns - (Columns - 1) / 2f) * Cell.X, -Margin - (i / Columns + .5f) * Cell.Y, 0);
            cell.Active = true;
            _live[i] = cell;
            _fill!(cell, i);
        }
    }
}
