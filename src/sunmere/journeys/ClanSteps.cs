using System.Text.Json.Nodes;

namespace Sunmere;

static class ClanSteps
{
    static string ClanOf(string player) =>
        (string?)Asked(player, "CLAN_EVENTS", new { handler = "LOAD_ClanInfo" })["data"]?["tag"] ?? throw new Refusal($"{player} is in no clan");

    static JsonNode Asked(string player, string key, object attributes) => OtherPlayerSteps.Joined(player).Ask(key, attributes);

    /// <summary>By a request that the other, who leads the clan, accepts; the game is told of it as of any other answer.</summary>
    [Step("join the clan of _")]
    static void Join(string leader)
    {
        string clan = ClanOf(leader), me = GameSparksHelpers.GetPlayerID();
        BackendSteps.Server.ActAs(me, "CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = clan, _open_type = 2 });
        Asked(leader, "CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = clan, _operator = "accept_request", _member_id = me });
        GameEvent.Publish(GameEvent.BEHAVIOUR.MESSAGE_SYNC);
        Journey.Until(() => GameSparksContents.Instance.clans.GetClanTag() == clan, "the game has not heard of it");
    }

    [Step("_ says _")]
    static void Say(string player, string words) => Asked(player, "TREE", new
    {
        @operator = "push",
        path = $"team_chat/{ClanOf(player)}/default",
        value = new { type = 0, data = new { message = words } },
    });

    [Step("_ asks for _")]
    static void AskForGoods(string player, int goods) =>
        Asked(player, "CLAN_ASSIST_GOODS_EVENTS", new { handler = "CLAN_REQUEST_GOODS", id = goods, count = 1 });

    /// <summary>One of what the player has asked for last.</summary>
    [Step("_ gives goods to me")]
    static void GiveGoods(string player)
    {
        string me = GameSparksHelpers.GetPlayerID();
        var wish = FirebaseChat.Instance.list.FindLast(entry => entry is { Mine: true, type: GameSparksClans.CHAT_TYPE.REQUEST })
            ?? throw new Refusal("the player has asked for nothing");
        var reply = Asked(player, "CLAN_ASSIST_GOODS_EVENTS",
            new { handler = "CLAN_ASSIST_GOODS", target_id = me, id = wish.data.GetNumber("ts") });
        if ((int?)reply["result_code"] != 1) throw new Refusal($"{player} heard {reply.ToJsonString()}");
    }
}
