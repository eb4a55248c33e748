using AzureClient;
using Engine;
using QelJSON.Convert;
using R3;
using TOWN;
using USER;
using static GameEvent;

/// <summary>
/// The player's friends and open requests, the players recommended to him, and the order of his visits.
/// </summary>
public partial class GameSparksFriends : SocialService
{
    /// <summary>Requests of the player's own that may be open at once.</summary>
    public const int MostOpenRequests = FriendRules.MostOpenRequests;
    const string RecommendKey = "recommend_friends";
    const int RichFriendTownRank = 13, RefreshMinutes = 10;

    [Runtime] public PERSON me = new();
    [Runtime] public List<FRIEND> recommend_list = [];
    [Runtime] public FRIEND? search_friend;
    /// <summary>Negative when the last search has found somebody who can be asked.</summary>
    [Runtime] public int search_state = SearchRefusal.None;
    [Runtime] public FriendSort sort = FriendSort.TIME_NEW;
    /// <summary>The towns through which the player steps while he is visiting.</summary>
    [Runtime] public List<string> flow_friend_list = [];
    /// <summary>Messages may have been missed since the list was loaded.</summary>
    [Runtime] public bool reconnected;

    /// <summary>
    /// Empty until the first town has loaded: the list of the start holds what earlier messages tell.
    /// </summary>
    List<string> message_code_list = [];
    bool init;

    public bool IsFull => me.GetOnlineFriendCount() >= TownGlobalSetting.Instance.friend.total_friend;

    /// <summary>The key of the sentence why the player can ask nobody now; null when he can.</summary>
    public string? RequestHindrance =>
        IsFull ? "331 Your friend list is full." : me.GetStateCount(FriendState.IRequest) >= MostOpenRequests
            ? "434 You have 10 open requests." : null;

    public override void Load() => LOAD_Friend();

    protected override void Awake()
    {
        base.Awake();
        Observable.Interval(TimeSpan.FromMinutes(RefreshMinutes)).Where(_ => SceneTown.owner && SceneTown.done)
            .Subscribe(_ => LOAD_FriendTimeRefresh()).AddTo(this);
    }

    protected override void Start()
    {
        onLoadComplete.Where(_ => !init).Subscribe(_ => SetUp()).AddTo(this);
        onReconnectComplete.Subscribe(_ => reconnected = true).AddTo(this);
    }

    // Before the first town the stored list has not been read, and would be overwritten by an empty one.
    protected override void OnLeave()
    {
        if (init) RecommendSave();
    }

    void SetUp()
    {
        init = true;
        message_code_list =
        [
            "FRIEND_REQUEST", "FRIEND_ACCEPT", "FRIEND_REFUSAL", "FRIEND_REMOVE", "FRIEND_REQUEST_CANCEL",
            "FRIEND_REFUSAL_CHECK", "FRIEND_INVITE", "PLAYER_CHANGED",
        ];
        RichFriendSetting();
        RecommendLoad();
        Sort();
    }

    public void RichFriendSetting()
    {
        if (TownRichFriend.First is not { } rich) return;
        var info = new Info
        {
            name = rich.name,
            player_id = rich.auth_token,
            rank = rich.level,
            town_rank = RichFriendTownRank,
        };
        me.friends.Add(new() { state = FriendState.Friend, help = User.me.rich_friend.HasHelp(), info = info });
    }

    public void RecommendSave()
    {
        Preferences.Set(RecommendKey, JsonConverter.ToJSON(recommend_list));
        Preferences.Flush();
    }

    public void RecommendLoad()
    {
        if (Preferences.Has(RecommendKey))
            recommend_list = JsonConverter.ToObject<List<FRIEND>>(Preferences.Text(RecommendKey)) ?? [];
    }

    public void VisitSetting() => flow_friend_list =
        [.. me.friends.Where(friend => friend.state == FriendState.Friend).Select(friend => friend.info.player_id)];

    public void VisitFlowAdd(string id)
    {
        if (!SceneTown.owner && !flow_friend_list.Contains(id)) flow_friend_list.Add(id);
    }

