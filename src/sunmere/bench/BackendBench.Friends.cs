namespace Sunmere;

static partial class BackendBench
{
    const string RichFriend = "000000000000000000000001";

    /// <summary>Requests about friends, each with the attributes that it cannot do without.</summary>
    static (string Key, object Attributes)[] SocialRequests(WirePlayer victim, WirePlayer stranger)
    {
        var box = new { building_id = BuildingIds.Airport, building_index = 4, request_index = 0, request_id = 1, request_count = 2 };
        return
        [
            ("FRIEND_EVENTS", new { handler = "LOAD_Friend_Recommend", _level = 8 }),
            ("FRIEND_EVENTS", new { handler = "LOAD_FRIEND_SEARCH", ID = "A1" }),
            ("FRIEND_EVENTS", new { handler = "FRIEND_ALL_NEW_VIEW", _type = 1 }),
            ("FRIEND_EVENTS", new { handler = "FRIENDSHIP_SEND", _receiver = stranger.Id }),
            ("FRIEND_EVENTS", new { handler = "FRIENDSHIP_RECEIVE_LIST", list = new[] { "1" } }),
            ("FRIEND_MAKE_EVENTS", new { handler = "FRIEND_REQUEST", _receiver = stranger.Id }),
            ("FRIEND_MAKE_EVENTS", new { handler = "FRIEND_REQUEST_CANCEL", _receiver = stranger.Id }),
            ("FRIEND_MAKE_EVENTS", new { handler = "FRIEND_ACCEPT", _requester = stranger.Id }),
            ("FRIEND_MAKE_EVENTS", new { handler = "FRIEND_REFUSAL", _requester = stranger.Id }),
            ("FRIEND_MAKE_EVENTS", new { handler = "FRIEND_REMOVE", _friend = stranger.Id }),
            ("FRIEND_REFUSAL_CHECK", new { _receiver = stranger.Id }),
            ("FRIEND_INVITE", new { _target = "A1" }),
            ("FOLLOWER", new { @operator = "add", targetID = stranger.Id }),
            ("FOLLOWER", new { @operator = "remove", targetID = stranger.Id }),
            ("HEART_SEND", new { _auth_token = RichFriend, _target_token = victim.Id, _count = 3 }),
            ("HEART_COLLECT", new { _list = new { list = new[] { 1 } } }),
            ("HELP_EVENTS", new { handler = "HELP_ADD", _help = new { expiry_time = -1, data = box } }),
            ("HELP_EVENTS", new { handler = "HELP_ASSIST", _requester = stranger.Id, _item_id = "1" }),
            ("HELP_EVENTS", new { handler = "HELP_REMOVE", _item_id = "1" }),
            ("HELP_EVENTS", new { handler = "HELP_CLEAR", _building_id = box.building_id }),
            ("HELP_Request", new { _type = "airport", _data = new { _line = 0, _box = 0 }, _time = 1 }),
            ("HELP_Request_Helper", new { _helper = stranger.Id, _time = 1 }),
            ("HELP_Request_Confirm", new { _time = 1 }),
            ("RemoveHelp", new { _auth_token = victim.Id }),
        ];
    }

    /// <summary>What only the victim or a friend of his may ask.</summary>
    static (string Key, object Attributes)[] SocialTrespasses(WirePlayer victim, WirePlayer stranger) =>
    [
        ("FRIEND_EVENTS", new { handler = "FRIENDSHIP_SEND", _receiver = victim.Id }),
        ("HEART_SEND", new { _auth_token = victim.Id, _target_token = stranger.Id, _count = 3 }),
        ("HEART_SEND", new { _auth_token = RichFriend, _target_token = victim.Id, _count = 3 }),
        ("HEART_SEND", new { _auth_token = stranger.Id, _target_token = victim.Id, _count = 3 }),
        ("HELP_EVENTS", new { handler = "LOAD_Help", _auth_token = victim.Id }),
        ("HELP_EVENTS",
            new { handler = "HELP_ASSIST", _assister = RichFriend, _requester = victim.Id, _item_id = "1" }),
        ("HELP_Request_Helper", new { _helper = victim.Id, _time = 1 }),
        ("RemoveHelp", new { _auth_token = victim.Id }),
    ];
}
