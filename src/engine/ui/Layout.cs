using System.Numerics;

namespace Engine;

/// <summary>Applies the rules of <see cref="Box"/> and <see cref="Flow"/>.</summary>
static class Layout
{
    static readonly Box None = new();

    /// <summary>True while rules are applied: what they resize asks for no other layout.</summary>
    public static bool Busy { get; private set; }

    /// <summary>Lays out everything below a widget; first goes up as long as the content decides a parent's size.</summary>
    public static void Refresh(Widget widget)
    {
        while (widget.Box is { IsAuto: true } && FlowOf(widget) != null && widget.ParentWidget() is { } up && (up.Box != null || FlowOf(up) != null))
            widget = up;
        bool outer = Busy;
        Busy = true;
        try { Arrange(widget); }
        finally { Busy = outer; }
    }

    /// <summary>Lays out a new tree that is about to be placed below a parent, or stands alone.</summary>
    public static void Settle(Widget root, Widget? parent)
    {
        bool outer = Busy;
        Busy = true;
        try
        {
            if (root.Box is { } box && parent != null && FlowOf(parent) == null)
            {
                ArrangeFree(parent, root, box);
                return;
            }
            if (root.Box != null)
            {
                root.Size = Measure(root, root.Size);
                root.Box.GivenSize = root.Size;
                root.Box.GivenPlace ??= Flat(root.Object.Position);
            }
            Arrange(root);
        }
        finally { Busy = outer; }
    }

    static Flow? FlowOf(Widget widget) => widget.Get<Flow>() is { Enabled: true } flow ? flow : null;
    static Vector2 Flat(Vector3 v) => new(v.X, v.Y);

    // A popup that nobody has opened yet has no inside to lay out.
    static Widget? Child(Widget parent, int index) => parent.Object.Children[index] is { Unbuilt: false } child ? child.Get<Widget>() : null;
    static Widget? InFlow(Widget parent, int index) =>
        Child(parent, index) is { Object.Active: true } widget && widget.Box is not { Placed: true } ? widget : null;

    static Vector2 Measure(Widget widget, Vector2 room)
    {
        if (widget.Box is not { } box) return widget.Size;
        var size = new Vector2(box.Width.In(room.X), box.Height.In(room.Y));
        if (box.GivenSize.X != widget.Width) size.X = widget.Width;
        if (box.GivenSize.Y != widget.Height) size.Y = widget.Height;
        bool freeWidth = float.IsNaN(size.X), freeHeight = float.IsNaN(size.Y);
        if (!freeWidth && !freeHeight) return size;
        var inner = new Vector2((freeWidth ? room.X : size.X) - box.Pad.Across, (freeHeight ? room.Y : size.Y) - box.Pad.Along);
        var flow = FlowOf(widget);
        var content = flow == null ? widget.NaturalSize(inner.X) : FlowSize(widget, flow, inner);
        if (flow == null && content.X > 0 && freeWidth != freeHeight && widget is Sprite or Picture)       // keeps its proportions
            content *= freeWidth ? size.Y / content.Y : size.X / content.X;
        return new(
            freeWidth ? MathF.Max(widget.MinWidth, MathF.Round(content.X + box.Pad.Across)) : size.X,
            freeHeight ? MathF.Max(widget.MinHeight, MathF.Round(content.Y + box.Pad.Along)) : size.Y);
    }

    static Vector2 FlowSize(Widget widget, Flow flow, Vector2 room)
    {
        float along = 0, across = 0;
        int count = 0;
        var cell = flow.Cell;
        for (int i = 0; i < widget.Object.Children.Count; i++)
        {
            if (InFlow(widget, i) is not { } child) continue;
            count++;
            var size = Measure(child, room);
            if (cell == default) cell = size;
            if (!(child.Box?.Grow > 0)) along += flow.Along(size);
            across = MathF.Max(across, flow.Across(size));
        }
        if (flow.Way == FlowWay.Grid)
        {
            int columns = Math.Max(1, flow.Columns > 0 ? flow.Columns : count), rows = (count + columns - 1) / columns;
            return new(columns * cell.X + (columns - 1) * flow.Gap.X, rows * cell.Y + Math.Max(0, rows - 1) * flow.Gap.Y);
        }
        along += flow.Along(flow.Gap) * Math.Max(0, count - 1);
        return flow.Size(along, across);
    }

    static void Arrange(Widget widget)
    {
        widget.LayoutPending = false;
        var pad = (widget.Box ?? None).Pad;
        var inner = new Vector2(widget.Width - pad.Across, widget.Height - pad.Along);
        var flow = FlowOf(widget);
        if (flow?.Way == FlowWay.Grid) ArrangeGrid(widget, flow, pad, inner);
        else if (flow != null) ArrangeLine(widget, flow, pad, inner);
        // With its flow switched off, a parent leaves those alone that the flow would place.
        bool flowing = flow != null || widget.Get<Flow>() != null;
        for (int i = 0; i < widget.Object.Children.Count; i++)
            if (Child(widget, i) is { Box: { } box } child && (box.Placed || !flowing)) ArrangeFree(widget, child, box);
    }

