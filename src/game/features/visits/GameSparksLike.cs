using AzureClient;
using Engine;
using QelJSON.Convert;
using R3;
using TOWN;

/// <summary>The votes for the player's town, and the grades and scores that he gives to others.</summary>
public class GameSparksLike : GameSparksItem
{
    public const string SAVE_KEY = "LIKE_COOLTIME_SAVE_KEY";

    static readonly TimeSpan RefreshEvery = TimeSpan.FromMinutes(10);

    /// <summary>The votes for the player's town, by grade.</summary>
    public readonly int[] me = new int[Grades.Count], me_data = new int[Grades.Count];
    /// <summary>The scores given in this run, by player.</summary>
    public readonly Dictionary<string, int> player_scores = [];
    /// <summary>The towns that the player has graded, a group for each grade.</summary>
    public readonly List<FAVORITES> favorites =
        [.. Enumerable.Range(0, Grades.Count).Select(grade => new FAVORITES { index = grade })];

    List<TIME> time_list = [];

    /// <summary>Before this tick of the game's clock a town cannot be graded again.</summary>
    public class TIME
    {
        public long time { get; set; }
        public string id { get; set; } = "";
    }

    public class FAVORITES
    {
        public int index;
        public readonly List<FAVORITE> list = [];
    }

    public class FAVORITE
    {
        public string id = "", name = "", photo_url = "";
        public int photo, level, town_rank;
        /// <summary>When its owner was last seen, in epoch milliseconds.</summary>
        public long time;
    }

    static string Me => GameSparksHelpers.GetPlayerID();
    static GameSparksVisit.VISIT Visited => GameSparksVisit.data;

    protected override void Awake()
    {
        base.Awake();
        IsAfterLoadCompleteForVisitTown = false;
        Observable.Interval(RefreshEvery).Where(_ => SceneTown.owner && SceneTown.done)
            .Subscribe(_ => LOAD_Like(@lock: false)).AddTo(this);
    }

    protected override void Start()
    {
        GameEvent.onLoadComplete.Take(1).Subscribe(_ => LOAD_LikeList()).AddTo(this);
        // The next island has graded other towns.
        GameEvent.Receive(GameEvent.BEHAVIOUR.SWITCH_USER).Subscribe(_ =>
        {
            CLEAR_LIST();
            player_scores.Clear();
        }).AddTo(this);
    }

    /// <summary>The player may have another island by now, which has pauses of its own.</summary>
    public override void Load()
    {
        LOAD_Like(@lock: true);
        LOAD_TIME();
    }

    public float GetLike() => Grades.Average(me_data);
    public int GetLikeCount() => Grades.Votes(me_data);
    public long GetCoolTime(string id) => time_list.Find(pause => pause.id == id)?.time ?? 0;
    public bool HasLikeList(string id) => favorites.Exists(group => group.list.Exists(town => town.id == id));
    public int GetLikeListCount() => favorites.Sum(group => group.list.Count);
    public int GetLikeListCount(int index) => favorites.ElementAtOrDefault(index)?.list.Count ?? 0;
    public void ReleaseLikeList(string id) => favorites.ForEach(group => group.list.RemoveAll(town => town.id == id));
    public void CLEAR_LIST() => favorites.ForEach(group => group.list.Clear());

    public void LOAD_TIME() => time_list = JsonConverter.ToObject<List<TIME>>(Preferences.Text(SAVE_KEY, "[]")) ?? [];

    public void SAVE_TIME()
    {
        Preferences.Set(SAVE_KEY, JsonConverter.ToJSON(time_list));
        Preferences.Flush();
    }

    /// <summary>Fetches the favourites. Visits need not wait for them.</summary>
    public void LOAD_LikeList(Action? loaded = null)
    {
        if (!NetworkHelper.Available() || !IsWait()) return;
        IsAfterLoadCompleteForVisitTown = true;
        Look(new LogEventRequest().SetEventKey("LOAD_LIKE_LIST").SetEventAttribute("ID", Me), reply =>
        {
            CLEAR_LIST();
            foreach (var town in reply.GetGSDataList("list") ?? []) favorites[town.GetIntOrDefault("grade")].list.Add(Read(town));
            loaded?.Invoke();
        });
    }

