using AzureClient;
using Engine;

/// <summary>
/// The registry through which the online services are reached. Each field becomes a component of the registry's object when that wakes;
/// without the title scene, the services answer as for a new player.
/// </summary>
public class GameSparksContents : Component
{
    public GameSparksSave save = new();
    public GameSparksOutbox outbox = new();
    public GameSparksUtility utility = new();
    public GameSparksMails mails = new();
    public GameSparksAuth auth = new();
    public GameSparksSocialLink social_link = new();
    public GameSparksFacebookReward facebook_reward = new();
    public GameSparksMarket market = new();
    public GameSparksAttendance attendance = new();
    public GameSparksPurchase purchase = new();
    public GameSparksRanking ranking = new();
    public GameSparksEvents events = new();
    public GameSparksPromotion promotion = new();
    public GameSparksWorkCenter work_center = new();
    public GameSparksItemBook item_book = new();
    public GameSparksPhotoEvent photo_event = new();
    public GameSparksBuildingShard building_shard = new();
    public GameSparksClans clans = new();
    public GameSparksFriends friends = new();
    public GameSparksTake take = new();
    public GameSparksHelps helps = new();
    public GameSparksHelp help = new();
    public GameSparksSocial social = new();
    public GameSparksFriendPresents friend_presents = new();
    public GameSparksLike like = new();
    public GameSparksVisit visit = new();
    public GameSparksVisitor visitor = new();
    public GameSparksTrendingUp trending_up = new();
    public GameSparksHelper helper = new();
    public GameSparksGuestBook guest_book = new();
    public GameSparksFollow follow = new();
    public GameSparksPromotionLeague promotion_league = new();
    public GameSparksPromotionLeagueResult promotion_league_result = new();
    public GameSparksMonthResort month_resort = new();
    public GameSparksHallOfFame hall_of_fame = new();
    public GameSparksCompetition competition = new();
    public GameSparksContest contest = new();
    public GameSparksPopularResort popular_resort = new();
    public GameSparksClansLeague clans_league = new();
    public GameSparksClansHallOfFame clans_hall_of_fame = new();
    public GameSparksGameEvents game_events = new();
    public GameSparksAnalytics analytics = new();
    public GameSparksDownload download = new();
    public GameSparksMail mail = new();
    public GameSparksMission mission = new();

    public readonly GameSparksUser[] users = [new GameSparksLoadUser(), new GameSparksPostLoadUser()];
    public readonly Dictionary<string, AZData> datas = [];

    static GameSparksContents() => World.Emptied += static () => Instance = new();
    public static GameSparksContents Instance { get; set; } = new();

    /// <summary>What the start loads, in this order.</summary>
    public GameSparksItem[] LoadedAtStart =>
    [
        .. users,
        clans,
        attendance,
        take,
        friends,
        market,
        mails,
        helps,
        friend_presents,
        like,
        visitor,
        helper,
        purchase,
        ranking,
        events,
        promotion_league,
        popular_resort,
        guest_book,
        promotion,
        clans_league,
        follow,
        work_center,
        item_book,
        building_shard,
    ];

    /// <summary>Whether no service still has work to finish before another town may be visited.</summary>
    public bool IsAfterLoadSuccess() => Array.TrueForAll(LoadedAtStart, service => service.IsAfterLoadCompleteForVisitTown);

    public void ReloadAfterFunc() => like.LOAD_LikeList();

    protected override void Awake()
    {
        Instance = this;
        var services = typeof(GameSparksContents).GetFields().Select(field => field.GetValue(this)).OfType<Component>().Concat(users);
        foreach (var service in services) Object.Add(service);
    }
}