    static void ArrangeLine(Widget parent, Flow flow, Edges pad, Vector2 inner)
    {
        float gap = flow.Along(flow.Gap), used = 0, shares = 0;
        int count = 0, children = parent.Object.Children.Count;
        for (int i = 0; i < children; i++)
        {
            if (InFlow(parent, i) is not { } child) continue;
            count++;
            float share = Share(child, flow);
            if (share > 0) shares += share;
            else used += flow.Along(Measure(child, inner));
        }
        float rest = flow.Along(inner) - used - gap * Math.Max(0, count - 1), at = 0;
        if (shares == 0 && flow.Justify == Place.Between && count > 1) gap += rest / (count - 1);
        else if (shares == 0) at = Start(flow.Justify, rest);
        for (int i = 0; i < children; i++)
        {
            if (InFlow(parent, i) is not { } child) continue;
            var size = SizeInLine(child, flow, inner, rest, shares);
            float off = Start(flow.Align, flow.Across(inner) - flow.Across(size));
            var corner = flow.Size(at, off);
            Put(parent, child, pad.Left + corner.X, pad.Top + corner.Y, size, always: true);
            at += flow.Along(size) + gap;
        }
    }

    static Vector2 SizeInLine(Widget child, Flow flow, Vector2 inner, float rest, float shares)
    {
        float share = Share(child, flow), part = MathF.Floor(MathF.Max(0, rest * share / MathF.Max(shares, .0001f)));
        var size = Measure(child, share > 0 ? flow.Size(part, flow.Across(inner)) : inner);
        bool fills = flow.Align == Place.Fill && child.Box is { } box && flow.Across(box).Unit == Unit.Auto;
        return flow.Size(share > 0 ? part : flow.Along(size), fills ? flow.Across(inner) : flow.Across(size));
    }

    static float Start(Place place, float free) => place switch { Place.Center => free / 2, Place.End => free, _ => 0 };

    static float Share(Widget child, Flow flow)
    {
        if (child.Box is not { } box) return 0;
        if (box.Grow > 0) return box.Grow;
        return flow.Along(box).Unit == Unit.Fill ? 1 : 0;
    }

    static void ArrangeGrid(Widget parent, Flow flow, Edges pad, Vector2 inner)
    {
        int children = parent.Object.Children.Count;
        var (cell, gap) = (flow.Cell, flow.Gap);
        for (int i = 0; i < children && cell == default; i++) if (InFlow(parent, i) is { } first) cell = Measure(first, inner);
        int columns = flow.Columns > 0 ? flow.Columns : Math.Max(1, (int)((inner.X + gap.X + .5f) / MathF.Max(1, cell.X + gap.X)));
        if (flow.Justify == Place.Fill) cell.X = MathF.Floor((inner.X - gap.X * (columns - 1)) / columns);
        float left = flow.Justify == Place.Center ? (inner.X - columns * cell.X - (columns - 1) * gap.X) / 2 : 0;
        int at = 0;
        for (int i = 0; i < children; i++)
        {
            if (InFlow(parent, i) is not { } child) continue;
            var size = Measure(child, cell);
            if (child.Box is { Width.Unit: Unit.Auto, Height.Unit: Unit.Auto } && child is not Label) size = cell;
            Put(parent, child, pad.Left + left + at % columns * (cell.X + gap.X) + (cell.X - size.X) / 2,
                pad.Top + at / columns * (cell.Y + gap.Y) + (cell.Y - size.Y) / 2, size, always: true);
            at++;
        }
    }

    static void ArrangeFree(Widget parent, Widget child, Box box)
    {
        var room = parent.Size;
        bool wide = box.Left != null && box.Right != null, tall = box.Top != null && box.Bottom != null;
        var inside = new Vector2(room.X - (box.Left ?? 0) - (box.Right ?? 0), room.Y - (box.Top ?? 0) - (box.Bottom ?? 0));
        var size = Measure(child, inside);
        // A plain container without any size covers its parent.
        if (box.IsAuto && child is not Label && size == Vector2.Zero && FlowOf(child) == null)
            size = new(box.Width.Unit == Unit.Auto ? inside.X : size.X, box.Height.Unit == Unit.Auto ? inside.Y : size.Y);
        if (wide && box.Width.Unit == Unit.Auto) size.X = inside.X;
        if (tall && box.Height.Unit == Unit.Auto) size.Y = inside.Y;
        var at = box.At ?? new(.5f);
        float x = box.Left ?? (box.Right is { } right ? room.X - right - size.X : at.X * (room.X - size.X));
        float y = box.Top ?? (box.Bottom is { } bottom ? room.Y - bottom - size.Y : (1 - at.Y) * (room.Y - size.Y));
        if (wide && box.Width.Unit != Unit.Auto) x = box.Left!.Value + (inside.X - size.X) * at.X;
        if (tall && box.Height.Unit != Unit.Auto) y = box.Top!.Value + (inside.Y - size.Y) * (1 - at.Y);
        Put(parent, child, x + (box.X ?? 0), y - (box.Y ?? 0), size, always: false);
    }

    // Left and top count from the parent's upper left corner; positions of objects from pivot to pivot, upwards.
    static void Put(Widget parent, Widget child, float left, float top, Vector2 size, bool always)
    {
        var box = child.Box;
        var given = box?.GivenSize ?? default;
        bool ownWidth = given.X == child.Width, ownHeight = given.Y == child.Height;
        child.Size = size;
        size = child.Size;
        if (box != null) box.GivenSize = new(ownWidth ? size.X : given.X, ownHeight ? size.Y : given.Y);
        var (outer, at) = (parent.Rect, child.Object.Position);
        var place = new Vector2(outer.X0 + left + child.Pivot.X * size.X, outer.Y1 - top - (1 - child.Pivot.Y) * size.Y);
        if (always || box?.GivenPlace is not { } before || before == Flat(at))
        {
            child.Object.Position = new(place, at.Z);
            if (box != null) box.GivenPlace = place;
        }
        Arrange(child);
    }
}
