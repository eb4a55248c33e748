using System.Globalization;
using System.Text.RegularExpressions;

namespace Engine;

// References between objects, and calls from events to methods of components.
sealed partial class Builder
{
    const StringSplitOptions Clean = StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries;

    // Whether a value can only be found once all objects exist.
    static bool IsTied(Type type, string text)
    {
        if (type == typeof(Callback) || type == typeof(Callbacks)) return true;
        if (Values.ItemOf(type) is { } item) return IsTied(item, text);
        return type == typeof(SceneObject) || typeof(Component).IsAssignableFrom(type);
    }

    object? Link(string text, Type type, SceneObject? at)
    {
        if (type == typeof(Callback)) return text == "" ? null : CallOf(text, at!);
        if (type == typeof(Callbacks))
        {
            var calls = new Callbacks();
            foreach (var call in text.Split(';', Clean)) calls.Add(CallOf(call, at!));
            return calls;
        }
        if (Values.ItemOf(type) is { } item) return Values.List(type, item, text.Split(',', Clean).Select(one => Link(one, item, at)));
        if (text is "" or "null") return null;
        var found = text == "self" || text[0] == '@' ? Refer(text, at)
            : Resources.Load<SceneObject>(text) ?? throw new FormatException($"no template '{text}' in content/ (objects are written @name)");
        return type == typeof(SceneObject) ? found : found.Get(type) ?? throw new FormatException($"'{text}' ({found.Path}) has no {type.Name}");
    }

    /// <summary>"self", "@name" (below the object, then around it), "@name/child/path" or "@/UI/whole/path".</summary>
    SceneObject Refer(string text, SceneObject? from)
    {
        if (text == "self") return from!;
        if (text[0] != '@') throw new FormatException($"'{text}' is no reference: write @name or self");
        if (text.StartsWith("@/")) return FromTop(text[2..], from) ?? throw new FormatException($"nothing at '{text[1..]}'");
        var parts = text[1..].Split('/', 2);
        for (var at = from; at is not null; at = Above(at))
            if (Near(at, parts[0]) is { } found && (parts.Length == 1 ? found : found.Find(parts[1])) is { } hit) return hit;
        throw new FormatException($"no object '{text[1..]}'");
    }

    // The tree is not placed yet: above its top lies the place that it will have.
    SceneObject? Above(SceneObject at) => at.Parent ?? (at.Scene == null ? outer : null);

    // Popups that were never opened are known by name, not by what is in them.
    static SceneObject? Near(SceneObject at, string name)
    {
        if (at.Name == name) return at;
        if (at.Unbuilt) return null;
        foreach (var child in at.Children) if (Near(child, name) is { } found) return found;
        return null;
    }

    SceneObject? FromTop(string path, SceneObject? from)
    {
        var parts = path.Split('/', 2);
        var top = from;
        while (top is not null && Above(top) is { } above) top = above;
        if (top?.Name == parts[0]) return parts.Length == 1 ? top : top.Find(parts[1]);
        foreach (var scene in Scene.Loading)
            foreach (var root in scene.Roots)
                if (root.Name == parts[0] && (parts.Length == 1 ? root : root.Find(parts[1])) is { } found) return found;
        return null;
    }

    // "OnBuy(self, 3)" goes to the nearest object upwards that has the method, "@town_shop.OnClose" to a given one.
    Callback CallOf(string text, SceneObject at)
    {
        var m = Call().Match(text);
        if (!m.Success) throw new FormatException($"'{text}' is no call: write Method(self, 3) or @object.Method");
        var method = m.Groups["method"].Value;
        object?[] arguments = [.. m.Groups["arguments"].Value.Split(',', Clean).Select(one => Argument(one, at))];
        bool given = m.Groups["target"].Success;
        var target = given ? Refer("@" + m.Groups["target"].Value, at) : at;
        // What is not built yet is believed; its own file is checked when it is.
        if (given && target.Unbuilt || Answers(target)) return new(target, method, arguments);
        for (var up = given ? null : Above(target); up is not null; up = Above(up)) if (Answers(up)) return new(up, method, arguments);
        throw new FormatException($"no component {(given ? "of " + target.Name : "upwards")} has {method} for {arguments.Length} argument(s) of that kind");

        bool Answers(SceneObject o) => o.Components.Any(c => Messages.Takes(c.GetType(), method, arguments));
    }

    object? Argument(string text, SceneObject at)
    {
        if (text == "self" || text[0] == '@') return Refer(text, at);
        if (text is "true" or "false") return text == "true";
        if (text == "null") return null;
        if (text.Length > 1 && text[0] == '\'' && text[^1] == '\'') return text[1..^1];
        if (int.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out int whole)) return whole;
        if (float.TryParse(text, NumberStyles.Float, CultureInfo.InvariantCulture, out float number)) return number;
        throw new FormatException($"'{text}' is no argument: write self, @name, a number, true, false or 'a text'");
    }

    [GeneratedRegex(@"^(?:@(?<target>.+)\.)?(?<method>\w+)(?:\((?<arguments>.*)\))?$")] private static partial Regex Call();
}
