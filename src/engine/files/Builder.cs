using System.Reflection;

namespace Engine;

/// <summary>
/// Makes objects with components from the elements of one file. Everything is made first, then references and calls are tied, and
/// only then the tree is placed, so that components wake in a finished tree.
/// </summary>
sealed partial class Builder(string file, SceneObject? outer)
{
    static readonly List<Fault> All = [];

    readonly Markup _markup = Markup.Shared;
    readonly Values _values = new(Markup.Shared.Tokens);
    readonly List<Action> _ties = [];
    readonly List<(object Owner, Source Where, SceneObject? At)> _filled = [];
    bool _unread;

    /// <summary>What was wrong in the files read so far.</summary>
    public static IReadOnlyList<Fault> Faults => All;

    internal static void ForgetFaults() => All.Clear();

    /// <summary>Makes all objects of the file, still without a parent.</summary>
    public List<SceneObject> Build()
    {
        var made = new List<SceneObject>();
        foreach (var element in Read()) if (Make(element, null) is { } one) made.Add(one);
        Tie();
        return made;
    }

    /// <summary>Gives an empty object the inside of the file's one element.</summary>
    public void BuildInto(SceneObject at)
    {
        var elements = Read();
        if (elements is not [var element])
        {
            if (elements.Count > 0 || !_unread) Say(new(Markup.Short(file), 1), at, "a file that is opened by name needs exactly one element");
            return;
        }
        element.Take("name");       // it has that of the file, and is opened by code
        element.Take("active");
        Equip(element, at);
        Tie();
    }

    /// <summary>Makes the designer asset that the file holds.</summary>
    public Asset? BuildAsset(Type type)
    {
        if (Read() is not [{ Tag: "asset" } element]) return null;
        var asset = (Asset?)New(element, type, null);
        Tie();
        return asset;
    }

    // What could not be read is told and left out.
    List<Element> Read()
    {
        foreach (var broken in _markup.Broken) Tell(broken, null);
        _markup.Broken.Clear();
        var elements = _markup.Read(file);
        foreach (var broken in elements.Where(static e => e.Tag == "")) Tell(broken, null);
        _unread = elements.RemoveAll(static e => e.Tag == "") > 0;
        return elements;
    }

    void Tie()
    {
        foreach (var tie in _ties) tie();
        _ties.Clear();
        foreach (var (owner, where, at) in _filled)
            foreach (var name in Member.Unset(owner)) Say(where, at, $"{owner.GetType().Name} needs {name}=");
        _filled.Clear();
    }

    SceneObject? Make(Element element, SceneObject? parent)
    {
        if (element.Tag == "")
        {
            Tell(element, parent);
            return null;
        }
        if (element.Tag == "files")
        {
            ListFiles(element, parent);
            return null;
        }
        var made = SceneObject.Detached(element.Take("name") ?? element.Tag);
        made.Layer = (parent ?? outer)?.Layer ?? Layers.Default;
        if (element.Take("active") is { } active && !Truth(active)) made.Active = false;
        if (parent is not null) made.SetParent(parent);
        Equip(element, made);
        return made;

        bool Truth(string text)
        {
            bool truth = true;
            Try(element.At, made, () => truth = _values.Truth(text));
            return truth;
        }
    }

    void ListFiles(Element element, SceneObject? parent)
    {
        var name = element.Take("in") ?? "";
        // An interface that has been unloaded would be held in memory, with all its windows.
        SceneFiles.Later.RemoveAll(static listed => listed.Object.Destroyed);
        int before = SceneFiles.Later.Count;
        foreach (var listed in SceneFiles.ListedIn(name))
        {
            var made = SceneObject.Detached(Path.GetFileNameWithoutExtension(listed));
            made.Active = false;
            made.Layer = parent?.Layer ?? Layers.Default;
            SceneFiles.BuildLater(made, listed);
            made.SetParent(parent);
        }
        if (SceneFiles.Later.Count == before) Say(element.At, parent, $"no layout begins with <layout in=\"{name}\">");
    }

    void Equip(Element element, SceneObject at)
    {
        Tell(element, at);
        if (Elements.Find(element.Tag) is { } equip) equip(at);
        else Say(element.At, at, $"unknown element <{element.Tag}>{Fault.Near(element.Tag, Elements.Names.Concat(_markup.Templates))}");
        ReadAttributes(element, at);
        foreach (var child in element.Children)
            if (child.Tag == "component") AddComponent(child, at);
            else Make(child, at);
    }

