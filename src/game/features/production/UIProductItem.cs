using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A recipe's picture, which can be carried to the queue. It always returns to its card.</summary>
public class UIProductItem : DragItem
{
    public Callbacks onDrag = new(), onDragEnd = new();

    SceneObject? _surface;

    /// <summary>Whether it was let go over this object or a part of it.</summary>
    public bool IsOver(SceneObject target)
    {
        for (var at = _surface; at != null; at = at.Parent)
            if (at == target) return true;
        return false;
    }

    protected override void OnDragDropMove(Vector2 by)
    {
        base.OnDragDropMove(by);
        onDrag.Run();
    }

    protected override void OnDragDropRelease(SceneObject? surface)
    {
        _surface = surface;
        base.OnDragDropRelease(surface);
    }

    protected override void OnDragDropEnd() => onDragEnd.Run();
}
