using Engine;
using USER;

namespace TOWN;

/// <summary>A node of the tree that notice marks ask. It counts what wants attention below it, at most once a frame.</summary>
/// <param name="count">What a leaf counts by itself.</param>
public class Badge(string name = "", Func<int>? count = null)
{
    public readonly string name = name;
    public readonly List<Badge> childs = [];

    int value;
    long updated_frame = -1;

    public Badge Attach(Badge child)
    {
        childs.Add(child);
        return this;
    }

    public virtual int GetValue()
    {
        if (updated_frame != Time.Frame) (value, updated_frame) = (count?.Invoke() ?? childs.Sum(static child => child.GetValue()), Time.Frame);
        return value;
    }
}

public static class BadgeBuilder
{
    public static readonly Badge root = new Badge("root")
        .Attach(new Badge("lobby").Attach(new("lobby_servicefee", () => FeeBoxIsFull ? 1 : 0)))
        .Attach(new Badge("side_menu").Attach(new("mail", () => GameSparksContents.Instance.mails.HasReceivable() ? 1 : 0)));

    static bool FeeBoxIsFull => SceneTown.owner && SceneTownServiceFee.Instance != null
        && SceneTownServiceFee.Instance.Value >= UserHelper.GetRankData(User.me.info.Rank).bonus_limit;

    public static Badge? Find(string name) => FindSub(root, name);

    public static Badge? FindSub(Badge node, string name)
    {
        if (node.name == name) return node;
        foreach (var child in node.childs)
            if (FindSub(child, name) is { } found) return found;
        return null;
    }

    /// <summary>False also for a name that the tree does not have.</summary>
    public static bool Check(string name) => Find(name)?.GetValue() > 0;
}
