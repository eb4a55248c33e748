namespace Backend;

/// <summary>Friends, visitors, help and the guest book. Players cannot meet yet, so every list is empty.</summary>
static class Friends
{
    const int Grades = 5;

    [Event("FRIEND_EVENTS", "LOAD_FRIEND")]
    static object Load(Call call) => new { return_code = 0, list = Empty.List };

    [Event("FRIEND_EVENTS", "LOAD_FRIENDSHIP")]
    static object Presents(Call call) => new { send_list = Empty.List, receive_list = Empty.List };

    [Event("FOLLOWER", "load")]
    static object Followed(Call call) => new { result = true, list = Empty.List, followerCount = 0 };

    [Event("LOAD_VISITOR"), Event("HELP_EVENTS", "LOAD_HELPER")]
    static object Visitors(Call call) => new { list = Empty.List };

    /// <summary>The towns from which today's gift has been taken.</summary>
    [Event("LOAD_TAKE")]
    static object Taken(Call call) => new { data = new { list = Empty.List } };

    [Event("LOAD_Like")]
    static object Ratings(Call call) => new { likes = new int[Grades], likes_data = new int[Grades] };

    [Event("HELP_EVENTS", "LOAD_Help")]
    static object HelpWanted(Call call) => new { _list = Empty.List };

    [Event("GUEST_BOOK_EVENTS", "GUEST_BOOK_GET")]
    static object GuestBook(Call call) => new { list = Empty.List, isLast = true, newOnBottom = false };
}
