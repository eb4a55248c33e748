using AzureClient;
using Engine;
using USER;

// Other clans and players: the lists of the search page, and the clan's leader board.
public partial class GameSparksClans
{
    const int ListedClans = 10;

    /// <summary>A type of search is a position here.</summary>
    public static readonly string[] search_type = ["LANGUAGE", "FRIEND", "PR", "SCORE", "NAME", "TAG"];

    /// <summary>The results of all types together.</summary>
    [Runtime] public List<SEARCH_CLAN_INFO> searches = [];
    /// <summary>The clans that were looked at from the search page, and from the history.</summary>
    [Runtime] public List<CACHE_CLAN_INFO> search_clan_infos = [], history_clan_infos = [];
    [Runtime] public SEARCH search = new();
    [Runtime] public LEADER_BOARD leader_board = new();

    public class SEARCH_CLAN_INFO(AZData record)
    {
        public string tag = record.GetString("tag") ?? "", name = record.GetString("name") ?? "", desc = record.GetString("desc") ?? "";
        /// <summary>How the clan recommends itself, or which of the ready-made sentences it has chosen for that.</summary>
        public string message = record.GetString("pr_message") ?? "";
        public int message_id = record.GetIntOrDefault("pr_message_id");
        public int required_level = record.GetIntOrDefault("limit_level"), open = record.GetIntOrDefault("open_type");
        public List<int> icon = record.GetIntList("icon") ?? [];
        public int member_count = record.GetIntOrDefault("member_count");
        /// <summary>Whether its language, its members and its level suit the player.</summary>
        public List<bool> option = record.GetBooleanList("option") is { Count: > 0 } marks ? marks : [false, false, false];
        public int language = record.GetObject("option_value").GetIntOrDefault("language");
        public int level = record.GetObject("option_value")?.GetInt("level") ?? 1;
        public List<string> friend_ids = record.GetObject("option_value")?.GetStringList("friends") ?? [];
        /// <summary>The search that has found it.</summary>
        public string type = "";

        public bool HasMessage => message != "";
    }

    /// <summary>Another clan, for as long as its record counts as fresh.</summary>
    public class CACHE_CLAN_INFO(CLAN_INFO info, QUEST_CONFIG config)
    {
        public long available_time = SyncTimeControl.Instance.AddSecond(CACHING_SAVE_TIME);
        public CLAN_INFO info = info;
        public QUEST_CONFIG config = config;

        public bool IsOld => available_time <= SyncTimeControl.Instance.date_time_now;
    }

    /// <summary>The player who was found by his code.</summary>
    public class SEARCH
    {
        public INVITE_TYPE type = INVITE_TYPE.FAIL;
        public Info? info;

        public bool IsNull => info == null;
        public string GetID() => info?.player_id ?? "";
    }

    public class LEADER_BOARD
    {
        /// <summary>Until when what is held counts, in epoch milliseconds.</summary>
        public long ranker_time = -1, rank_time = -1;
        public List<RANKER> rankers = [];
        public List<LIST> list = [];
        /// <summary>The player has not celebrated these leaders yet.</summary>
        public bool is_new;

        /// <summary>The week has ended for which the leaders were named.</summary>
        public bool IsOver => ranker_time < SyncTimeControl.Instance.epoch_now;
        public bool IsOld => IsOver || rank_time < SyncTimeControl.Instance.epoch_now;

        public void Clear() => ranker_time = rank_time = -1;
        public LIST? FindList(LEADER_BOARD_RANK_TYPE type) => list.Find(ranking => ranking.type == type);

        static LEADER_BOARD_RANK_TYPE TypeOf(AZData record) => (LEADER_BOARD_RANK_TYPE)record.GetIntOrDefault("type", -1);

        /// <summary>The member who leads one of the rankings.</summary>
        public class RANKER
        {
            public LEADER_BOARD_RANK_TYPE type;
            public string player_id, name, photo_url;
            public int score, level, photo;

            public RANKER(AZData record)
            {
                type = TypeOf(record);
                player_id = record.GetString("id") ?? "";
                name = record.GetString("name") ?? "";
                score = record.GetIntOrDefault("score");
                level = record.GetIntOrDefault("level", 1);
                photo = record.GetIntOrDefault("photo");
                photo_url = record.GetString("photo_url") ?? "";
                ProfileManager.Renew(player_id, photo, photo_url);
            }
        }

        public class LIST(AZData record)
        {
            public LEADER_BOARD_RANK_TYPE type = TypeOf(record);
            public List<USER> users = [.. (record.GetGSDataList("list") ?? []).Select(user => new USER(user))];
        }

        public class USER(AZData record)
        {
            public int rank = record.GetIntOrDefault("rank"), score = record.GetIntOrDefault("score");
            public string player_id = record.GetString("id") ?? "", name = record.GetString("name") ?? "";
        }
    }

