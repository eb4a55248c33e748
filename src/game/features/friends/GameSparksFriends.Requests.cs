using AzureClient;
using TOWN;
using static GameEvent;

// A callback runs only when the back end has agreed.
public partial class GameSparksFriends
{
    /// <summary>The types of <see cref="FRIEND_ALL_NEW_VIEW"/>; any other means both.</summary>
    public const int Requests = 0, Friends = 1;

    /// <summary>What the player reads, by request and "return_code".</summary>
    static readonly Dictionary<string, Dictionary<int, string>> Refusals = new()
    {
        [nameof(FRIEND_REQUEST)] = new()
        {
            [FriendRequestAnswer.Nobody] = "553 Not found.",
            [FriendRequestAnswer.AskedAlready] = "295 Already requested.",
            [FriendRequestAnswer.IsFriend] = "360 Already your friend.",
            [FriendRequestAnswer.HeAsked] = "675 This player already asked you.",
            [FriendRequestAnswer.TakesNone] = "855 This player takes no requests.",
            [FriendRequestAnswer.HisListFull] = "433 That friend list is full.",
            [FriendRequestAnswer.HeHasTooMany] = "676 This player has too many...",
            [7] = "433 That friend list is full.",
            [FriendRequestAnswer.MyListFull] = "331 Your friend list is full.",
            [FriendRequestAnswer.IHaveTooMany] = "434 You have 10 open requests.",
        },
        [nameof(FRIEND_ACCEPT)] = new()
        {
            [-1] = "553 Not found.",
            [FriendAnswer.Gone] = "435 This is not possible now.",
            [FriendAnswer.HisListFull] = "433 That friend list is full.",
            [FriendAnswer.MyListFull] = "330 Your friend list is full.",
        },
        [nameof(FRIEND_REFUSAL)] = new() { [-1] = "553 Not found.", [FriendAnswer.Gone] = "435 This is not possible now." },
        [nameof(FRIEND_REMOVE)] = new() { [FriendAnswer.Gone] = "435 This is not possible now." },
        [nameof(FRIEND_REQUEST_CANCEL)] = new() { [FriendAnswer.Gone] = "435 This is not possible now." },
        [nameof(FRIEND_REFUSAL_CHECK)] = new() { [FriendAnswer.Gone] = "435 This is not possible now." },
        [nameof(FRIEND_INVITE)] = new()
        {
            [InviteAnswer.MyListFull] = "708 Nothing more can be added.",
            [InviteAnswer.HisListFull] = "433 That friend list is full.",
            [InviteAnswer.IsFriend] = "360 Already your friend.",
            [InviteAnswer.Used] = "859 You have entered a code...",
            [InviteAnswer.Nobody] = "553 Not found.",
            [InviteAnswer.Myself] = "860 This code cannot be used.",
        },
        [nameof(LOAD_Friend)] = new() { [-1] = "553 Not found." },
        [nameof(LOAD_Friend_Search)] = new() { [-1] = "553 Not found." },
    };

    /// <summary>Those that tell of what the player's list does not know yet: an answer has been lost, or a message.</summary>
    static readonly string[] News =
    [
        "435 This is not possible now.", "295 Already requested.", "360 Already your friend.", "675 This player already asked you.",
        "859 You have entered a code...",
    ];

    bool Agrees(string request, AZData reply, int missing = 0)
    {
        int code = reply.GetIntOrDefault("return_code", missing);
        if (Refusals[request].TryGetValue(code, out string? sentence)) Say(sentence);
        if (News.Contains(sentence)) LOAD_Friend(() =>
        {
            Sort();
            Publish(BEHAVIOUR.FRIEND_REMOVE_MESSAGE);
        });
        return code == 0;
    }

    static LogEventRequest Making(string handler, string role, string id) =>
        Request("FRIEND_MAKE_EVENTS", handler).SetEventAttribute(role, id);

