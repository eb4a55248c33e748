namespace Sunmere;

static partial class BackendBench
{
    const string Book = "GUEST_BOOK_EVENTS";

    /// <summary>The ids of an entry and of a reply to it.</summary>
    sealed record Lines(string Entry, string Reply);

    static Lines BookWithALine(WirePlayer owner)
    {
        var entry = owner.Ask(Book, new { handler = "GUEST_BOOK_ADD", receiverId = owner.Id, message = "Welcome" });
        string itemId = (string)entry["result"]!["id"]!;
        var reply = owner.Ask(Book,
            new { handler = "GUEST_BOOK_REPLY_ADD", receiverId = owner.Id, itemId, message = "All" });
        return new(itemId, (string)reply["item"]!["id"]!);
    }

    /// <summary>Requests about visits, each with the attributes that it cannot do without.</summary>
    static (string Key, object Attributes)[] VisitRequests(WirePlayer victim, WirePlayer stranger, Lines lines) =>
    [
        ("VISIT_TOWN_2", new { _auth_token = stranger.Id }),
        ("VISIT_TOWN_3", new { _auth_token = stranger.Id }),
        ("VISIT_TOWN_4", new { _auth_token = stranger.Id }),
        ("VISIT_TOWN_5", new { visitTargetID = stranger.Id }),
        ("VISIT_LOAD_LIKE", new { ID = stranger.Id }),
        ("VISIT_LOAD_LIKE2", new { ownerId = stranger.Id }),
        ("VISIT_REGISTER_VISITER", new { ID = stranger.Id }),
        ("TAKE_TOWN_ITEM", new { _data = new { list = new[] { RichFriend } } }),
        ("LIKE_SEND", new { _receiver = stranger.Id, _index = 0 }),
        ("LIKE_SEND2", new { receiverID = stranger.Id, score = 5 }),
        ("LIKE_REMOVE", new { receiver = stranger.Id }),
        ("REPORT", new { TARGET_ID = stranger.Id, DATA = new { reason = 2 } }),
        ("LOAD_TOWN_RANKING2", new { map = 0 }),
        ("LOAD_LIKE_RANKING", new { GROUP = 1 }),
        (Book, new { handler = "GUEST_BOOK_GET", playerID = stranger.Id }),
        (Book, new { handler = "GUEST_BOOK_GET_REPLY", playerID = victim.Id, itemID = lines.Entry }),
        (Book, new { handler = "GUEST_BOOK_ADD", receiverId = stranger.Id, message = "Hello" }),
        (Book,
            new { handler = "GUEST_BOOK_REPLY_ADD", receiverId = victim.Id, itemId = lines.Entry, message = "Hello" }),
        (Book, new { handler = "GUEST_BOOK_CLEAR_NEW", itemID = lines.Entry }),
        .. Changes(victim, lines),
    ];

    static (string Key, object Attributes)[] Changes(WirePlayer owner, Lines lines)
    {
        var (itemID, replyId) = lines;
        return
        [
            (Book, new { handler = "GUEST_BOOK_MODIFY", playerID = owner.Id, itemID, message = "Mine" }),
            (Book, new { handler = "GUEST_BOOK_REMOVE", playerID = owner.Id, itemID }),
            (Book, new { handler = "GUEST_BOOK_REPLY_MODIFY", receiverId = owner.Id, itemId = itemID, replyId,
                message = "Mine" }),
            (Book, new { handler = "GUEST_BOOK_REPLY_REMOVE", receiverId = owner.Id, itemId = itemID, replyId }),
        ];
    }

    /// <summary>The stranger changes what the victim has written, and flatters himself in the victim's name.</summary>
    static (string Key, object Attributes)[] VisitTrespasses(WirePlayer victim, WirePlayer stranger, Lines lines) =>
    [
        .. Changes(victim, lines),
        (Book, new { handler = "GUEST_BOOK_REMOVE", playerID = stranger.Id, itemID = lines.Entry }),
        (Book, new { handler = "GUEST_BOOK_ADD", receiverId = victim.Id, message = new string('x', 61) }),
        ("LIKE_SEND", new { _sender = victim.Id, _receiver = stranger.Id, _index = 0 }),
        ("LIKE_SEND2", new { senderID = victim.Id, receiverID = stranger.Id, score = 5 }),
        ("LIKE_SEND2", new { receiverID = victim.Id, score = -500 }),
        ("VISIT_REGISTER_VISITER", new { ID = stranger.Id, TOKEN = victim.Id }),
    ];
}
