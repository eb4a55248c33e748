using System.Text.Json.Nodes;
using System.Text.RegularExpressions;

namespace Sunmere;

/// <summary>
/// Other accounts on the journey's back end. In their JSON, &lt;me&gt; is the id of the player on the screen, &lt;clan&gt;
/// the tag of his clan, &lt;code&gt; his friend code, &lt;Ben&gt; another's id, and &lt;mail&gt; that of the newest mail on the screen's machine.
/// A number stands for the neighbour of that row.
/// </summary>
static partial class OtherPlayerSteps
{
    static readonly Dictionary<string, WirePlayer> Players = [];
    static readonly Dictionary<string, JsonNode> Replies = [];

    [GeneratedRegex(@"<(\w+)>")]
    private static partial Regex Blank { get; }

    /// <summary>After a restart the same name is the same account.</summary>
    [Step("player _ joins")]
    static void Join(string name)
    {
        BackendSteps.Server.HasOneOwner = false;
        Players[name] = new WirePlayer(name, BackendSteps.Server.Answer).SignIn();
    }

    [Step("player _ asks _"), Step("player _ asks _ with _")]
    static void Ask(string name, string eventKey, string attributes = "{}")
    {
        var player = Joined(name);
        Replies[name] = player.Reply(eventKey, player.Body(eventKey, Filled(attributes)));
    }

    [Step("backend acts as _ in _ with _")]
    static void ActAs(string name, string eventKey, string attributes)
    {
        var answer = BackendSteps.Server.ActAs(ValueOf(name), eventKey, JsonNode.Parse(Filled(attributes))!);
        Replies[name] = new JsonObject { ["scriptData"] = answer };
    }

    /// <summary>The last reply's "scriptData" has these members, and perhaps more.</summary>
    [Step("expect _ hears _")]
    static void Hears(string name, string members) => Judge(name, "scriptData", JsonNode.Parse(Filled(members)));

    [Step("expect _ refused as _")]
    static void IsRefused(string name, string word) => Judge(name, "error", new JsonObject { ["error"] = word });

    static void Judge(string name, string part, JsonNode? wanted)
    {
        var reply = Replies.GetValueOrDefault(name) ?? throw new Refusal($"{name} has asked nothing");
        if (!Holds(reply[part], wanted)) throw new Refusal($"{name} heard {reply.ToJsonString()}");
    }

    static bool Holds(JsonNode? got, JsonNode? wanted) => (got, wanted) switch
    {
        (JsonObject members, JsonObject some) => some.All(member => Holds(members[member.Key], member.Value)),
        (JsonArray list, JsonArray like) => list.Count == like.Count && list.Zip(like, Holds).All(same => same),
        _ => JsonNode.DeepEquals(got, wanted),
    };

    static string Filled(string json) => Blank.Replace(json, blank => ValueOf(blank.Groups[1].Value));

    static string ValueOf(string blank) => blank switch
    {
        "me" => GameSparksHelpers.GetPlayerID(),
        "clan" => GameSparksHelpers.GetClanTag(),
        "code" => GameSparksContents.Instance.auth.private_tag,
        "mail" => GameSparksContents.Instance.mails.list.MaxBy(mail => mail.time)?.id
            ?? throw new Refusal("the mailbox is empty"),
        _ => int.TryParse(blank, out int neighbour) ? $"{neighbour:x24}" : Joined(blank).Id,
    };

    public static WirePlayer Joined(string name) => Players.GetValueOrDefault(name) ?? throw new Refusal($"{name} has not joined");
}
