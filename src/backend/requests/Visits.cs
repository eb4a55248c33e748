namespace Backend;

/// <summary>Visitors and the guest book. No town can be visited yet, so every list is empty.</summary>
static class Visits
{
    const int Grades = 5;

    [Event("LOAD_VISITOR")]
    static object Visitors(Call call) => new { list = Empty.List };

    /// <summary>The towns from which today's gift has been taken.</summary>
    [Event("LOAD_TAKE")]
    static object Taken(Call call) => new { data = new { list = Empty.List } };

    [Event("LOAD_Like")]
    static object Ratings(Call call) => new { likes = new int[Grades], likes_data = new int[Grades] };

    [Event("GUEST_BOOK_EVENTS", "GUEST_BOOK_GET")]
    static object GuestBook(Call call) => new { list = Empty.List, isLast = true, newOnBottom = false };
}
