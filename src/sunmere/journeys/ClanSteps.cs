using System.Text.Json.Nodes;
using Engine;
using TOWN;

namespace Sunmere;

static class ClanSteps
{
    static string ClanOf(string player) =>
        (string?)Asked(player, "CLAN_EVENTS", new { handler = "LOAD_ClanInfo" })["data"]?["tag"] ?? throw new Refusal($"{player} is in no clan");

    static JsonNode Asked(string player, string key, object attributes) => OtherPlayerSteps.Joined(player).Ask(key, attributes);

    /// <summary>Clans are recommended to those who speak their language, and journeys join the English ones.</summary>
    [Step("English clans speak as the player does")]
    static void SpeakAlike()
    {
        using var store = Backend.Store.AsItIs(Hosting.DatabaseFile!);
        store.Run("UPDATE clan SET language = ?1 + ?2 - language WHERE language IN (?1, ?2)",
            GameDatabaseLanguage.GetCurrentLanguageEnum(), (int)GameDatabaseLanguage.DEFAULT_LANGUAGE);
    }

    [Step("_ says _")]
    static void Say(string player, string words) => Asked(player, "TREE", new
    {
        @operator = "push",
        path = $"team_chat/{ClanOf(player)}/default",
        value = new { type = 0, data = new { message = words } },
    });

    /// <summary>A button of the entry that has these words.</summary>
    [Step("on the line _ tap _")]
    static void TapOnLine(string words, string button)
    {
        Step.Play($"expect \"{words}\"");
        var entry = Sight.Find(new(words, Quoted: true)).Select(label => label.Object.GetInParents<UIWidgetChatBase>()).First(found => found != null);
        Step.Play($"tap {entry!.Name}/{button}");
    }

    [Step("_ says _ _ times")]
    static void SayOften(string player, string words, int times)
    {
        for (int i = 1; i <= times; i++) Say(player, $"{words} {i}");
    }

    /// <summary>Drags the list up until nothing older comes any more.</summary>
    [Step("leaf through the chat")]
    static void Leaf()
    {
        var view = World.FindAny<UIPopupClans_Chatting>()!.chatting.view;
        for (float end = 1; end != view.Panel.ClipOffset.Y;)
        {
            end = view.Panel.ClipOffset.Y;
            for (int drag = 0; drag < 8; drag++) Step.Play("drag from 200,200 by 0,330");
            Journey.Seconds(1);
        }
    }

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

    [Step("lead a clan named _")]
    static void Lead(string name)
    {
        Send("CLAN_Create", name, GameSparksClans.OPEN_TYPE.OPEN);
        GameSparksContents.Instance.clans.LOAD_CLAN_INFO(initialize: false);
        Journey.Until(() => GameSparksContents.Instance.clans.IsJoinClan(), "the game has not heard of it");
    }

    /// <summary>It takes in no neighbour then, who may else come at any moment of the hour; nor anybody else.</summary>
    [Step("close my clan")]
    static void Close() => Send("CLAN_Update", "", GameSparksClans.OPEN_TYPE.CLOSE);

    [Step("open my clan")]
    static void Reopen() => Send("CLAN_Update", "", GameSparksClans.OPEN_TYPE.OPEN);

    static void Send(string handler, string name, GameSparksClans.OPEN_TYPE entrance)
    {
        var form = new { _name = name, _desc = "", _open_type = (int)entrance, _limit_level = 1, _language = 1, _icon = new[] { 1, 1, 1, 0 } };
        var reply = BackendSteps.Server.ActAs(GameSparksHelpers.GetPlayerID(), "CLAN_EVENTS", new { handler, DATAS = form });
        if ((int?)reply["return_code"] != 0) throw new Refusal($"the clan's master heard {reply.ToJsonString()}");
    }

    [Step("_ joins my clan")]
    static void JoinMine(string player) => Join(player, GameSparksContents.Instance.clans.GetClanTag());

    /// <summary>Also while the player on the screen has not signed in.</summary>
    [Step("_ joins the clan named _")]
    static void JoinNamed(string player, string clan)
    {
        using var store = Backend.Store.AsItIs(Hosting.DatabaseFile!);
        Join(player, store.Text("SELECT tag FROM clan WHERE name = ?1", clan));
    }

    static void Join(string player, string? tag)
    {
        var reply = Asked(player, "CLAN_EVENTS", new { handler = "CLAN_Join", _clan_id = tag, _open_type = 0 });
        if ((int?)reply["return_code"] != 0) throw new Refusal($"{player} heard {reply.ToJsonString()}");
    }

    [Step("expect _ posts in the clan of _")]
    static void CountPosts(int count, string player)
    {
        int found() => Asked(player, "TREE", new { @operator = "query", path = $"team_chat/{ClanOf(player)}/default" })["list"]!.AsArray().Count;
        Journey.Until(() => found() == count, () => $"there are {found()}");
    }

    [Step("_ fills a box at the airport")]
    static void FillBox(string player) => FirebaseChat.Instance.SendReceiveHelp(OtherPlayerSteps.Joined(player).Id, player, 2, 30001,
        SyncTimeControl.Instance.epoch_now, FirebaseChat.ASSIST_AIRPORT);
}