    public void VisitFlowRemove(string id)
    {
        if (!SceneTown.owner) flow_friend_list.Remove(id);
    }

    public int GetVisitFlowCount() => flow_friend_list.Count;
    public int GetVisitFlowindex(string id) => flow_friend_list.IndexOf(id);

    public override void GetMessages(ScriptMessage message)
    {
        if (!NetworkHelper.Available() || !message_code_list.Contains(message.ExtCode ?? "")) return;
        var data = message.Data ?? new();
        switch (message.ExtCode)
        {
            case "FRIEND_REQUEST":
                me.Add(data.GetObject("requester"));
                Publish(BEHAVIOUR.FRIEND_REQUEST_MESSAGE, count: 1);
                break;
            case "FRIEND_ACCEPT":
                // Where the answer to the request was lost, the list is asked for when it is next opened.
                reconnected |= !me.IsConnect(Id("receiver"));
                Befriend(Id("receiver"), data);
                Publish(BEHAVIOUR.FRIEND_ACCEPT_MESSAGE, count: 1);
                Publish(BEHAVIOUR.FRIEND_COUNT, count: me.GetOnlineFriendCount());
                Sort();
                VisitFlowAdd(Id("receiver"));
                break;
            case "FRIEND_REFUSAL":
                Drop("receiver", BEHAVIOUR.FRIEND_REFUSAL_MESSAGE);
                break;
            case "FRIEND_REMOVE":
                Drop("friend", BEHAVIOUR.FRIEND_REMOVE_MESSAGE);
                VisitFlowRemove(Id("friend"));
                break;
            case "FRIEND_REQUEST_CANCEL":
                Drop("requester", BEHAVIOUR.FRIEND_REQUEST_CANCEL_MESSAGE);
                break;
            case "FRIEND_REFUSAL_CHECK":
                Drop("requester", BEHAVIOUR.FRIEND_REFUSAL_CHECK_MESSAGE);
                break;
            case "FRIEND_INVITE":
                Invited(data.GetObject("data") ?? new());
                break;
            case "PLAYER_CHANGED":
                Changed(data);
                break;
        }

        string Id(string key) => data.GetString(key) ?? "";

        void Drop(string key, BEHAVIOUR told)
        {
            me.Remove(Id(key));
            Publish(told, count: 1);
        }
    }

    /// <summary>Somebody close to the player has another name, face, level or clan, or a box to fill. All that shows him hears of it.</summary>
    void Changed(AZData news)
    {
        if (news.GetObject("present") is not { } present) return;
        string id = present.GetString("ID") ?? "";
        me.Refresh(present);
        Services.clans.clan_info.Refresh(present);
        Services.clans.NoteFriend(id, (GameSparksClans.INVITE_TYPE)news.GetIntOrDefault("invitation_state"));
        Services.helps.NoteWish(id, news.GetBooleanOrDefault("has_help"));
        GameSparksVisit.Refresh(id, news);
        onProfileManagerUpdate.OnNext(id);
    }

    void Befriend(string id, AZData? times)
    {
        me.ChangeState(id, FriendState.Friend);
        if (me.Find(id) is not { } friend) return;
        friend.last_time = times.GetLongOrDefault("last_time");
        friend.connect_time = times?.GetLong("ts") ?? SyncTimeControl.Instance.epoch_now;
    }

    void Invited(AZData invitation)
    {
        string id = invitation.GetString("id") ?? "";
        if (invitation.GetIntOrDefault("type") == 0 && me.IsConnect(id)) me.ChangeState(id, FriendState.Friend);
        else if (invitation.GetObject("data") is { } record)
        {
            me.Add(record);
            id = me.friends[^1].info.player_id;
        }
        me.Find(id)?.last_time = invitation.GetLongOrDefault("last_time");
        Publish(BEHAVIOUR.FRIEND_INVITE_MESSAGE);
        Publish(BEHAVIOUR.FRIEND_COUNT, count: me.GetOnlineFriendCount());
    }
}
