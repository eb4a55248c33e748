using System.Text.Json.Nodes;
using Common;

namespace Backend;

/// <summary>
/// The neighbours put up the pieces of the running themes. Each of their towns has two places for them, since two themes run at once;
/// the pictures that they enter in the photo contests show these places.
/// </summary>
static class Festivals
{
    const string Town = "USER_Town2", Places = "festivals";
    /// <summary>The type of an event item that is its theme's main building.</summary>
    const int Main = 8;

    [Table("Index")]
    sealed class EventItem
    {
        [Column("ID")] public int id = 0;
        [Column("Type")] public int type = 0;
        [Column("Event")] public int event_id = 0;
    }

    /// <summary>Puts the pieces into a part of a neighbour's record, if it is the one with his buildings.</summary>
    public static void Decorate(Call call, JsonObject town, string key, JsonObject part)
    {
        if (key != Town || town[Places] is not JsonArray places) return;
        var now = DateTime.UnixEpoch.AddMilliseconds(call.Date);
        var contests = call.Server.Content.EventCalendar.Runs(now).FindAll(run => run.Kind == "theme" && run.Begin <= now && run.Row.GetInt("Index") > 0);
        foreach (var contest in contests)
        {
            var tiles = places[ContestRules.ContainerOf(contest.Row.GetInt("Index"))]!.AsArray();
            foreach (var (piece, tile) in PiecesOf(call, contest.Row.GetInt("ID")).Zip(tiles))
                part["data"]![$"{piece}"] = new JsonArray(tile!.DeepClone());
        }
    }

    /// <summary>The main one first.</summary>
    static IEnumerable<int> PiecesOf(Call call, int theme) => call.Server.Content.Table<EventItem>("event_items")
        .Where(item => item.event_id == theme).OrderByDescending(item => item.type == Main).Select(item => item.id).Distinct();
}