    static FAVORITE Read(AZData town)
    {
        var owner = OtherPlayer.Read(town.GetObject("info"));
        return new()
        {
            id = owner.player_id,
            name = owner.name,
            level = owner.rank,
            photo = owner.photo,
            photo_url = owner.photo_url,
            town_rank = owner.town_rank,
            time = town.GetNumberOrDefault("time"),
        };
    }

    /// <param name="lock">The player waits for it. Otherwise what he does goes out meanwhile.</param>
    public void LOAD_Like(bool @lock, Action? loaded = null)
    {
        IsUseLock = @lock;
        var request = SocialService.Request("LOAD_Like");
        if (!@lock) Look(request, Read);
        else SendInTurn(request, reply =>
        {
            if (!reply.HasErrors) Read(reply.ScriptData);
        });

        void Read(AZData? votes)
        {
            IsLoadComplete = true;
            Grades.Read(votes, "likes", me);
            Grades.Read(votes, "likes_data", me_data);
            loaded?.Invoke();
        }
    }

    /// <summary>Gives the town that is visited a grade, which makes it a favourite.</summary>
    public void LIKE_SEND(string receiver, int index)
    {
        long now = TimeControl.Now;
        if (GetCoolTime(receiver) - now is > 0 and var left)
        {
            Notice($"{Localization.Get("705 Not yet.")} {Localization.Format("191 {0} left", StringUtility.toTime(left))}");
            return;
        }
        var request = new LogEventRequest().SetEventKey("LIKE_SEND").SetEventAttribute("_sender", Me)
            .SetEventAttribute("_receiver", receiver).SetEventAttribute("_index", index);
        Send(request, reply =>
        {
            if (reply.HasErrors) Notice(Localization.Get("net.no_answer"));
            if (reply.HasErrors || reply.ScriptData.GetIntOrDefault("return_code") != 0) return;
            // The player may have moved on meanwhile.
            if (receiver == Visited.id)
            {
                ChangeLikeList(index);
                GameSparksVisit.like_index = index;
            }
            GameEvent.Publish(GameEvent.BEHAVIOUR.USER_LIKE);
            long pause = TownGlobalSetting.Instance.like.like_cooltime_minute * TimeSpan.TicksPerMinute;
            time_list.RemoveAll(known => known.id == receiver || known.time < now);
            time_list.Add(new() { id = receiver, time = now + pause });
            SAVE_TIME();
        });
    }

    /// <summary>Files the town that is visited under a grade.</summary>
    public void ChangeLikeList(int index)
    {
        ReleaseLikeList(Visited.id);
        favorites[index].list.Add(new()
        {
            id = Visited.id,
            name = Visited.name,
            level = Visited.rank,
            photo = Visited.photo,
            photo_url = Visited.photo_url,
            town_rank = Visited.town_rank,
            time = GameSparksVisit.LastActiveHour,
        });
    }

    /// <summary>Gives the town that is visited today's score.</summary>
    /// <param name="hearts">What the callback books for it.</param>
    /// <param name="error">Also runs when nothing could be sent.</param>
    /// <param name="repeated">It has been given already, by a try whose answer was lost.</param>
    public void LIKE_SEND2(int score, int hearts, Action? @event, Action? error, Action? repeated)
    {
        string receiver = Visited.id;
        var request = new LogEventRequest().SetEventKey("LIKE_SEND2").SetEventAttribute("senderID", Me)
            .SetEventAttribute("receiverID", receiver).SetEventAttribute("score", score)
            .SetEventAttribute("type", (int)GameSparksVisit.state).Gets(new Item((int)KZMType.Heart, hearts));
        bool sent = SendBlocking(request, spinnerAfter: 1, reply =>
        {
            if (!reply.HasErrors) player_scores[receiver] = Math.Clamp(score, 0, Grades.Count);
            (reply.ErrorWord() == "repeated" ? repeated : reply.HasErrors ? error : @event)?.Invoke();
        });
        if (!sent) error?.Invoke();
    }

    public void LIKE_RELEASE(string receiver, Action? @event)
    {
        var request = new LogEventRequest().SetEventKey("LIKE_REMOVE").SetEventAttribute("sender", Me)
            .SetEventAttribute("receiver", receiver);
        SendBlocking(request, spinnerAfter: 0, reply =>
        {
            if (reply.HasErrors)
            {
                Notice(Localization.Get("net.no_answer"));
                return;
            }
            ReleaseLikeList(receiver);
            @event?.Invoke();
        });
    }
}
