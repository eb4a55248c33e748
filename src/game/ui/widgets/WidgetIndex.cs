using Engine;

/// <summary>
/// The objects of a tree whose names begin with img, tex, txt, btn, slider, panel, wdg or grid. What lies below a name with "@" is left
/// out; of two with one name the first counts.
/// </summary>
public sealed class WidgetIndex
{
    static readonly string[] Prefixes = ["img", "tex", "txt", "btn", "slider", "panel", "wdg", "grid"];

    readonly Dictionary<string, SceneObject> _named = [];

    public WidgetIndex(SceneObject root) => Add(root);

    void Add(SceneObject at)
    {
        foreach (var prefix in Prefixes) if (at.Name.StartsWith(prefix, StringComparison.Ordinal)) _named.TryAdd(at.Name, at);
        for (int i = 0; i < at.Children.Count; i++) if (!at.Children[i].Name.StartsWith('@')) Add(at.Children[i]);
    }

    public SceneObject? Find(string name) => _named.TryGetValue(name, out var found) && found != null ? found : null;
    public T? Find<T>(string name) where T : class => Find(name)?.Get<T>();
}

/// <summary>Fills widgets by name, with the chained setters of <see cref="WidgetSetters"/>. A name that the tree lacks is passed over.</summary>
public interface INamedWidgets
{
    WidgetIndex Named { get; }

    /// <summary>How whole numbers are written.</summary>
    string Format(long number);
}

/// <summary>The widgets of a popup, page or row by name. It looks at the tree once; <see cref="Generator"/> has it look again.</summary>
public class UIWidgetHelper : Component, INamedWidgets
{
    WidgetIndex? _named;

    public WidgetIndex Named => _named ??= new(Object);
    string INamedWidgets.Format(long number) => number.ToString();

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
    string INamedWidgets.Format(long number) => number.ToString("N0");
}
