using System.Numerics;

namespace Engine;

/// <summary>
/// Looks for faults that only a finished layout shows: texts that do not fit, widgets outside their parents or over each other, small or dead
/// buttons.
/// </summary>
public static class LayoutChecker
{
    const float Slack = 2, SmallestTarget = 36;

    /// <summary>The faults of one page or popup.</summary>
    /// <param name="measured">False leaves out all that depends on the size of texts.</param>
    public static List<string> Check(Canvas canvas, SceneObject screen, bool measured = true)
    {
        var found = new List<string>();
        canvas.Arrange();
        if (measured) Visit(screen, null, found);
        Names(screen, found);
        if (measured) Overlaps(canvas, screen, found);
        return found;
    }

    /// <summary>Only the texts that do not fit, or would have to be too small to be read.</summary>
    public static List<string> CheckTexts(Canvas canvas, SceneObject screen)
    {
        var found = new List<string>();
        canvas.Arrange();
        VisitTexts(screen, found);
        return found;
    }

    static void VisitTexts(SceneObject at, List<string> found)
    {
        if (at.Unbuilt || IsLeftOut(at)) return;
        if (at.Get<Label>() is { Text.Length: > 0 } label) CheckText(label, found);
        foreach (var child in at.Children) VisitTexts(child, found);
    }

    // What a row leaves out has no size or place yet.
    static bool IsLeftOut(SceneObject at) => !at.Active && at.Parent?.Get<Flow>() != null;

    static void Visit(SceneObject at, Widget? parent, List<string> found)
    {
        if (at.Unbuilt || IsLeftOut(at)) return;
        var widget = at.Get<Widget>();
        if (widget is Label { Text.Length: > 0 } label) CheckText(label, found);
        if (widget is Sprite or Label && parent is Sprite { Width: > 0, Height: > 0 } && widget.Box is not { Free: true }) CheckInside(widget, parent, found);
        if (widget != null && at.Get<HitArea>() is { Enabled: true } hitArea && !IsListed(at)) CheckTarget(widget, hitArea, found);
        foreach (var child in at.Children) Visit(child, widget, found);
    }

    // A list's template speaks for its copies.
    static bool IsListed(SceneObject at) => at.GetInParents<ReuseGrid>() is { } list && list.Live.Values.Any(cell => at.IsWithin(cell));

    static void CheckText(Label label, List<string> found)
    {
        var size = label.PrintedSize;
        if (label.Fit != Fit.Over && (size.X > label.Width + Slack || label.Fit == Fit.Wrap && size.Y > label.Height + label.FontSize * .3f))
            found.Add($"{label.Object.Path}: text \"{label.Text}\" needs {size.X:0}x{size.Y:0}, has {label.Width}x{label.Height}");
        if (label.PrintedFontSize < MathF.Max(13, label.FontSize * .75f))
            found.Add($"{label.Object.Path}: text \"{label.Text}\" shrinks from {label.FontSize} to {label.PrintedFontSize}");
    }

    static void CheckInside(Widget widget, Widget parent, List<string> found)
    {
        var at = widget.Object.Position;
        Rect inner = widget.Rect.Move(new(at.X, at.Y)), outer = parent.Rect;
        float over = MathF.Max(MathF.Max(outer.X0 - inner.X0, inner.X1 - outer.X1), MathF.Max(outer.Y0 - inner.Y0, inner.Y1 - outer.Y1));
        if (over > 16) found.Add($"{widget.Object.Path}: {over:0} units outside its parent (mark it free=\"true\" if that is wanted)");
    }

    static void CheckTarget(Widget widget, HitArea hitArea, List<string> found)
    {
        var button = widget.Get<Button>();
        if (button == null && widget.Get<Toggle>() == null) return;
        var area = hitArea.Area(widget);
        if (MathF.Min(area.Width, area.Height) < SmallestTarget)
            found.Add($"{widget.Object.Path}: touch target of {area.Width:0}x{area.Height:0}, at least {SmallestTarget}");
        if (button != null && button.Click.Count + button.Press.Count == 0 && widget.Get<ButtonMessage>() == null)
            found.Add($"{widget.Object.Path}: nothing happens when this button is clicked");
    }