    /// <param name="failed">Runs after an error reply.</param>
    public void LOAD_Friend(Action? success = null, Action? failed = null)
    {
        if (!NetworkHelper.Available()) return;
        bool wasStale = reconnected;
        reconnected = false;
        Fetch(Request("FRIEND_EVENTS", "LOAD_FRIEND"), reply =>
        {
            IsLoadComplete = true;
            if (!Agrees(nameof(LOAD_Friend), reply)) return;
            me.friends.RemoveAll(friend => !TownRichFriend.IsFirst(friend.info.player_id));
            foreach (var record in reply.GetGSDataList("list") ?? []) me.Add(record);
            success?.Invoke();
        }, failed: _ =>
        {
            reconnected |= wasStale;
            failed?.Invoke();
        });
    }

    public void LOAD_Friend_Recommend(Action? callback = null, Action? failed = null)
    {
        var request = Request("FRIEND_EVENTS", "LOAD_Friend_Recommend");
        AskInTurn(request.SetEventAttribute("_level", UserHelper.GetRank()), reply =>
        {
            recommend_list.Clear();
            recommend_list.AddRange((reply.GetGSDataList("list") ?? []).Select(record => new FRIEND(record)));
            callback?.Invoke();
        }, block: AtOnce, failed);
    }

    /// <summary>The recommended players may be called otherwise by now, or be gone.</summary>
    public void RefreshRecommended(Action callback)
    {
        if (recommend_list.Count == 0) return;
        var ids = recommend_list.ConvertAll(player => player.info.player_id);
        Look(Request("FRIEND_EVENTS", "LOAD_FRIEND_TIME_REFRESH").SetEventAttribute("ID", Me).SetEventAttribute("players", ids), reply =>
        {
            var present = reply.GetGSDataList("list") ?? [];
            recommend_list.RemoveAll(player => !present.Exists(one => one.GetString("ID") == player.info.player_id));
            present.ForEach(new PERSON { friends = recommend_list }.Refresh);
            callback();
        });
    }

    /// <param name="id">A friend code.</param>
    public void LOAD_Friend_Search(string id, Action? callback = null)
    {
        if (!IsWait() || !NetworkHelper.Available()) return;
        ForgetSearch();
        var request = GameSparksHelpers.Request("FRIEND_EVENTS").SetEventAttribute("handler", "LOAD_FRIEND_SEARCH");
        Ask(request.SetEventAttribute("ID", id), reply =>
        {
            if (!Agrees(nameof(LOAD_Friend_Search), reply, missing: -1)) return;
            search_state = reply.GetIntOrDefault("STATE", SearchRefusal.None);
            if (search_state < 0 && reply.GetObject("RESULT") is { } found) search_friend = new(found);
            callback?.Invoke();
        }, block: AfterASecond);
    }

    public void ForgetSearch()
    {
        search_friend = null;
        search_state = SearchRefusal.None;
    }

    public void LOAD_FriendTimeRefresh()
    {
        var request = new LogEventRequest().SetEventKey("FRIEND_EVENTS")
            .SetEventAttribute("handler", "LOAD_FRIEND_TIME_REFRESH");
        Look(request.SetEventAttribute("ID", Me), reply => reply.GetGSDataList("list")?.ForEach(me.Refresh));
    }

    public void FRIEND_REQUEST(string receiver, Action? callback = null) =>
        Ask(Making(nameof(FRIEND_REQUEST), "_receiver", receiver), reply =>
        {
            // Because of the other's lists: he leaves the recommendations.
            if (reply.GetInt("return_code") is FriendRequestAnswer.HisListFull or FriendRequestAnswer.HeHasTooMany)
                Unrecommend(receiver, reply.GetIntOrDefault("return_code"));
            if (!Agrees(nameof(FRIEND_REQUEST), reply)) return;
            me.Add(reply.GetObject("receiver"));
            callback?.Invoke();
            Publish(BEHAVIOUR.FRIEND_REQUEST, count: 1);
            LogEventHelper.KPI_Friend_Request();
        });

