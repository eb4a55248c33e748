using Engine;

namespace TOWN;

/// <summary>
/// Enters its widget into one of the lists by which <see cref="UIPageCenter"/> shows what is unlocked. Set one of the
/// three.
/// </summary>
public class UIHudGate : Component
{
    /// <summary>The widget id that the story gives.</summary>
    public int story;
    public int level;
    public KZMEvent? @event;

    public void EnterInto(UIPageCenter page)
    {
        Widget[] own = [Get<Widget>()!];
        if (story > 0) page.widgets.Add(new() { Index = story, widgets = own });
        if (level > 0) page.level_widgets.Add(new() { level = level, widgets = own });
        if (@event is { } kind) page.event_widgets.Add(new() { type = kind, main = Object });
    }
}
