namespace TOWN;

/// <summary>New friends. A request has a mark of its own.</summary>
[BadgeLeaf("friend", "accept")]
public class BadgeFriendAccept(string name) : Badge(name)
{
    protected override int Count() =>
        Services.friends.me.friends.Count(static entry => entry is { isNew: true, state: FriendState.Friend });
}

[BadgeLeaf("friend", "request")]
public class BadgeFriendRequest(string name) : Badge(name)
{
    protected override int Count() =>
        Services.friends.me.friends.Count(static entry => entry.isNew && UIPopupFriends.MESSAGE.IsListed(entry));
}

[BadgeLeaf("friend", "helper")]
public class BadgeFriendHelper(string name) : Badge(name)
{
    protected override int Count()
    {
        Services.helper.Refresh();
        return Services.helper.helped_users.Count(static helper => helper.isNew);
    }
}

[BadgeLeaf("friend", "visitor")]
public class BadgeFriendVisitor(string name) : Badge(name)
{
    protected override int Count() => Services.visitor.data.visitors.Count(static visitor => visitor.isNew);
}
