using System.Reflection;
using Engine;

namespace TOWN;

/// <summary>
/// The tree of notice marks. Its branches stand here, its leaves with their features
/// (<see cref="BadgeLeafAttribute"/>).
/// </summary>
public static class BadgeBuilder
{
    static readonly (string Parent, string Name)[] Branches =
    [
        ("root", "lobby"),
        ("root", "game_event"),
        ("root", "side_menu"), ("side_menu", "option"),
        ("root", "friend"),
        ("root", "event_shop"), ("event_shop", "event_shop_pass"),
        ("root", "store"), ("store", "store_storage"),
        ("root", "map"), ("map", "map_resort"), ("map", "map_cliff"),
        ("root", "quick"),
    ];

    // Many marks ask in every frame, so a name is searched once, until the tree changes.
    static readonly Dictionary<string, Badge?> Found = [];

    static BadgeBuilder() => World.Emptied += static () => Replace(new());

    public static Badge root { get; private set; } = new();

    public static void Init()
    {
        Replace(new("root"));
        foreach (var (parent, name) in Branches) Branch(parent).Attach(new(name));
        foreach (var type in typeof(Badge).Assembly.GetTypes().Where(type => type.IsSubclassOf(typeof(Badge))))
            foreach (var leaf in type.GetCustomAttributes<BadgeLeafAttribute>())
                Branch(leaf.Parent).Attach((Badge)Activator.CreateInstance(type, [leaf.Name, .. leaf.Arguments])!);
    }

    public static Badge? Find(string name) =>
        Found.TryGetValue(name, out var known) ? known : Found[name] = FindSub(root, name);

    public static Badge? FindSub(Badge? node, string name)
    {
        if (node == null || node.name == name) return node;
        foreach (var child in node.childs)
            if (FindSub(child, name) is { } found) return found;
        return null;
    }

    /// <summary>False also for a name that the tree does not have.</summary>
    public static bool Check(string name) => Find(name)?.GetValue() > 0;

    public static void Clear() => root.Clear();

    internal static void ForgetNames() => Found.Clear();

    static Badge Branch(string name) =>
        Find(name) ?? throw new InvalidOperationException($"The badge tree has no branch '{name}'.");

    static void Replace(Badge tree)
    {
        root = tree;
        ForgetNames();
    }
}