    static LogEventRequest Listing(int type, int language) => ClanRequest("LOAD_CLAN_LIST", "playerID")
        .SetEventAttribute("type", search_type[type]).SetEventAttribute("language", language)
        .SetEventAttribute("count", ListedClans).SetEventAttribute("offset", 0);

    void List(LogEventRequest request, int type, Action? callback, Action? failed) => AskInTurn(request, reply =>
    {
        ReadList(type, reply);
        callback?.Invoke();
    }, AtOnce, failed);

    void ReadList(int type, AZData reply)
    {
        RemoveSearchesData(type);
        // The pages of the clans must not say otherwise than the new list.
        search_clan_infos.Clear();
        searches.AddRange((reply.GetGSDataList("list") ?? []).Select(record => new SEARCH_CLAN_INFO(record) { type = search_type[type] }));
    }

    /// <summary>Brings a list up to date that is shown meanwhile.</summary>
    public void RENEW_CLAN_RECOMMEND(int type, Action callback) => Look(Listing(type, GetLanguageIndex()), reply =>
    {
        ReadList(type, reply);
        callback();
    });

    public void LOAD_CLAN_RECOMMEND(int type, Action? callback, Action? failed = null) =>
        List(Listing(type, GetLanguageIndex()), type, callback, failed);

    public void LOAD_CLAN_SEARCH_LIST(string text, int type, Action? callback, Action? failed = null) =>
        List(Listing(type, GetLanguageIndex()).SetEventAttribute("searchID", text), type, callback, failed);

    public void LOAD_CLAN_SEARCH_LIST(int type, int open_type, int limit_level, int language, Action? callback, Action? failed = null) => List(
        Listing(type, language).SetEventAttribute("open_type", open_type).SetEventAttribute("limit_level", limit_level), type, callback, failed);

    public int GetSearchClanCount(int type) => searches.Count(clan => clan.type == search_type[type]);
    public void RemoveSearchesData(int type) => searches.RemoveAll(clan => clan.type == search_type[type]);
    public void CalcCacheSearchClanInfos() => search_clan_infos.RemoveAll(entry => entry.IsOld);
    public void CalcCacheHistoryClanInfos() => history_clan_infos.RemoveAll(entry => entry.IsOld);

    /// <summary>Looks for somebody to invite, by his friend code.</summary>
    /// <param name="callback">Hears 0 for somebody new and 3 for a friend, who then stand in <see cref="search"/>.</param>
    public void LOAD_CLAN_INVITE_USER(string tag, Action<int>? callback)
    {
        var request = ClanRequest("CLAN_FIND_USER", "host_id").SetEventAttribute("guest_tag", tag).SetEventAttribute("clan_id", GetClanTag());
        Ask(request, reply =>
        {
            int result = reply.GetIntOrDefault("result", Unknown);
            if (reply.GetObject("item") is { } item)
                search = new() { type = (INVITE_TYPE)item.GetIntOrDefault("state", -1), info = ProfileOf(item.GetObject("data")) };
            if (result != Unknown) callback?.Invoke(result);
        });
    }

    LogEventRequest LeadersRequest => ClanRequest("LOAD_CLAN_SCORE_RANKING", "player_id", "CLAN_TASK_EVENTS")
        .SetEventAttribute("ranker_time", leader_board.ranker_time).SetEventAttribute("rank_time", leader_board.rank_time);

    public void LOAD_CLAN_LEADER_BOARD(Action callback, Action failed) =>
        AskInTurn(LeadersRequest, reply => ReadLeaders(reply, callback), AtOnce, failed);

    /// <summary>The same for an open page, unnoticed.</summary>
    public void RENEW_CLAN_LEADER_BOARD(Action callback) => Look(LeadersRequest, reply => ReadLeaders(reply, callback));

    void ReadLeaders(AZData reply, Action callback)
    {
        if (reply.ContainsKey("ranker"))
        {
            leader_board.rankers = [.. (reply.GetGSDataList("ranker") ?? []).Select(record => new LEADER_BOARD.RANKER(record))];
            clan_info.LeaderRefresh(leader_board);
        }
        if (reply.ContainsKey("rank"))
            leader_board.list = [.. (reply.GetGSDataList("rank") ?? []).Select(record => new LEADER_BOARD.LIST(record))];
        leader_board.ranker_time = reply.GetObject("time").GetLongOrDefault("ranker_time");
        leader_board.rank_time = reply.GetObject("time").GetLongOrDefault("rank_time");
        leader_board.is_new = reply.GetBooleanOrDefault("view");
        callback();
    }

    /// <summary>The player has seen the new leaders.</summary>
    public void CLAN_LEADER_RANKER_VIEW()
    {
        leader_board.is_new = false;
        if (NetworkHelper.Available())
            new LogEventRequest().SetEventKey("CLAN_SCORE_RANKING_VIEW").SetEventAttribute("player_id", Me).Send(_ => { });
    }
}
