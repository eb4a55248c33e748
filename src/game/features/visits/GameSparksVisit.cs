using AzureClient;
using Engine;
using TOWN;
using USER;

/// <summary>
/// Takes the player to another player's town, and knows all about the town that is visited. Its owner becomes
/// <see cref="User.current"/>, a record that is never saved.
/// </summary>
public partial class GameSparksVisit : Component
{
    /// <summary>Lets the back end choose the map.</summary>
    public const int AnyMap = -1;

    const int LongestWait = 20_000, NoSuchTown = -1;
    const long NeverActive = 1_546_300_800_000;

    /// <summary>The list from which a visit was started.</summary>
    public enum STATE { NONE = -1, PROMOTION, TRENDING_UP }

    /// <summary>The town that is being visited; its id is empty at home.</summary>
    public static readonly VISIT data = new();
    public static STATE state = STATE.NONE;
    /// <summary>The next town that loads is the player's own again.</summary>
    public static bool isReturnToHome;

    /// <summary>A request that waits until <see cref="follow_time"/>, or until the town is left.</summary>
    public static Action? TownChangeEvent;
    /// <summary>In ticks of the server's clock.</summary>
    public static long follow_time;

    public static int score_board_tier, invitation_code, follow_count;
    /// <summary>When the owner's private stall may be fetched again.</summary>
    public static long refresh_time;
    /// <summary>When the owner was last seen, in epoch milliseconds.</summary>
    public static long LastActiveHour = NeverActive;

    static GameSparksVisit() => World.Emptied += data.Reset;

    static GameSparksContents Services => GameSparksContents.Instance;
    static string Me => GameSparksHelpers.GetPlayerID();

    public static bool IsVisit() => !data.IsEmpty() && User.current.info.player_id != User.me.info.player_id;

    /// <summary>The rich friend has no stall and no work center on the back end.</summary>
    static bool IsPlayingFriend(string id) => !TownRichFriend.IsFirst(id) && Acquaintance.IsFriend(id);

    /// <summary>The back end shows a player's stalls to his friends and clan mates.</summary>
    public static bool MayTrade(string id) => IsPlayingFriend(id) || Acquaintance.IsClanMate(id);

    /// <summary>The owner of the town that is visited has changed; for anybody else nothing happens.</summary>
    public static void Refresh(string id, AZData news)
    {
        var present = news.GetObject("present");
        if (data.IsEmpty() || id != data.id || SocialService.ProfileOf(present?.GetObject("info")) is not { } info) return;
        data.Refresh(info, present!.GetIntList("clan_icon"), news.GetString("clan_name"));
        invitation_code = news.GetIntOrDefault("invitation_code", invitation_code);
        if (User.current is { own: false } owner) owner.info = data.MakeInfo();
    }

    protected override void Update()
    {
        long now = SyncTimeControl.Instance.date_time_now;
        if (TownChangeEvent == null || now < follow_time) return;
        RunTownChangeEvent();
        follow_time = now;
    }

    /// <summary>Sends what waits, at once.</summary>
    public static void RunTownChangeEvent()
    {
        var waiting = TownChangeEvent;
        TownChangeEvent = null;
        follow_time = 0;
        waiting?.Invoke();
    }

    public void VISIT_TOWN(string visit_id, Action? onTimeout = null, bool isVisitToLikeRanking = false,
        bool isVisitToClan = false, STATE state = STATE.NONE) =>
        VISIT_TOWN5(visit_id, AnyMap, onTimeout, isVisitToLikeRanking, isVisitToClan, state);

    /// <param name="onTimeout">Runs when the request fails. Without it the player reads that it did.</param>
    public void VISIT_TOWN5(string visit_id, int map_id, Action? onTimeout = null, bool isVisitToLikeRanking = false,
        bool isVisitToClan = false, STATE state = STATE.NONE)
    {
        if (!MayLeave(alreadyThere: visit_id == data.id && map_id == SceneTown.map_id)) return;
        var lands = new AZRequestData().AddObject("0", Keys(["USER_Land"])).AddObject("1", Keys(["USER_Land2"]));
        var request = GameSparksHelpers.Request("VISIT_TOWN_5").SetEventAttribute("visitTargetID", visit_id)
            .SetEventAttribute("_key", lands).SetEventAttribute("_town_index", map_id);
        Ask(WithStallsAndCenter(request, visit_id), state, onTimeout, reply =>
        {
            UIPageFriend.Instance.quick.ComeFrom(isVisitToLikeRanking, isVisitToClan);
            Arrive(reply);
        });
    }

