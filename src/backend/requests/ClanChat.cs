using System.Text.Json;
using System.Text.Json.Nodes;

namespace Backend;

/// <summary>What is said in a clan's chat, by whom, and who may take it back.</summary>
static class ClanChat
{
    const int LongestPost = 200, LongestLog = 300, LongestName = 24;
    enum Kind { Message = 0, Request = 1, System = 2, Notice = 3, Join = 4, Help = 5, Log = 7 }

    /// <summary>Texts that name a scroll, its "item_id".</summary>
    public const string ScrollAdded = "1133", ScrollOpened = "1134";

    /// <summary>The news of the players' own quests come from their games; all other news are the back end's own.</summary>
    static readonly Dictionary<string, Kind> NewsOfPlayers = new()
    {
        ["1008"] = Kind.Notice,
        ["1124"] = Kind.System,
        [ScrollAdded] = Kind.System,
        [ScrollOpened] = Kind.System,
    };

    static readonly string[] AssistKinds = ["ASSIST_GOODS", "ASSIST_AIRPORT", "ASSIST_CRUISE", "ASSIST_HELIPORT"];

    /// <summary>A line of the system in the clan's "default" node.</summary>
    /// <param name="message">The key of its text.</param>
    /// <param name="data">What the text names: "name", "grade" and so on.</param>
    /// <param name="about">Whom it stands under; the caller without one.</param>
    public static void Announce(Call call, string clan, string message, object data, string? about = null)
    {
        var news = JsonSerializer.SerializeToNode(data, Wire.Options)!.AsObject();
        news["message_id"] = message;
        Post(call, clan, ChatNode.Posts, Kind.System, about ?? call.Me, news);
    }

    /// <summary>The caller has led in one of the rankings of the week that has just ended.</summary>
    public static void NameLeader(Call call, string clan, Clans.Deed ranking) => Post(call, clan, ChatNode.Posts, Kind.Notice, call.Me,
        new() { ["message_id"] = "1425", ["activity_type"] = (int)ranking, ["name"] = Records.ProfileOf(call, call.Me).name });

    /// <summary>The caller would like to join: an entry of node "4" that managers answer.</summary>
    public static void AskToJoin(Call call, string clan)
    {
        EndRequest(call, clan, call.Me);
        var profile = Records.ProfileOf(call, call.Me);
        Post(call, clan, ChatNode.Joining, Kind.Join, call.Me,
            new() { ["message_id"] = "1007", ["name"] = profile.name, ["photo"] = profile.photo, ["photo_url"] = profile.photo_url });
    }

    /// <summary>That wish has been answered or withdrawn.</summary>
    public static void EndRequest(Call call, string clan, string player) => Drop(call, clan, ChatNode.Joining, player);

    /// <summary>The last member has left: its chat goes too.</summary>
    public static void Close(Call call, string clan) => ChatTree.DropChat(call, clan);

    /// <summary>Shows the clan that a member has open boxes, or that he has none any more.</summary>
    public static void ShowHelp(Call call, string player)
    {
        if (Clans.Find(call, player)?.Clan is not { } clan) return;
        // The first of the members to see one that has had its day takes it out.
        bool isShown = ChatTree.All(call, ChatTree.Chat(clan, ChatNode.Help)).Exists(entry => AuthorOf(entry) == player && !IsSpent(call, entry));
        bool isWanted = Helps.IsWantedBy(call, player);
        if (isWanted && isShown) return;
        Drop(call, clan, ChatNode.Help, player);
        if (isWanted) Post(call, clan, ChatNode.Help, Kind.Help, player, new() { ["ts"] = call.Now / Calendar.Second });
    }

    /// <summary>Who leaves takes along what he asked for.</summary>
    public static void DropWishes(Call call, string clan, string player)
    {
        Drop(call, clan, ChatNode.Goods, player);
        Drop(call, clan, ChatNode.Help, player);
    }

    static void Drop(Call call, string clan, ChatNode node, string player)
    {
        foreach (var entry in ChatTree.All(call, ChatTree.Chat(clan, node)).Where(entry => AuthorOf(entry) == player))
            ChatTree.Remove(call, entry);
    }

    public static string AskForGoods(Call call, string clan, JsonObject data) =>
        Post(call, clan, ChatNode.Goods, Kind.Request, call.Me, data);

    public static void Say(Call call, string clan, string words) =>
        Post(call, clan, ChatNode.Posts, Kind.Message, call.Me, new() { ["message"] = words });

    static string Post(Call call, string clan, ChatNode node, Kind type, string author, JsonObject data)
    {
        // That a neighbour plays shows nowhere else. A player may be away while the news name him.
        if (Neighbours.Find(call, call.Me) != null) Players.NoteSeen(call);
        return ChatTree.Add(call, ChatTree.Chat(clan, node), new()
        {
            ["type"] = (int)type,
            ["user_name"] = Records.ProfileOf(call, author).name,
            ["user_id"] = author,
            ["club_id"] = clan,
            ["member_status"] = (int)(Clans.Find(call, author)?.Grade ?? Clans.Grade.None),
            ["data"] = data,
            ["timestamp"] = call.Now,
        });
    }

