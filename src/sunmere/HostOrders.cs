using Backend;
using Engine;
using Microsoft.Data.Sqlite;

namespace Sunmere;

/// <summary>What the host of a shared back end types while it runs.</summary>
static class HostOrders
{
    const int ReportsShown = 50;
    const string Orders = "state, reports, close, open, say TEXT [times=3], mail ITEM COUNT TITLE TEXT, block CODE [days=7], unblock CODE, rename CODE, "
        + "oldest [VERSION] or newest [VERSION]";

    [Word("host", "ORDER [home=FOLDER]", "tells a running back end to close, to say something or to shut somebody out")]
    static int Run(Arguments arguments)
    {
        Storage.Root = Path.GetFullPath(arguments["home"] ?? Storage.PlayersFolder + "-host");
        if (!File.Exists(Hosting.DatabaseFile)) throw new Refusal($"There is no back end in {Storage.Root}: home=FOLDER names another folder.");
        // The back end's waits go by this clock, and it may stand ahead of the machine's.
        SteadyClock.Follow(static () => DateTime.UtcNow);
        using var server = new Server(Hosting.DatabaseFile, Resources.Root)
        {
            Clock = () => Time.UtcNow,
            Lead = () => Time.Lead,
            Reach = SteadyClock.Reach,
        };
        if (arguments.Names is ["mail", ..])
        {
            // What can be given stands in the tables, and the newest are the host's own.
            if (new Downloads(Storage.PathOf("downloads")).FolderOf(Downloads.Tables) is { } newest) Resources.Lay(newest);
            GameDatabase.Instance.Initialize();
        }
        try { Console.WriteLine(CarryOut(server, arguments)); }
        catch (SqliteException e) { throw new Refusal($"{Hosting.DatabaseFile} cannot be used: {e.Message}"); }
        return 0;
    }

    public static string CarryOut(Server server, Arguments arguments)
    {
        var desk = new HostDesk(server);
        switch (arguments.Names)
        {
            case ["state"]: break;
            case ["reports"]: return desk.Reports(ReportsShown) is { Count: > 0 } reports ? string.Join('\n', reports) : "Nobody has been reported.";
            case ["close"]: desk.Close(); break;
            case ["open"]: desk.Open(); break;
            case ["say", var text]: return $"{desk.Say(text, Count(arguments, "times", 3))} players will read it.";
            case ["mail", var item, var count, var title, var text] when int.TryParse(item, out int id) && int.TryParse(count, out int number):
                // A mail that brings nothing is a letter.
                if (number > 0 && !AssetHelper.IsKept(id)) throw new Refusal($"{id} is nothing that a player can have.");
                if (title.Contains(';')) throw new Refusal("A title cannot hold a ';': the game would end it there.");
                return $"{server.MailEverybody(id, number, $"{title};{text}")} players get it.";
            case ["block", var code]: _ = desk.Block(code, Count(arguments, "days", 7)) ?? throw Nobody(code); break;
            case ["unblock", var code]: if (!desk.Unblock(code)) throw Nobody(code); break;
            case ["rename", var code]: return $"{desk.BanName(code) ?? throw Nobody(code)} has to take another name.";
            case [("oldest" or "newest") and var rule, .. var version] when version.Count < 2:
                if (!desk.Require(rule, version.FirstOrDefault(""))) throw new Refusal($"{version[0]} is no version such as 1.2.3.");
                break;
            default: throw new Refusal("The orders are " + Orders + ".");
        }
        return string.Join('\n', desk.State());
    }

    static int Count(Arguments arguments, string option, int otherwise) => arguments.Number(option, otherwise) is >= 1 and var count
        ? (int)count : throw new Refusal($"{option}={arguments[option]}: it must be 1 or more.");

    static Refusal Nobody(string code) => new($"Nobody has the friend code {code}.");
}