    static AZRequestData Keys(List<string> parts) => new AZRequestData().AddStringList("keys", parts);

    static LogEventRequest WithStallsAndCenter(LogEventRequest request, string id) => request
        .SetEventAttribute("_load_market", MayTrade(id) ? 1 : 0)
        .SetEventAttribute("_load_work_center", IsPlayingFriend(id) ? 1 : 0);

    static bool MayLeave(bool alreadyThere)
    {
        RunTownChangeEvent();
        bool refused = Refuses(alreadyThere);
        if (!Services.IsAfterLoadSuccess()) Services.ReloadAfterFunc();
        return !refused;
    }

    static bool Refuses(bool alreadyThere)
    {
        string? refusal = !Services.IsAfterLoadSuccess() ? $"{Localization.Get("874 Still loading.")} {Localization.Get("484 Please try again shortly.")}"
            : !NetworkHelper.Available() ? Localization.Get("861 You are offline.")
            : alreadyThere && !data.IsEmpty() ? Localization.Get("700 You are already here.")
            : null;
        if (refusal != null) UIToast.Message(refusal);
        return refusal != null;
    }

    // Until the answer is good the player stays where he is, and so does all that is known of that town.
    static void Ask(LogEventRequest request, STATE from, Action? onTimeout, Action<AZData> arrive)
    {
        GameSparksItem.NetBlockOn(1, NetWait.Unnoticed);
        request.Send(reply =>
        {
            GameSparksItem.NetBlockOff();
            if (reply.HasErrors)
            {
                if (onTimeout != null) onTimeout();
                else UIToast.Message(Localization.Get("net.no_answer"));
            }
            else if (IsGranted(reply) is { } answer)
            {
                state = from;
                arrive(answer);
            }
        }, LongestWait);
    }

    static AZData? IsGranted(LogEventResponse reply)
    {
        // A load that is under way would drop ours, and build its town from the wrong record.
        if (SceneLoader.Instance.IsRun()) return null;
        int code = reply.ScriptData.GetIntOrDefault("return_code");
        if (code == 0 && reply.ScriptData?.GetGSData("info") != null) return reply.ScriptData;
        if (code is 0 or NoSuchTown) UIToast.Message(Localization.Get("862 This does not work right now."));
        Archive.Instance.Run = true;
        return null;
    }

    void Arrive(AZData reply)
    {
        ReadTown(reply);
        data.ReadClan(reply);
        ShowStalls(reply.GetGSData("market")?.GetGSData("data"), reply.GetGSData("market_private")?.GetGSData("data"));
        if (AdsCheck(data.id, state)) OnLoadAdvertisement();
        // A stranger's center is empty: the visitor's own workshops must not appear in it.
        Services.work_center.UpdateWorkCenter(IsPlayingFriend(data.id) ? reply.GetGSData("work_center") : null);
        OnVisit();
    }

    static void ReadTown(AZData reply)
    {
        var info = reply.GetGSData("info")!;
        Services.friends.VisitSetting();
        data.Read(info);
        Services.helps.current_help_data = null;
        LastActiveHour = info.GetLongOrDefault("_lastActiveHour", NeverActive);
        score_board_tier = info.GetInt("_score_board_tier") ?? GameDatabase.Instance.star_challenges[0].id;
        follow_count = reply.GetIntOrDefault("followerCount");
        invitation_code = reply.GetIntOrDefault("invitation_code");
        ReadGrades(reply);
        Services.guest_book.VisitClear();
        UIPopupMypageGuestbook.time = 0;
    }

    static void ShowStalls(AZData? stall, AZData? privateStall)
    {
        var market = Services.market;
        market.visit = null;
        market.visit_private = null;
        if (MayTrade(data.id))
        {
            market.AddVisit(stall);
            market.AddVisitPrivate(privateStall);
        }
        else if (TownRichFriend.IsFirst(data.id))
        {
            RecipeHelper.SetRichFriendsMarketList();
            market.visit = market.list.Find(stall => stall.auth_token == data.id);
        }
    }

    // Until it is torn down, the town that is being left must not take itself for the player's own.
    static void OnVisit()
    {
        UIPopupRoot.Instance.OtherClose(null);
        Archive.Instance.Scan();
        Archive.Instance.Flush();
        Archive.Instance.Run = false;
        if (data.id == Me) User.current = null;
        else
        {
            User.current = data.MakeUser();
            SceneTown.owner = false;
            SceneTown.default_page = 1;
            SceneTownTimeOfDay.Instance.run = false;
        }
        IsLoadLike = false;
        SceneLoader.Instance.LoadTown(data.map_id, map_move: false);
    }
}
