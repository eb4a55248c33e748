using Engine;

/// <summary>
/// The objects of a tree whose names begin with img, tex, txt, btn, slider, panel, wdg or grid. What lies below a name with "@" is left
/// out; of two with one name the first counts.
/// </summary>
public sealed class WidgetIndex
{
    static readonly string[] Prefixes = ["img", "tex", "txt", "btn", "slider", "panel", "wdg", "grid"];

    readonly Dictionary<string, SceneObject> _named = [];

    public WidgetIndex(SceneObject root) => Add(Root = root);

    public SceneObject Root { get; }

    void Add(SceneObject at)
    {
        foreach (var prefix in Prefixes) if (at.Name.StartsWith(prefix, StringComparison.Ordinal)) _named.TryAdd(at.Name, at);
        for (int i = 0; i < at.Children.Count; i++) if (!at.Children[i].Name.StartsWith('@')) Add(at.Children[i]);
    }

    public SceneObject? Find(string name) => _named.TryGetValue(name, out var found) && found != null ? found : null;
    public T? Find<T>(string name) where T : class => Find(name)?.Get<T>();

    /// <summary>The same, but finding none is an error in the log, which fails a journey and the check.</summary>
    public T? Need<T>(string name) where T : class
    {
        if (Find<T>(name) is { } part) return part;
        Log.Error(Find(name) == null
            ? $"{Root.Path} has no widget '{name}'{Fault.Near(name, _named.Keys)}"
            : $"{Root.Path}: '{name}' is no {typeof(T).Name}");
        return null;
    }
}

/// <summary>Fills widgets by name, with the chained setters of <see cref="WidgetSetters"/>.</summary>
public interface INamedWidgets
{
    WidgetIndex Named { get; }

    /// <summary>How whole numbers are written.</summary>
    string Format(long number);

    /// <summary>A setter passes over a name that the tree lacks, instead of logging an error.</summary>
    bool MayLack { get; }
}

/// <summary>The same widgets, for code that serves several layouts of which only some have a name.</summary>
public readonly struct OptionalWidgets(INamedWidgets widgets) : INamedWidgets
{
    public WidgetIndex Named => widgets.Named;
    public bool MayLack => true;
    public string Format(long number) => widgets.Format(number);
}

/// <summary>The widgets of a popup, page or row by name. It looks at the tree once; <see cref="Generator"/> has it look again.</summary>
public class UIWidgetHelper : Component, INamedWidgets
{
    WidgetIndex? _named;

    public WidgetIndex Named => _named ??= new(Object);
    string INamedWidgets.Format(long number) => number.ToString();
    bool INamedWidgets.MayLack => false;

    /// <summary>A component of a widget that must be there.</summary>
    public T Get<T>(string name) where T : class =>
        Named.Find<T>(name) ?? throw new InvalidOperationException($"{Object.Path} has no {typeof(T).Name} '{name}'");

    public UIWidgetHelper Generator()
    {
        _named = new(Object);
        return this;
    }
}

/// <summary>The same as <see cref="UIWidgetHelper"/> without a component on the object, and with thousands separators in numbers.</summary>
public class UIPanelHelper(SceneObject obj) : INamedWidgets
{
    public SceneObject panel => obj;
    public WidgetIndex Named { get; } = new(obj);
    string INamedWidgets.Format(long number) => Figures.Number(number);
    bool INamedWidgets.MayLack => false;
}
