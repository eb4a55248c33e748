using Engine;
using TOWN;

namespace Sunmere;

/// <summary>Looks in every frame whether a line that somebody says lies over a bubble that can be tapped, or over another line.</summary>
static class ChatterWatch
{
    const float Visible = .05f;

    static readonly HashSet<NPCScript> Speaking = [];
    static int _lines;
    static string? _fault;

    [Step("watch the chatter")]
    static void Watch() => World.On(Phase.EndOfFrame, Look);

    [Step("expect at least _ lines, none over a bubble")]
    static void Expect(int lines)
    {
        if (_fault != null) throw new Refusal(_fault);
        if (_lines < lines) throw new Refusal($"only {_lines} lines were heard");
        Console.WriteLine($"{_lines} lines were heard");
    }

    static void Look()
    {
        if (SceneTownWidget.Instance == null || _fault != null) return;
        var shown = SceneTownWidget.Instance.ui.Children.Where(static bubble => bubble.Active).ToList();
        var heard = shown.Select(static bubble => bubble.Get<NPCScript>()).OfType<NPCScript>().Where(static line => line.image.FinalAlpha > Visible).ToList();
        _lines += heard.Count(Speaking.Add);
        Speaking.IntersectWith(heard);
        foreach (var line in heard)
        {
            var place = PixelsOf(line.image);
            // One that pops up or shrinks away covers as much as it shows.
            var covered = shown.Find(bubble => bubble.Get<HitArea>() is { Running: true } && bubble.Get<Widget>() is { FinalAlpha: > Visible } widget
                && PixelsOf(widget).Meets(place));
            if (covered != null) _fault = $"\"{line.labels[0].Text}\" lay over {covered.Name}";
            else if (heard.Find(other => other != line && PixelsOf(other.image).Meets(place)) is { } other)
                _fault = $"\"{line.labels[0].Text}\" lay over \"{other.labels[0].Text}\"";
        }
    }

    static Rect PixelsOf(Widget widget) => widget.Canvas!.PixelsOf(widget);
}