    void Unrecommend(string id, int code)
    {
        int index = recommend_list.FindIndex(player => player.info.player_id == id);
        if (index >= 0) recommend_list.RemoveAt(index);
        RecommendSave();
        Publish(BEHAVIOUR.FRIEND_REQUEST_EXCEPTION, code, index);
    }

    public void FRIEND_ACCEPT(string requester, Action? callback = null) =>
        Ask(Making(nameof(FRIEND_ACCEPT), "_requester", requester), reply =>
        {
            if (!Agrees(nameof(FRIEND_ACCEPT), reply)) return;
            Befriend(requester, reply.GetObject("data"));
            callback?.Invoke();
            Publish(BEHAVIOUR.FRIEND_ACCEPT, count: 1);
            Sort();
            VisitFlowAdd(requester);
        });

    public void FRIEND_REFUSAL(string requester, Action? callback = null) => Part(nameof(FRIEND_REFUSAL),
        Making(nameof(FRIEND_REFUSAL), "_requester", requester), requester, BEHAVIOUR.FRIEND_REFUSAL, callback);

    public void FRIEND_REMOVE(string friend, Action? callback = null) => Part(nameof(FRIEND_REMOVE),
        Making(nameof(FRIEND_REMOVE), "_friend", friend), friend, BEHAVIOUR.FRIEND_REMOVE, callback);

    public void FRIEND_REQUEST_CANCEL(string receiver, Action? callback = null) => Part(nameof(FRIEND_REQUEST_CANCEL),
        Making(nameof(FRIEND_REQUEST_CANCEL), "_receiver", receiver), receiver,
        BEHAVIOUR.FRIEND_REQUEST_CANCEL, callback);

    public void FRIEND_REFUSAL_CHECK(string receiver, Action? callback = null) => Part(nameof(FRIEND_REFUSAL_CHECK),
        Request("FRIEND_REFUSAL_CHECK").SetEventAttribute("_receiver", receiver), receiver,
        BEHAVIOUR.FRIEND_REFUSAL_CHECK, callback);

    /// <summary>The requests by which an entry leaves the list.</summary>
    void Part(string name, LogEventRequest asked, string id, BEHAVIOUR told, Action? callback) => Ask(asked, reply =>
    {
        if (!Agrees(name, reply)) return;
        me.Remove(id);
        callback?.Invoke();
        Publish(told, count: 1);
        if (told == BEHAVIOUR.FRIEND_REMOVE) VisitFlowRemove(id);
    });

    public void FRIEND_ALL_NEW_VIEW(int type, Action? callback = null)
    {
        if (!me.friends.Exists(friend => friend.isNew && IsMeant(friend))) return;
        Look(Request("FRIEND_EVENTS", "FRIEND_ALL_NEW_VIEW").SetEventAttribute("_type", type), _ =>
        {
            foreach (var friend in me.friends.Where(IsMeant)) friend.isNew = false;
            callback?.Invoke();
            Publish(BEHAVIOUR.FRIEND_NEW_RELEASE);
        });

        bool IsMeant(FRIEND friend) => type != (friend.state == FriendState.Friend ? Requests : Friends);
    }

    public void FRIEND_INVITE(string code, Action? callback = null) =>
        Ask(Request("FRIEND_INVITE").SetEventAttribute("_target", code), reply =>
        {
            const int Listed = 0;
            if (!Agrees(nameof(FRIEND_INVITE), reply)) return;
            string target = reply.GetString("target_token") ?? "";
            // He may have asked for it, and the player's game not have heard of that yet.
            if (reply.GetIntOrDefault("return_type") == Listed && me.IsConnect(target)) me.ChangeState(target, FriendState.Friend);
            else if (reply.GetObject("target_data") is { } record) me.Add(record);
            else return;
            me.Find(target)?.last_time = reply.GetLongOrDefault("target_last_time");
            Publish(BEHAVIOUR.FRIEND_INVITE);
            Publish(BEHAVIOUR.FRIEND_COUNT, count: me.GetOnlineFriendCount());
            callback?.Invoke();
            Say("858 You are now friends!");
        });
}
