using R3;

/// <summary>
/// Where online services announce their results to the screens that show them. A text is a raw reply or an id; a map
/// holds counts by id. Nothing is kept for latecomers.
/// </summary>
public static class GameSparksEvent
{
    /// <summary>The id of the player who has logged in.</summary>
    public static readonly Subject<string> onGameSparksLogin = new();

    public static readonly Subject<string> onNewsstandItemList = new();
    public static readonly Subject<int> onNewsstandItemRegisterSuccess = new(), onNewsstandItemRegisterFail = new();
    public static readonly Subject<Dictionary<int, int>> onNewsstandCoinReceive = new();
    public static readonly Subject<Dictionary<int, int>> onNewsstandCoinReceives = new();
    public static readonly Subject<int> onNewsstandItemSell = new(), onNewsstandAddSlot = new();

    public static readonly Subject<string> onPrivateNewsstandItemList = new();
    public static readonly Subject<int> onPrivateNewsstandItemRegisterSuccess = new();
    public static readonly Subject<int> onPrivateNewsstandItemRegisterFail = new();
    public static readonly Subject<Dictionary<int, int>> onPrivateNewsstandCoinReceive = new();
    public static readonly Subject<Dictionary<int, int>> onPrivateNewsstandCoinReceives = new();
    public static readonly Subject<int> onPrivateNewsstandItemSell = new(), onPrivateNewsstandAddSlot = new();

    public static readonly Subject<string> onMarketList = new();
    public static readonly Subject<GameSparksMarket.ITEM> onMarketBuy = new(), onPrivateMarketBuy = new();

    public static readonly Subject<string> onFriendRecommendList = new(), onFriendRequest = new();
    public static readonly Subject<string> onFriendRequestResponse = new(), onFriendRemove = new();
    public static readonly Subject<string> onFriendRequestCancel = new();

    public static readonly Subject<string> onMyClan = new(), onClanCreate = new();
    public static readonly Subject<bool> onClanList = new();
    public static readonly Subject<string> onClanJoinRequest = new(), onClanJoinCancel = new();
    public static readonly Subject<string> onClanJoinRequestResponse = new(), onClanLeave = new();
    public static readonly Subject<string> onClanBoardSetting = new(), onClanChatList = new();

    /// <summary>How many mails of the older kind wait.</summary>
    public static readonly Subject<int> onMailCount = new();
    public static readonly Subject<bool> onDisplayNameOverlapChecking = new();
    public static readonly Subject<int> onSocialHeart = new();
}
