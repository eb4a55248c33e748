using System.Numerics;
using System.Text.RegularExpressions;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>What a player sees of the interface, and where a finger would reach it.</summary>
static partial class Sight
{
    [GeneratedRegex(@"\[(?:[0-9A-Fa-f]{6}|-|/?s|i:\w+)\]")]
    private static partial Regex Markup { get; }

    public static string TextOf(Label label) => label.Markup ? Plain(label.Text) : OnOneLine(label.Text);
    public static string Plain(string text) => OnOneLine(Markup.Replace(text, ""));
    static string OnOneLine(string text) => text.ReplaceLineEndings(" ").Trim();

    static IEnumerable<Widget> Shown => World.FindAll<Widget>().Where(IsShown);

    static bool IsShown(Widget widget) => widget.FinalAlpha >= .05f && IsInView(widget);

    /// <summary>What a group of the HUD would show if it were unfolded: a player knows where to look for it.</summary>
    public static IEnumerable<Widget> Folded => World.FindAll<UIHudGroup>().Where(static group => !group.IsOpen && IsShown(group.button.Get<Widget>()!))
        .SelectMany(static group => group.members.GetAllBelow<Widget>().Where(widget => group.Shows(widget) && IsInView(widget)));

    static bool IsInView(Widget widget)
    {
        if (!widget.Enabled || widget.Canvas is not { } canvas) return false;
        var middle = canvas.MiddleOf(widget);
        for (var at = widget.Object.Parent; at != null; at = at.Parent)
            if (at.Get<Panel>() is { Clip: true } panel && !panel.ClipRect.Contains(canvas.ToLocal(panel, middle))) return false;
        return new Rect(0, 0, Screen.Width + 1, Screen.Height + 1).Contains(middle);
    }

    /// <summary>
    /// The widgets on the screen that a token means, the one in front first, then those behind a button of the HUD. In quotes: labels with that text, where * stands for anything.
    /// Bare: objects of that name; "town_shop/btn_close" may skip the objects between.
    /// </summary>
    public static IEnumerable<Widget> Find(Token what) => Shown.Reverse().Concat(Folded)
        .Where(widget => what.Quoted ? widget is Label label && Reads(label, what.Text) : IsAt(widget.Object, what.Text.Split('/')));

    public static bool Reads(Label label, string wanted) => Wording.Fits(TextOf(label), wanted);

    public static bool IsAt(SceneObject? at, ReadOnlySpan<string> path)
    {
        if (at == null || at.Name != path[^1]) return false;
        int left = path.Length - 1;
        for (at = at.Parent; at != null && left > 0; at = at.Parent) if (at.Name == path[left - 1]) left--;
        return left == 0;
    }

    /// <summary>Where the token's widget can be touched now: nothing lies over it, and what takes the touch is it, its holder or its part.</summary>
    public static Vector2? Reach(Token what)
    {
        if (Pointer.IgnoreAll) return null;
        foreach (var widget in Find(what))
        {
            var middle = widget.Canvas!.MiddleOf(widget);
            if (HitAt(middle) is { } hit && (Holds(hit, widget.Object) || Holds(widget.Object, hit) || hit.Parent == widget.Object.Parent)) return middle;
        }
        return null;
    }

    /// <summary>The button to tap first where the token's widget is folded behind one.</summary>
    public static Vector2? WayTo(Token what) => Find(what).FirstOrDefault() is { } found && UIHudGroup.Around(found.Object) is { IsOpen: false } group
        && group.button.Get<Widget>() is { } button && button.Canvas!.MiddleOf(button) is var middle && HitAt(middle) == group.button ? middle : null;

    public static SceneObject? HitAt(Vector2 pixel) => World.FindAll<Canvas>()
        .OrderBy(canvas => canvas is WorldCanvas).ThenByDescending(canvas => canvas.Depth)
        .Select(canvas => canvas.Hit(pixel)).FirstOrDefault(hit => hit != null);

    static bool Holds(SceneObject holder, SceneObject? part) => part != null && (part == holder || Holds(holder, part.Parent));

    public static IEnumerable<Widget> WithinReach =>
        Shown.Where(widget => widget.Get<HitArea>() is { Enabled: true } && HitAt(widget.Canvas!.MiddleOf(widget)) == widget.Object);

    public static string Describe()
    {
        var texts = Shown.OfType<Label>().Select(TextOf).Where(text => text != "").Select(text => $"\"{text}\"");
        var buttons = WithinReach.Select(widget => widget.Name);
        return $"  on the screen: {string.Join(' ', texts)}\n  within reach: {string.Join(' ', buttons.Distinct())}";
    }
}
