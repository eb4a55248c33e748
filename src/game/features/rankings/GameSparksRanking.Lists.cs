using AzureClient;
using Engine;

// The two rankings of the player's page.
public partial class GameSparksRanking
{
    const int Groups = 6, UsualHours = 24;

    public readonly LIKE like_ranking = new();
    [Runtime] public TOWNRANK town_rank_ranking = new();

    readonly Dictionary<int, TOWNRANK> town_rank_container = [];

    public abstract class RANKED(AZData record)
    {
        public string id = record.GetString("id") ?? "", name = record.GetString("name") ?? "";
        public int rank = record.GetIntOrDefault("rank");
        public int level = record.GetIntOrDefault("userRank");
        public int deco_level = record.GetIntOrDefault("townRank");
        /// <summary>Places gained since the ranking before.</summary>
        public int change = record.GetIntOrDefault("variation");
    }

    public class TOWNRANK_USER(AZData record) : RANKED(record)
    {
        public int deco_score = record.GetIntOrDefault("townExp");
    }

    public class LIKE_USER(AZData record) : RANKED(record)
    {
        public int count = record.GetIntOrDefault("count");
        public float value = record.GetFloatOrDefault("score");

        /// <summary>From 1, by tens of the town's rank; -1 outside them.</summary>
        public int GetGroup() =>
            deco_level is > 0 and <= Groups * LeagueRules.TownRanksInGroup ? (deco_level - 1) / LeagueRules.TownRanksInGroup + 1 : -1;
    }

    public class TOWNRANK
    {
        public List<TOWNRANK_USER> users = [];
        public TOWNRANK_USER? me;
        public long version = -1;
        /// <summary>Until when it holds, in epoch milliseconds.</summary>
        public long time;
        public int interval_hour;
    }

    public class LIKE
    {
        public long time;
        public int interval_hour;
        public readonly List<LIKE_GROUP> list = [];
        public LIKE_USER? me;

        public LIKE_GROUP? Find(int group) => list.Find(known => known.group == group);
    }

    public class LIKE_GROUP
    {
        public long version = -1;
        public int group;
        public List<LIKE_USER> users = [];
    }

    public long GetVersion(int group) => like_ranking.Find(group)?.version ?? -1;
    public TOWNRANK? GetRankingData(int map_id) => town_rank_container.GetValueOrDefault(map_id);
    public void RemoveRankingData(int map_id) => town_rank_container.Remove(map_id);
    public bool RankingDataIsLoaded(int map_id) => SyncTimeControl.Instance.Epoch < GetRankingData(map_id)?.time;

    /// <param name="callback">Runs in any case, and again when the towns that are held have been renewed.</param>
    public void LOAD_Ranking2(int map_id, Action callback)
    {
        var request = GameSparksHelpers.Request("LOAD_TOWN_RANKING2").SetEventAttribute("map", map_id);
        if (RankingDataIsLoaded(map_id)) ShowAndLook(request, Read, callback);
        else Load(request, callback, Read, failed: callback);

        void Read(AZData reply) => town_rank_container[map_id] = ReadTowns(reply, "next_update_time", UsualHours);
    }

    /// <summary>The older form, which knows the main map alone.</summary>
    public void LOAD_Ranking(Action? callback)
    {
        var request = new LogEventRequest().SetEventKey("LOAD_TOWN_RANKING")
            .SetEventAttribute("ID", GameSparksHelpers.GetPlayerID())
            .SetEventAttribute("VER", town_rank_ranking.version);
        Load(request, callback, reply =>
        {
            if (reply.GetIntOrDefault("result", 1) == 0) town_rank_ranking = ReadTowns(reply, "time", usualHours: 0);
        }, failed: callback);
    }

    static TOWNRANK ReadTowns(AZData reply, string timeKey, int usualHours) => new()
    {
        users = reply.GetGSDataList("list")?.ConvertAll(record => new TOWNRANK_USER(record)) ?? [],
        me = reply.GetGSData("mine") is { } mine ? new(mine) : null,
        version = reply.GetLong("ver") ?? -1,
        time = reply.GetLongOrDefault(timeKey),
        interval_hour = reply.GetIntOrDefault("update_interval", usualHours),
    };

    LogEventRequest LikesRequest(int group) => new LogEventRequest().SetEventKey("LOAD_LIKE_RANKING")
        .SetEventAttribute("ID", GameSparksHelpers.GetPlayerID())
        .SetEventAttribute("VER", GetVersion(group)).SetEventAttribute("GROUP", group);

    /// <param name="callback">Runs in any case: without an answer, the screen shows what is known.</param>
    public void LOAD_LikeRanking(int group, Action? callback) =>
        Load(LikesRequest(group), callback, reply => ReadLikes(group, reply), failed: callback);

    /// <summary>If it fails, the page loads the group when it is looked at.</summary>
    void LoadLikesUnnoticed(int group) => LikesRequest(group).Send(reply =>
    {
        if (!reply.HasErrors) ReadLikes(group, reply.ScriptData ?? new());
    }, NetworkHelper.Patience);

    void ReadLikes(int group, AZData reply)
    {
        bool isUnchanged = reply.GetInt("result") != 0;
        if (isUnchanged) return;
        like_ranking.list.RemoveAll(known => known.group == group);
        like_ranking.list.Add(new()
        {
            group = group,
            version = reply.GetLongOrDefault("ver"),
            users = reply.GetGSDataList("list")?.ConvertAll(record => new LIKE_USER(record)) ?? [],
        });
        like_ranking.me = reply.GetGSData("mine") is { } mine ? new(mine) : null;
        like_ranking.time = reply.GetLongOrDefault("time");
        like_ranking.interval_hour = reply.GetIntOrDefault("update_interval");
    }

    public void VERSION_CHECK_AFTER_UPDATE(int group, Action callback)
    {
        var request = new LogEventRequest().SetEventKey("LIKE_RANKING_VERSION_CHECK_AFTER_UPDATE");
        Ask(request.SetEventAttribute("VER", GetVersion(group)), reply =>
        {
            if (reply.GetInt("return_code") == 0) callback();
        }, AfterASecond);
    }
}
