using Engine;

namespace TOWN;

/// <summary>
/// Marks a class whose constants are paths that scripts point at; the check looks for each in the layouts.
/// </summary>
[AttributeUsage(AttributeTargets.Class)]
public sealed class WidgetPathsAttribute : Attribute;

/// <summary>
/// The way to a widget: a popup or page, then names below it, which may skip objects. A name after # is one that code
/// gives to a row of a list: "town_shop/SERVICE/#52094".
/// </summary>
public static class WidgetPath
{
    public const char Row = '#';

    /// <summary>The widget if it is switched on.</summary>
    public static SceneObject? Find(string path) => Below(UIPopupRoot.Instance.Object, path);

    static SceneObject? Below(SceneObject parent, ReadOnlySpan<char> path)
    {
        int cut = path.IndexOf('/');
        var name = (cut < 0 ? path : path[..cut]).TrimStart(Row);
        for (int i = 0; i < parent.Children.Count; i++)
        {
            var child = parent.Children[i];
            if (!child.Active) continue;
            bool named = name.SequenceEqual(child.Name);
            if (named && cut < 0) return child;
            if (Below(child, named ? path[(cut + 1)..] : path) is { } found) return found;
        }
        return null;
    }
}
