using System.Text.RegularExpressions;
using System.Xml;
using System.Xml.Linq;

namespace Engine;

readonly record struct Source(string File, int Line);
sealed record Written(string Value, Source At);

/// <summary>An element as it counts in the end: styles, parameters and templates are worked in.</summary>
sealed class Element(string tag, Source at)
{
    public string Tag => tag;
    public Source At => at;
    public Dictionary<string, Written> Attributes = [];
    public readonly List<Element> Children = [];
    public readonly List<(Source At, string Text)> Faults = [];

    public string? Take(string attribute) => Attributes.Remove(attribute, out var written) ? written.Value : null;
}

/// <summary>
/// Reads the XML files of scenes, layouts and templates. Everything in content/layouts/lib is known in all of them: tokens that
/// stand for values, styles, and templates with parameters, slots and parts.
/// </summary>
sealed partial class Markup
{
    sealed record Template(XElement Root, Dictionary<string, string> Defaults, string File);

    /// <summary>The values that hold inside one use of a template, and where that use stands.</summary>
    sealed class Scope(Scope? outer, string file)
    {
        public readonly Scope? Outer = outer;
        public readonly string File = file;
        public readonly Dictionary<string, string> Values = [];
        public XElement? Use;
    }

    const int Deepest = 16;
    static Markup? _shared;
    static int _edition;

    readonly Dictionary<string, Template> _templates = [];
    readonly Dictionary<string, (XElement At, string File)> _styles = [];
    readonly HashSet<string> _open = [];

    public readonly Dictionary<string, string> Tokens = [];
    public readonly List<Element> Broken = [];

    public IEnumerable<string> Templates => _templates.Keys;

    public static Markup Shared
    {
        get
        {
            if (_shared != null && _edition == Resources.Edition) return _shared;
            (_shared, _edition) = (new(), Resources.Edition);
            foreach (var file in Resources.FilesIn("layouts/lib", ".xml")) _shared.Broken.AddRange(_shared.Read(file));
            return _shared;
        }
    }

    public static string Short(string file) => Resources.NameOf(file);

    /// <summary>The elements of a file, ready to be built.</summary>
    public List<Element> Read(string file) => Read(file, new Scope(null, Short(file)), new(Short(file), 0));

    List<Element> Read(string file, Scope scope, Source wanted)
    {
        var made = new List<Element>();
        var name = Short(file);
        if (!_open.Add(name))
        {
            Fail(made, wanted, $"'{name}' includes itself");
            return made;
        }
        try
        {
            var root = XDocument.Load(file, LoadOptions.SetLineInfo).Root!;
            var inner = new Scope(scope, name);
            foreach (var e in root.Name == "asset" ? [root] : root.Elements()) Top(e, inner, made);
        }
        catch (XmlException e) { Fail(made, new(name, e.LineNumber), e.Message); }
        catch (IOException e) { Fail(made, wanted, e.Message); }
        finally { _open.Remove(name); }
        return made;
    }

    void Top(XElement e, Scope scope, List<Element> made)
    {
        switch (e.Name.LocalName)
        {
            case "tokens":
                foreach (var a in e.Attributes()) Tokens[a.Name.LocalName] = a.Value;
                break;
            case "style": _styles[Name(e)] = (e, scope.File); break;
            // Screens are read when first opened, so which of two namesakes held would depend on the player's way.
            case "template" when _templates.TryGetValue(Name(e), out var taken) && taken.File != scope.File:
                Fail(made, At(e, scope), $"template '{Name(e)}' is already in {taken.File}");
                break;
            case "template" when e.Elements().Count() == 1:
                _templates[Name(e)] = new(e.Elements().First(), e.Attributes().Where(a => a.Name.LocalName != "name")
                    .ToDictionary(a => a.Name.LocalName, a => a.Value), scope.File);
                break;
            case "template": Fail(made, At(e, scope), $"template '{Name(e)}' needs exactly one root element"); break;
            default: Expand(e, scope, null, made); break;
        }
    }

    static int Depth(Scope? scope) => scope == null ? 0 : 1 + Depth(scope.Outer);
    static string Name(XElement e) => (string?)e.Attribute("name") ?? "";
    static Source At(XObject at, Scope scope) => new(scope.File, ((IXmlLineInfo)at).LineNumber);
    static void Fail(List<Element> made, Source at, string text) => made.Add(new("", at) { Faults = { (at, text) } });

    // `over` holds what the use of a template wants of the template's root element.
    void Expand(XElement e, Scope scope, Dictionary<string, Written>? over, List<Element> made)
    {
        switch (e.Name.LocalName)
        {
            case "include":
                var src = Fill((string?)e.Attribute("src") ?? "", scope);
                var files = FilesOf(src);
                if (files.Count == 0) Fail(made, At(e, scope), $"no file '{src}' in content/");
                foreach (var file in files) made.AddRange(Read(file, scope, At(e, scope)));
                return;
            case "slot":
                FillSlot(Name(e), scope, made);
                return;
            case "part":
                return;
            case "component" or "asset":
                var plain = Plain(e, scope);
                if (plain.Take("if") is not ("" or "false" or "0")) made.Add(plain);
                return;
        }
        if (e.Attribute("repeat") is not { } times)
        {
            One(e, scope, over, made);
            return;
        }
        if (!int.TryParse(Fill(times.Value, scope), out int count)) Fail(made, At(times, scope), "repeat needs a whole number");
        for (int i = 0; i < count; i++) One(e, new Scope(scope, scope.File) { Values = { ["i"] = i.ToString() } }, over, made);
    }