    // Code reaches widgets through an index by name, built below each object with game code: these kinds must be unique in it.
    static void Names(SceneObject at, List<string> found)
    {
        if (at.Unbuilt) return;
        if (Scripted(at) && at.Get<ReuseGrid>() == null)
        {
            var seen = new Dictionary<string, SceneObject>();
            Walk(at);

            void Walk(SceneObject o)
            {
                if (o != at && (o.Unbuilt || o.Name.StartsWith('@') || char.IsDigit(o.Name[0]) || o.Parent!.Get<ReuseGrid>() != null)) return;
                if (o.Name.Split('_')[0] is "btn" or "slider" or "panel" or "grid" && !seen.TryAdd(o.Name, o))
                    found.Add($"{o.Path}: second object of this name, the first is {seen[o.Name].Path}");
                // One of several numbered parts, or a part with code of its own, is filled by its own names.
                if (o != at && (char.IsDigit(o.Name[^1]) || Scripted(o))) return;
                foreach (var child in o.Children) Walk(child);
            }
        }
        foreach (var child in at.Children) Names(child, found);
    }

    static bool Scripted(SceneObject o) => o.Components.Any(c => c.GetType().Assembly != typeof(Component).Assembly);

    // Texts on texts and controls on controls, within one page or popup.
    static void Overlaps(Canvas canvas, SceneObject screen, List<string> found)
    {
        var seen = new List<(Widget Widget, SceneObject Screen, bool Text, Rect Area)>();
        foreach (var widget in canvas.Order)
        {
            if (!widget.Object.IsWithin(screen)) continue;
            bool text = widget is Label { Text.Length: > 0 };
            if (widget.FinalAlpha == 0 || !text && widget.Get<Trigger>() == null && widget.Get<Toggle>() == null) continue;
            var area = widget is Label label ? Printed(label) : widget.Area;
            var place = canvas.PlaceOf(widget);
            Vector2 a = Vector2.Transform(new(area.X0, area.Y0), place), b = Vector2.Transform(new(area.X1, area.Y1), place);
            var pixels = new Rect(a.X, a.Y, b.X, b.Y).Cut(widget.Panel?.ClipPixels ?? Rect.Everything);
            bool backdrop = pixels.Contains(new Rect(0, 0, canvas.Pixels.X, canvas.Pixels.Y));
            if (!backdrop && pixels is { Width: > 3, Height: > 3 }) seen.Add((widget, ScreenOf(widget.Object), text, pixels));
        }
        for (int i = 0; i < seen.Count; i++)
            for (int k = 0; k < i; k++)
            {
                var (a, b) = (seen[k], seen[i]);
                var both = a.Area.Cut(b.Area);
                if (a.Text != b.Text || a.Screen != b.Screen || both.Width < 4 || both.Height < 4 || b.Widget.Object.IsWithin(a.Widget.Object)) continue;
                found.Add($"{b.Widget.Object.Path}: lies over {a.Widget.Object.Path}");
            }
    }

    static Rect Printed(Label label)
    {
        var size = label.PrintedSize with { Y = label.PrintedFontSize * label.Lines };
        var area = Rect.Around(label.Rect.Center, size);
        return label.Align switch
        {
            Align.Left => area.Move(new((size.X - label.Width) / 2, 0)),
            Align.Right => area.Move(new((label.Width - size.X) / 2, 0)),
            _ => area,
        };
    }

    // The child of the layer's panel, or of its "Center".
    static SceneObject ScreenOf(SceneObject at)
    {
        while (at.Parent is { } parent && parent.Get<Panel>() is null or { Clip: true } && parent.Name != "Center") at = parent;
        return at;
    }
}
