using System.Reflection;

namespace Backend;

/// <summary>
/// Marks a static method (<see cref="Call"/>, <see cref="Meanwhile"/>) as something that the neighbours do around the
/// call's player. It stands beside the requests of its feature, and acts through them.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
sealed class HabitAttribute : Attribute;

/// <summary>
/// The players whom the program plays, so that nobody is alone. To every handler they are players like any other. They
/// have no timer: what they would have done is caught up with whenever a real player looks.
/// </summary>
static class Neighbours
{
    const int RichFriendNumber = 1;
    const string Kind = "neighbours";
    const long ShortestPause = 5_000, LongestCatchUp = Calendar.Day;

    public static readonly string RichFriend = $"{RichFriendNumber:x24}";

    static List<Action<Call, Meanwhile>> Habits => field ??=
    [
        .. from type in typeof(Neighbours).Assembly.GetTypes()
           from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
           where method.IsDefined(typeof(HabitAttribute))
           orderby type.Name, method.Name
           select method.CreateDelegate<Action<Call, Meanwhile>>(),
    ];

    /// <summary>By level. The rich friend is not among them: she stands in no list.</summary>
    public static List<Neighbour> All(Call call) =>
        [.. call.Server.Content.Neighbours.Values.Where(neighbour => neighbour.Id != RichFriend)];

    /// <summary>Null for a real player.</summary>
    public static Neighbour? Find(Call call, string player) => call.Server.Content.Neighbours.GetValueOrDefault(player);

    public static List<Neighbour> Among(Call call, IEnumerable<string> players) =>
        [.. players.Select(player => Find(call, player)).OfType<Neighbour>()];

    /// <summary>Makes players of those whom the database does not know yet, and gives their number.</summary>
    public static int MoveIn(Store store, Content content) => content.Neighbours.Values.Sum(neighbour =>
        store.Run("INSERT OR IGNORE INTO player VALUES (?1, ?2, NULL, 0)", neighbour.Id, neighbour.Tag));

    /// <summary>Has them do what fell due around the caller since he last looked.</summary>
    /// <param name="pause">Milliseconds since then for which nothing is done: each time is a write to the disk.</param>
    public static void Advance(Call call, long pause = ShortestPause)
    {
        if (call.Server.Content.Neighbours.Count == 0 || Find(call, call.Me) != null) return;
        long? last = (long?)call.Doc(Kind)?["time"];
        if (call.Now - last < pause) return;
        call.Keep(Kind, new() { ["time"] = call.Now });
        if (last == null) return;
        var meanwhile = new Meanwhile(call.Me, Math.Max(last.Value, call.Now - LongestCatchUp), call.Now);
        foreach (var habit in Habits) Follow(habit, call, meanwhile);
    }

    // The player's own request must not fail for what a neighbour got wrong: his game would not start.
    static void Follow(Action<Call, Meanwhile> habit, Call call, Meanwhile meanwhile)
    {
        call.Store.Run("SAVEPOINT habit");
        try { habit(call, meanwhile); }
        catch (Exception e) when (e is not Microsoft.Data.Sqlite.SqliteException)
        {
            call.Store.Run("ROLLBACK TO habit");
            call.Server.Report($"The neighbours' habit {habit.Method.Name} failed: {e}");
        }
        call.Store.Run("RELEASE habit");
    }
}
