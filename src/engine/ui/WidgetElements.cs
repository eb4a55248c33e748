using System.Numerics;

namespace Engine;

/// <summary>The elements of the interface that layout files are made of.</summary>
static class WidgetElements
{
    public static void Add()
    {
        Elements.Add("canvas", static o => AddCanvas<Canvas>(o, new(MathF.Round(Screen.Aspect * Canvas.Height), Canvas.Height)));
        Elements.Add("world-canvas", static o => AddCanvas<WorldCanvas>(o, Vector2.Zero));
        Elements.Add("node", static o => Add<Widget>(o));
        Elements.Add("row", static o => AddFlow(o, FlowWay.Row));
        Elements.Add("column", static o => AddFlow(o, FlowWay.Column));
        Elements.Add("grid", static o => AddFlow(o, FlowWay.Grid));
        Elements.Add("sprite", static o => Add<Sprite>(o));
        Elements.Add("picture", static o => Add<Picture>(o));
        Elements.Add("label", static o => Add<Label>(o));
        Elements.Add("panel", static o => Add<Panel>(o));
        Elements.Add("button", static o => AddControl<Button>(o));
        Elements.Add("toggle", static o => AddControl<Toggle>(o));
        Elements.Add("slider", static o => AddControl<Slider>(o));
        Elements.Add("scrollbar", static o => AddControl<ScrollBar>(o));
        Elements.Add("input", static o => AddControl<InputField>(o));
        Elements.Add("bar", static o =>
        {
            Add<Sprite>(o);
            o.Add(new Slider { OnlyShows = true });
        });
        Elements.Add("scroll", static o =>
        {
            Add<Panel>(o).Clip = true;
            o.Add<HitArea>();
            o.Add<ScrollView>();
        });
        Elements.Add("list", static o =>
        {
            // Grows downwards from the upper edge of the scroll view.
            var widget = Add<Widget>(o);
            widget.Pivot = new(.5f, 1);
            widget.Box!.Top = 0;
            widget.Box.Height = new(Unit.Units);
            o.Add<ReuseGrid>();
        });
    }

    static T Add<T>(SceneObject to) where T : Widget, new() => to.Add(new T { Box = new() });

    static void AddCanvas<T>(SceneObject to, Vector2 size) where T : Canvas, new()
    {
        to.Add<T>();
        to.Add<Panel>().Size = size;
    }

    static void AddFlow(SceneObject to, FlowWay way)
    {
        Add<Widget>(to);
        to.Add(new Flow { Way = way });
    }

    static void AddControl<T>(SceneObject to) where T : Component, new()
    {
        Add<Sprite>(to);
        to.Add<HitArea>();
        to.Add<T>();
    }
}
