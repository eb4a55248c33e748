using System.Numerics;

namespace Engine;

/// <summary>
/// A list of any length made of the few children that it has: one that leaves the region on one side comes back on the other and is
/// filled anew. Steps that subclasses change: <see cref="Sort"/>, <see cref="Wrap"/>, <see cref="UpdateItem"/>.
/// </summary>
public class WrapContent : Component
{
    protected readonly List<SceneObject> Items = [];
    ScrollView? _scroll;

    /// <summary>Distance from one item to the next along the list.</summary>
    public int ItemSize { get; set; } = 100;
    /// <summary>Switches items off that cannot be seen.</summary>
    public bool Cull { get; set; } = true;
    /// <summary>First and last index; equal ones mean that there is no end. Going down, indexes count 0, -1, -2.</summary>
    public int MinIndex { get; set; }
    public int MaxIndex { get; set; }
    /// <summary>Leaves inactive children out.</summary>
    public bool HideInactive { get; set; }

    /// <summary>Fills an item: the object, its place among the children, its index in the list.</summary>
    [Runtime] public Action<SceneObject, int, int>? OnInitializeItem { get; set; }

    protected ScrollView Scroll => _scroll ??= Object.GetInParents<ScrollView>()
        ?? throw new InvalidOperationException($"{Object.Path}: a wrapping list needs a scroll view around it");
    protected bool Horizontal => Scroll.Horizontal;

    protected internal override void Start()
    {
        Sort();
        Follow();
        Wrap();
    }

    /// <summary>From now on the list wraps as it is scrolled.</summary>
    protected void Follow() => Scroll.Panel.ClipMoved += OnMove;

    protected override void OnDestroy()
    {
        if (_scroll != null) _scroll.Panel.ClipMoved -= OnMove;
    }

    protected virtual void OnMove(Panel panel) => Wrap();

    /// <summary>Takes the children in the order in which they lie, and puts them side by side from the start.</summary>
    public virtual void Sort()
    {
        Items.Clear();
        foreach (var child in Object.Children) if (child.Active || !HideInactive) Items.Add(child);
        var sorted = Items.OrderBy(item => Horizontal ? item.Position.X : -item.Position.Y).ToArray();
        Items.Clear();
        Items.AddRange(sorted);
        for (int i = 0; i < Items.Count; i++)
        {
            Items[i].Position = Horizontal ? new(i * ItemSize, 0, 0) : new(0, -i * ItemSize, 0);
            UpdateItem(Items[i], i);
        }
    }

    /// <summary>Moves items that lie more than half the list's own length off to the other end, as long as the index allows.</summary>
    public virtual void Wrap()
    {
        float half = ItemSize * Items.Count / 2f;
        var corners = Scroll.Panel.WorldCorners;
        Vector3 low = Object.ToLocal(corners[0]), high = Object.ToLocal(corners[2]), middle = (low + high) / 2;
        bool within = true;
        for (int i = 0; i < Items.Count; i++)
        {
            var item = Items[i];
            float at = Along(item.Position), centre = Along(middle), off = at - centre;
            if (MathF.Abs(off) > half)
            {
                float to = at - MathF.Sign(off) * half * 2;
                int index = IndexAt(to);
                if (MinIndex == MaxIndex || MinIndex <= index && index <= MaxIndex)
                {
                    item.Position = Horizontal ? item.Position with { X = to } : item.Position with { Y = to };
                    off = to - centre;
                    UpdateItem(item, i);
                }
                else within = false;
            }
            if (Cull) SetVisible(item, MathF.Abs(off) < Along(high - low) / 2 + ItemSize);
        }
        // At an end of the list the scroll view pulls back; anywhere else there is always more.
        Scroll.RestrictWithinPanel = !within;
        Scroll.ForgetBounds();
    }

    float Along(Vector3 v) => Horizontal ? v.X : v.Y;

    protected virtual void SetVisible(SceneObject item, bool visible) => item.Active = visible;

    protected virtual int IndexAt(float along) => (int)MathF.Round(along / ItemSize);

    protected virtual void UpdateItem(SceneObject item, int place) => OnInitializeItem?.Invoke(item, place, IndexAt(Along(item.Position)));
}

/// <summary>After a drag, springs on until the nearest child stands in the middle of the scroll view.</summary>
public class CenterOnChild : Component
{
    ScrollView? _scroll;

    public float Strength { get; set; } = 8;
    public SceneObject? Centered { get; private set; }
    /// <summary>Another child has been chosen.</summary>
    [Runtime] public Action<SceneObject>? OnCenter { get; set; }

    ScrollView Scroll =>
        _scroll ??= Object.GetInParents<ScrollView>() ?? throw new InvalidOperationException($"{Object.Path}: centring needs a scroll view around it");

    protected internal override void Start() => Scroll.DragFinished.Add(Recenter);

    /// <summary>Goes to the child that is nearest now, or to where the momentum would have carried the list.</summary>
    public void Recenter()
    {
        var middle = Middle - new Vector3(Scroll.CurrentMomentum * .15f, 0);
        SceneObject? nearest = null;
        foreach (var child in Object.Children)
            if (child.Active && (nearest is null || Vector3.Distance(child.Position, middle) < Vector3.Distance(nearest.Position, middle))) nearest = child;
        if (nearest is not null) CenterOn(nearest);
    }

    Vector3 Middle
    {
        get
        {
            var corners = Scroll.Panel.WorldCorners;
            return Object.ToLocal((corners[0] + corners[2]) / 2);
        }
    }

    public void CenterOn(SceneObject child)
    {
        var way = Middle - child.Position;
        if (!Scroll.Horizontal) way.X = 0;
        if (!Scroll.Vertical) way.Y = 0;
        Scroll.StopScroll();
        Spring.Begin(Scroll.Object, Scroll.Object.Position + way with { Z = 0 }, Strength);
        if (ReferenceEquals(Centered, child)) return;
        Centered = child;
        OnCenter?.Invoke(child);
    }
}
