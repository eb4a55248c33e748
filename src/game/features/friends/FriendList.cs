using AzureClient;
using TOWN;
using USER;

/// <summary>How another player stands to me. "U" is he, "I" am I.</summary>
public enum FriendState { None = -3, URefuse, IRefuse, Friend, IRequest, URequest }

public enum FriendSort
{
    NONE, TIME_NEW, TIME_OLD, LEVEL_LOW, LEVEL_HIGH, GRADE_LOW, GRADE_HIGH, GIFT_ABLE, GIFT_UNABLE,
}

public partial class GameSparksFriends
{
    public class FRIEND
    {
        /// <summary>False only for the rich friend.</summary>
        public bool isOnline { get; set; }
        public FriendState state { get; set; }
        public bool help { get; set; }
        public bool isNew { get; set; }
        /// <summary>When a friend was last active, in epoch milliseconds.</summary>
        public long last_time { get; set; }
        /// <summary>When the request or the friendship was made, in epoch milliseconds.</summary>
        public long connect_time { get; set; }
        public Info info { get; set; } = new();
        public List<int>? clan_icons { get; set; }

        public FRIEND() { }

        public FRIEND(AZData record)
        {
            isOnline = true;
            state = (FriendState)record.GetIntOrDefault("state");
            help = record.GetBooleanOrDefault("help");
            info = ProfileOf(record.GetObject("info")) ?? new();
            isNew = record.GetBooleanOrDefault("isNew");
            if (state == FriendState.Friend) last_time = record.GetLongOrDefault("last_time");
            connect_time = record.GetLong("ts") ?? SyncTimeControl.Instance.epoch_now;
            clan_icons = record.GetIntList("clan_icon");
        }

        public FRIEND Clone() => new() { state = state, help = help, info = info };
    }

    /// <summary>Friends, requests in both directions and refusals, in one list.</summary>
    public class PERSON
    {
        public List<FRIEND> friends = [];

        public FRIEND? Find(string id) => friends.Find(friend => friend.info.player_id == id);
        public bool IsConnect(string id) => Find(id) != null;
        public FriendState GetFriendState(string id) => Find(id)?.state ?? FriendState.None;
        public string GetName(string id) => Find(id)?.info.name ?? "";
        public int GetStateCount(FriendState state) => friends.Count(friend => friend.state == state);

        /// <summary>Less the rich friend, so -1 until the first town has loaded.</summary>
        public int GetOnlineFriendCount() => GetStateCount(FriendState.Friend) - 1;

        public int GetConnectCount() =>
            friends.Count(friend => friend.state == FriendState.Friend
                && !TownRichFriend.Exists(friend.info.player_id));

        /// <summary>
        /// A message can tell what a load has brought already, so an entry takes the place of an older one.
        /// </summary>
        public void Add(AZData? record)
        {
            if (record == null) return;
            var entry = new FRIEND(record);
            Remove(entry.info.player_id);
            friends.Add(entry);
        }

        public void ChangeState(string id, FriendState state)
        {
            if (Find(id) is not { } entry) return;
            entry.state = state;
            entry.isNew |= state is FriendState.Friend or FriendState.URequest or FriendState.URefuse;
        }

        public void Remove(string id)
        {
            if (Find(id) is { } entry) friends.Remove(entry);
        }

        public void NewRelease(string id) => Find(id)?.isNew = false;
        public void HelpRemove(string id) => Find(id)?.help = false;
        /// <summary>Takes over how a friend is now.</summary>
        public void Refresh(AZData record)
        {
            if (Find(record.GetString("ID") ?? "") is not { } friend) return;
            friend.last_time = record.GetLongOrDefault("time");
            friend.clan_icons = record.GetIntList("clan_icon");
            if (record.GetObject("info") is { } info) Read(info, friend.info);
        }
    }

    /// <summary>The rich friend comes first, requests and refusals last.</summary>
    public void Sort()
    {
        if (sort == FriendSort.NONE) return;
        bool byLevel = sort is FriendSort.LEVEL_LOW or FriendSort.LEVEL_HIGH;
        List<FRIEND> sorted =
        [
            .. me.friends.OrderBy(friend => friend.state != FriendState.Friend)
                .ThenBy(friend => !TownRichFriend.Exists(friend.info.player_id))
                .ThenBy(SortKey)
                .ThenByDescending(friend => friend.info.rank)
                .ThenBy(friend => byLevel ? friend.info.name : "", StringComparer.InvariantCulture),
        ];
        me.friends.Clear();
        me.friends.AddRange(sorted);
    }

    long SortKey(FRIEND friend) => sort < FriendSort.GIFT_ABLE ? SortKey(sort, friend.last_time, friend.info.rank, friend.info.town_rank)
        : Services.take.take.HasID(friend.info.player_id) == (sort == FriendSort.GIFT_ABLE) ? 1 : 0;

    /// <summary>What an order goes by, the lowest first, for anybody who was last seen at that time.</summary>
    public static long SortKey(FriendSort sort, long time, int level, int town_rank) => sort switch
    {
        FriendSort.TIME_NEW => -time,
        FriendSort.TIME_OLD => time,
        FriendSort.LEVEL_LOW => level,
        FriendSort.LEVEL_HIGH => -level,
        FriendSort.GRADE_LOW => town_rank,
        FriendSort.GRADE_HIGH => -town_rank,
        _ => 0,
    };

    public static string GetSortText(FriendSort sort) => SortLook(sort).Key is { } key ? Localization.Get(key) : "";
    public static string GetSortResource(FriendSort sort) => $"ui/Icon/sort_icon_{SortLook(sort).Icon}";

    static (string? Key, int Icon) SortLook(FriendSort sort) => sort switch
    {
        FriendSort.TIME_NEW => ("403 Recently active", 3),
        FriendSort.TIME_OLD => ("538 Longest away", 4),
        FriendSort.LEVEL_LOW => ("134 Lowest level", 2),
        FriendSort.LEVEL_HIGH => ("133 Highest level", 1),
        FriendSort.GRADE_LOW => ("539 Lowest town rank", 5),
        FriendSort.GRADE_HIGH => ("540 Highest town rank", 6),
        FriendSort.GIFT_ABLE => ("404 Gift waiting", 7),
        FriendSort.GIFT_UNABLE => ("541 Gift taken", 8),
        _ => (null, 0),
    };
}