    static string? AuthorOf(ChatTree.Entry entry) => (string?)entry.Value["user_id"];

    sealed record Draft(int type, JsonObject data, string user_name = "", long timestamp = 0);

    /// <summary>A player's game can write posts to his clan's chat and lines to his own log, always as himself.</summary>
    [Event("TREE", "push")]
    static object Push(Call call, string path, Draft value)
    {
        if (path == ChatTree.LogOf(call.Me)) return new { key = Log(call, value) };
        string? clan = Clans.Mine(call)?.Clan;
        Refused.Unless(clan != null && path == ChatTree.Chat(clan, ChatNode.Posts), Refused.Denied);
        if (value.type == (int)Kind.Message)
        {
            string words = PublicText.AsTyped(Text(value.data, "message"), LongestPost);
            Refused.Unless(words != "");
            Say(call, clan!, words);
            return new { };
        }
        string message_id = $"{value.data["message_id"]}";
        Refused.Unless(NewsOfPlayers.TryGetValue(message_id, out var kind) && (int)kind == value.type);
        var data = new JsonObject { ["message_id"] = message_id, ["name"] = Records.ProfileOf(call, call.Me).name };
        if (int.TryParse($"{value.data["item_id"]}", out int item)) data["item_id"] = item;
        Post(call, clan!, ChatNode.Posts, kind, call.Me, data);
        return new { };
    }

    static string Log(Call call, Draft line)
    {
        var data = new JsonObject { ["message"] = PublicText.AsTyped(Text(line.data, "message"), LongestLog) };
        string assist = Text(line.data, "assist");
        Refused.Unless(AssistKinds.Contains(assist) && int.TryParse($"{line.data["id"]}", out _));
        data["assist"] = assist;
        data["id"] = int.Parse($"{line.data["id"]}");
        if (Text(line.data, "assitor_id") is { Length: > 0 and <= 32 } helper) data["assitor_id"] = helper;
        return ChatTree.Add(call, ChatTree.LogOf(call.Me), new()
        {
            ["type"] = (int)Kind.Log,
            ["user_name"] = PublicText.Clean(line.user_name, LongestName),
            ["user_id"] = call.Me,
            ["club_id"] = Clans.Mine(call)?.Clan ?? "",
            ["data"] = data,
            ["timestamp"] = line.timestamp > 0 && line.timestamp <= call.Now ? line.timestamp : call.Now,
        });
    }

    static string Text(JsonObject data, string name) =>
        data[name] is JsonValue member && member.TryGetValue(out string? text) ? text : "";

    /// <summary>
    /// Takes an entry out of the chat: its author may, anybody once it has had its time, and the clan's managers unless a member wishes
    /// for something: a game that has not heard of a new member yet takes him for one who has left. Who takes out the wish to join has
    /// refused it.
    /// </summary>
    [Event("live_call_remove_chat"), Event("preview_call_remove_chat")]
    static object TakeBack(Call call, string id, int type)
    {
        var me = Clans.Require(call);
        var node = Enum.IsDefined((ChatNode)type) ? (ChatNode)type : ChatNode.Posts;
        if (ChatTree.Find(call, ChatTree.Chat(me.Clan, node), id) is not { } entry) return new { removed = false };
        bool isWish = node is ChatNode.Goods or ChatNode.Help;
        bool mayRemove = AuthorOf(entry) == call.Me || me.Grade >= Clans.ToManage && !isWish || IsSpent(call, entry);
        Refused.Unless(mayRemove, Refused.Denied);
        ChatTree.Remove(call, entry);
        if (node == ChatNode.Joining) Clans.Refuse(call, AuthorOf(entry)!);
        return new { removed = true };
    }

    static bool IsSpent(Call call, ChatTree.Entry entry)
    {
        bool isOld = entry.Time < call.Now - Calendar.Day;
        return (Kind?)(int?)entry.Value["type"] switch
        {
            Kind.Request => isOld || (int?)entry.Value["data"]!["count"] >= (int?)entry.Value["data"]!["total"],
            Kind.Help => isOld,
            _ => false,
        };
    }

    /// <summary>Clears away the goods of which nobody has given enough within a day.</summary>
    /// <param name="data">The clan's tag.</param>
    [Event("live_call_remove_goods_request_before_day"), Event("preview_call_remove_goods_request_before_day")]
    static object RemoveOldWishes(Call call, string data)
    {
        Refused.Unless(data == Clans.Mine(call)?.Clan, Refused.Denied);
        var old = ChatTree.All(call, ChatTree.Chat(data, ChatNode.Goods))
            .FindAll(entry => entry.Time < call.Now - Calendar.Day);
        foreach (var entry in old) ChatTree.Remove(call, entry);
        return new { removed = old.Count };
    }
}