    void ReadAttributes(Element element, SceneObject at)
    {
        var left = new List<(string Name, Written Text)>();
        // First what components understand in their own way, since that may add other components.
        foreach (var (name, text) in element.Attributes)
        {
            bool taken = true;      // also when it is understood, but wrong
            Try(text.At, at, name, () => taken = ReadCommon(at, name, text.Value));
            for (int i = 0; i < at.Components.Count && !taken; i++)
                if (at.Components[i] is IReadsAttributes reader)
                {
                    taken = true;
                    Try(text.At, at, name, () => taken = reader.ReadAttribute(name, text.Value, _values));
                }
            if (!taken) left.Add((name, text));
        }
        foreach (var (name, text) in left)
        {
            var owner = at.Components.FirstOrDefault(c => Member.Find(c.GetType(), name) != null);
            if (owner is not null) Set(owner, Member.Find(owner.GetType(), name)!, text, at, name);
            else if (Elements.Find(element.Tag) != null)
                Say(text.At, at, $"no attribute '{name}' here{Fault.Near(name, at.Components.SelectMany(c => Member.Names(c.GetType())))}");
        }
    }

    bool ReadCommon(SceneObject at, string name, string text)
    {
        switch (name)
        {
            case "pos": at.Position = _values.Triple(text); return true;
            case "rot": at.Angles = _values.Numbers(text) is [var z] ? new(0, 0, z) : _values.Triple(text); return true;
            case "scale": at.Scale = _values.Numbers(text) is [var x, var y] ? new(x, y, 1) : _values.Triple(text); return true;
            case "tag": at.Tag = text; return true;
            case "layer":
                if (Layers.Index(text) == 31) throw new FormatException($"no layer '{text}'");
                at.Layer = Layers.Index(text);
                return true;
            default: return false;
        }
    }

    void AddComponent(Element element, SceneObject at)
    {
        if (New(element, typeof(Component), at) is Component component) at.Add(component);
    }

    // A component or asset by its class, with its fields.
    object? New(Element element, Type kind, SceneObject? at)
    {
        object? made = null;
        Try(element.At, at, () => made = Activator.CreateInstance(Classes.Find(element.Take("class") ?? "", kind), nonPublic: true)!);
        if (made != null) Fill(made, element, at);
        return made;
    }

    // Attributes are fields; child elements are records, or lists of them.
    void Fill(object owner, Element element, SceneObject? at)
    {
        var type = owner.GetType();
        if (SceneFiles.FindsUnsetFields) _filled.Add((owner, element.At, at));
        foreach (var (name, text) in element.Attributes)
        {
            if (Member.Find(type, name) is { } member) Set(owner, member, text, at, name);
            else Say(text.At, at, $"{type.Name} has no field '{name}'{Fault.Near(name, Member.Names(type))}");
        }
        foreach (var child in element.Children)
        {
            if (Member.Find(type, child.Tag) is not { } member)
            {
                Say(child.At, at, $"{type.Name} has no field '{child.Tag}'{Fault.Near(child.Tag, Member.Names(type))}");
                continue;
            }
            Try(child.At, at, child.Tag, () => member.Set(owner, Values.ItemOf(member.Type) is { } item
                ? Values.List(member.Type, item, [.. child.Children.Select(one => one.Tag == "null" ? null : Record(item, one, at))])
                : Record(member.Type, child, at)));
        }
    }

    object Record(Type type, Element element, SceneObject? at)
    {
        if (element.Take("class") is { } name) type = Classes.Find(name, type);
        if (!type.IsValueType && !type.IsDefined(typeof(RecordAttribute), inherit: true))
            throw new FormatException($"{type.Name} is no [Record], so copies would share it");
        var record = Activator.CreateInstance(type, nonPublic: true)!;
        Fill(record, element, at);
        return record;
    }

    void Set(object owner, Member member, Written text, SceneObject? at, string name) => Try(text.At, at, name, () =>
    {
        if (IsTied(member.Type, text.Value)) _ties.Add(() => Try(text.At, at, name, () => member.Set(owner, Link(text.Value, member.Type, at))));
        else member.Set(owner, _values.Read(text.Value, member.Type));
    });

    void Tell(Element element, SceneObject? at)
    {
        foreach (var (where, text) in element.Faults) Say(where, at, text);
    }

    void Say(Source where, SceneObject? at, string text) => Say(new(where.File, where.Line, PathOf(at), text));

    internal static void Say(Fault fault)
    {
        if (All.Contains(fault)) return;        // a template that is used often is wrong once
        All.Add(fault);
        Log.Warning(fault.ToString());
    }

    string PathOf(SceneObject? at)
    {
        if (at is null) return outer?.Path ?? "";
        var top = at;
        while (top.Parent is not null) top = top.Parent;
        return top.Scene == null && outer is not null ? outer.Path + "/" + at.Path : at.Path;
    }

    void Try(Source where, SceneObject? at, Action act) => Try(where, at, "", act);

    void Try(Source where, SceneObject? at, string name, Action act)
    {
        try { act(); }
        catch (Exception e)
        {
            Say(where, at, (name == "" ? "" : name + ": ") + (e is TargetInvocationException { InnerException: { } inner } ? inner : e).Message);
        }
    }
}
