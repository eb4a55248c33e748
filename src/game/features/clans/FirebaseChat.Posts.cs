using AzureClient;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;

// What the player's game writes. Nobody waits for it: a post is seen when the back end has it. Words that have not got there come back.
public partial class FirebaseChat
{
    public const string ASSIST_GOODS = "ASSIST_GOODS", ASSIST_AIRPORT = "ASSIST_AIRPORT", ASSIST_CRUISE = "ASSIST_CRUISE",
        ASSIST_HELIPORT = "ASSIST_HELIPORT";

    public static string Stage => AzureSettings.PreviewBuild ? "preview" : "live";

    public void SendMessage(string user_name, string user_id, string club_id, int status, string message, int chat_type) =>
        SendMessage(user_name, user_id, club_id, status, chat_type, new AZRequestData().AddString("message", message));

    public void SendMessage(string user_name, string user_id, string club_id, int status, int chat_type, AZData _data)
    {
        if (!Clans.IsJoinClan()) return;
        long last = list.FindLast(entry => entry.Mine)?.timestamp ?? 0;
        Database.Push(PathOf(REF_DEFAUT), Record(user_name, user_id, club_id, chat_type, SyncTimeControl.Instance.epoch_now, _data)
            .AddNumber("member_status", status), reply =>
            {
                if (_data.GetString("message") is not { } words) return;
                // Only the answer may have been lost. Whoever is asked to try again would then say it twice.
                Database.Read(PathOf(REF_DEFAUT), found =>
                {
                    if (found?.Select(ToConvertDefault).Any(post => post.Mine && post.data.GetString("message") == words.Trim()) == true) return;
                    SocialService.Apologise(reply);
                    onUnsent.OnNext(words);
                }, start: last + 1, last: CHAT_LOAD_COUNT, patience: NetworkHelper.Patience);
            });
    }

    /// <summary>Tells of a scroll of the clan's quests.</summary>
    public void SendClubMissionMessage(string user_name, string user_id, string club_id, int status, string message_id,
        int item_id, int chat_type) => SendMessage(user_name, user_id, club_id, status, chat_type,
            new AZRequestData().AddString("message_id", message_id).AddNumber("item_id", item_id));

    static AZRequestData Record(string user_name, string user_id, string club_id, int type, long timestamp, AZData data) =>
        new AZRequestData().AddNumber("type", type).AddString("user_name", user_name).AddString("user_id", user_id)
            .AddString("club_id", club_id).AddNumber("timestamp", timestamp).AddObject("data", data);

    /// <summary>Asks for an entry to be taken out. It leaves the lists when the back end says that it has gone.</summary>
    /// <param name="failed">Runs when no answer has come.</param>
    public void RemoveMessage(string _key, string user_name, string user_id, string club_id, int status, string message,
        long timestamp, int chat_type, Action? failed = null) => Database.Call(Stage + "_call_remove_chat",
            Record(user_name, user_id, club_id, chat_type, timestamp, new AZRequestData().AddString("message", message))
                .AddNumber("member_status", status).AddString("id", _key), failed);

    void SendRemoveBeforeGoodsRequest() => Database.Call(Stage + "_call_remove_goods_request_before_day",
        new AZRequestData().AddString("data", Clans.clan_info.tag));

    /// <summary>Asks the clan for goods. The pause until the next time begins with the reply.</summary>
    public void SendGoodsRequest(string user_name, string user_id, string club_id, int status, int id, int count, Action? @event)
    {
        if (user_name == "" || user_id == "" || club_id == "") return;
        NetBlock.Instance.Show(0, 0, 0);
        new LogEventRequest().SetEventKey("CLAN_ASSIST_GOODS_EVENTS").SetEventAttribute("handler", "CLAN_REQUEST_GOODS")
            .SetEventAttribute("id", id).SetEventAttribute("count", count).SetEventAttribute("player_id", user_id)
            .Send(reply =>
            {
                NetBlock.Instance.Hide();
                if (reply.HasErrors)
                {
                    SocialService.Apologise(reply);
                    return;
                }
                Clans.cooltime.request_goods = reply.ScriptData?.GetNumber("REQUEST_GOODS") ?? 0;
                Database.Hurry();
                @event?.Invoke();
            }, NetworkHelper.Patience);
    }

    /// <summary>Stands in the log's messages for whoever has helped: he may change his name.</summary>
    public const string HelperName = "{0}";

    /// <summary>Writes into the player's log who has given the goods that he asked for.</summary>
    /// <param name="_assistors">A name for each of the goods.</param>
    /// <param name="_infos">Each giver: "name", "id" and "ts".</param>
    public void SendReceiveGoods(List<string> _assistors, List<AZData> _infos, int _goods_id)
    {
        foreach (var info in _infos)
        {
            string name = info.GetString("name") ?? "";
            int count = _assistors.Count(other => other == name);
            if (count == 0) continue;
            string message = Localization.Format("992 {0} gave {1} x{2}", HelperName, AssetHelper.GetName(_goods_id), count);
            SendLog(info.GetString("id") ?? "", name, message, ASSIST_GOODS, _goods_id, info.GetNumber("ts") ?? 0);
        }
    }

    /// <summary>Writes into the player's log that a clan mate has filled one of his boxes.</summary>
    public void SendReceiveHelp(string _user_id, string _user_name, int _count, int _goods_id, long _time, string _assist)
    {
        if (!Clans.clan_info.IsContainMember(_user_id)) return;
        int place = _assist switch { ASSIST_AIRPORT => BuildingIds.Airport, ASSIST_CRUISE => BuildingIds.Cruise, ASSIST_HELIPORT => BuildingIds.Heliport, _ => 0 };
        string message = Localization.Format("991 {0} helped with {1} x{2} ({3})", HelperName, AssetHelper.GetName(_goods_id), _count,
            place == 0 ? "" : AssetHelper.GetName(place));
        SendLog(_user_id, _user_name, message, _assist, _goods_id, _time);
    }

    static void SendLog(string helper, string name, string message, string assist, int goods, long time)
    {
        var data = new AZRequestData().AddString("message", message).AddString("assist", assist).AddNumber("id", goods)
            .AddString("assitor_id", helper);
        Database.Push(LogPath, Record(name, Me, Clans.clan_info.tag, (int)CHAT_TYPE.LOG, time, data));
    }
}