    // "town/*.xml" stands for every file of that folder, in the order of their names.
    static List<string> FilesOf(string src)
    {
        const string Every = "/*.xml";
        if (src.EndsWith(Every)) return [.. Resources.FilesIn(src[..^Every.Length], ".xml").OrderBy(Resources.NameOf, StringComparer.Ordinal)];
        return Resources.File(Path.ChangeExtension(src, null), ".xml") is { } file ? [file] : [];
    }

    void One(XElement e, Scope scope, Dictionary<string, Written>? over, List<Element> made)
    {
        var element = new Element(e.Name.LocalName, At(e, scope));
        Collect(element, e, scope, over);
        if (element.Take("if") is "" or "false" or "0") return;
        element.Attributes.Remove("repeat");
        element.Attributes.Remove("slot");
        if (_templates.TryGetValue(element.Tag, out var template))
        {
            if (Depth(scope) > Deepest)
            {
                Fail(made, element.At, $"template '{element.Tag}' uses itself without end");
                return;
            }
            // Attributes that are no parameters go on to the template's root element.
            var inner = new Scope(scope, template.File) { Use = e };
            foreach (var (name, value) in template.Defaults) inner.Values[name] = element.Take(name) ?? Fill(value, inner);
            int before = made.Count;
            Expand(template.Root, inner, element.Attributes, made);
            if (made.Count == before) return;
            made[before].Faults.AddRange(element.Faults);
            // Components written inside a template's use belong to the template's root object.
            foreach (var c in e.Elements("component")) Expand(c, scope, null, made[before].Children);
            return;
        }
        foreach (var child in e.Elements()) Expand(child, scope, null, element.Children);
        if (element.Attributes.TryGetValue("name", out var called))
            foreach (var (part, from) in Parts(called.Value, scope))
                foreach (var child in part.Elements()) Expand(child, from, null, element.Children);
        made.Add(element);
    }

    // Later layers win: the element's default style, its styles, its own attributes, those of the template's use, changes by <part>.
    void Collect(Element element, XElement e, Scope scope, Dictionary<string, Written>? over)
    {
        var all = element.Attributes;
        if (_styles.ContainsKey(element.Tag)) Style(element.Tag, element.At);
        Layer(Own(e, scope));
        if (over != null) Layer(over);
        if (all.TryGetValue("name", out var called))
            foreach (var (part, from) in Parts(called.Value, scope)) Layer(Own(part, from).Where(a => a.Key != "name"));
        all.Remove("style");

        void Style(string name, Source at)
        {
            if (!_styles.TryGetValue(name, out var style)) element.Faults.Add((at, $"no style '{name}'{Fault.Near(name, _styles.Keys)}"));
            else foreach (var a in style.At.Attributes())
                if (a.Name.LocalName != "name") all[a.Name.LocalName] = new(a.Value, new(style.File, ((IXmlLineInfo)a).LineNumber));
        }
        void Layer(IEnumerable<KeyValuePair<string, Written>> attributes)
        {
            var list = attributes.ToArray();
            foreach (var (name, a) in list)
                if (name == "style") foreach (var style in a.Value.Split(' ', StringSplitOptions.RemoveEmptyEntries)) Style(style, a.At);
            foreach (var (name, a) in list) all[name] = a;
        }
    }

    static IEnumerable<KeyValuePair<string, Written>> Own(XElement from, Scope scope) =>
        from.Attributes().Select(a => KeyValuePair.Create(a.Name.LocalName, new Written(Fill(a.Value, scope), At(a, scope))));

    // The changes that the uses around an element make to it: <part name="txt_title" color="ink"/>.
    static IEnumerable<(XElement Part, Scope Scope)> Parts(string name, Scope scope)
    {
        for (var at = scope; at?.Outer != null; at = at.Outer)
            if (at.Use != null) foreach (var part in at.Use.Elements("part")) if (Name(part) == name) yield return (part, at.Outer);
    }

    void FillSlot(string name, Scope scope, List<Element> made)
    {
        var at = scope;
        while (at is { Use: null }) at = at.Outer;
        if (at == null) return;
        foreach (var child in at.Use!.Elements())
            if (child.Name.LocalName != "component" && ((string?)child.Attribute("slot") ?? "") == name) Expand(child, at.Outer!, null, made);
    }

    // Components and records: styles and templates mean nothing in there.
    static Element Plain(XElement e, Scope scope)
    {
        var element = new Element(e.Name.LocalName, At(e, scope)) { Attributes = new(Own(e, scope)) };
        foreach (var child in e.Elements()) element.Children.Add(Plain(child, scope));
        return element;
    }

    static string Fill(string text, Scope scope) => !text.Contains('{') ? text : Hole().Replace(text, hole =>
    {
        for (var at = scope; at != null; at = at.Outer) if (at.Values.TryGetValue(hole.Groups[1].Value, out var value)) return value;
        return hole.Value;
    });

    [GeneratedRegex(@"\{([A-Za-z][\w-]*)\}")] private static partial Regex Hole();
}
