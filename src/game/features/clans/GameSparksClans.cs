using AzureClient;
using Engine;
using R3;
using static GameEvent;

/// <summary>
/// The player's clan. This file holds its state and what the rest of the game asks; the requests stand in the files Membership, Messages
/// and Finding, and those about quests in features/clan_quests.
/// </summary>
public partial class GameSparksClans : SocialService
{
    public enum GRADE { NONE = -1, WAIT = 0, NORMAL = 10, GREAT = 20, SEMI_MASTER = 30, MASTER = 40 }

    public enum MESSAGE_TYPE { NOTICE, REFUSAL, LEAVE, EXILE, INVITE, LOST_CHAIRMANSHIP, PROMOTION_START }

    public enum CHAT_TYPE
    {
        MESSAGE, REQUEST, SYSTEM, NOTICE, JOIN, HELP, INVITE, LOG, RESERVE1, RESERVE2, RESERVE3, RESERVE4, RESERVE5,
    }

    public enum OPEN_TYPE { OPEN, CLOSE, REQUEST }

    public enum INVITE_TYPE { FAIL = -1, ABLE, LOW_LEVEL, HAS_CLAN, ALREADY_INVITE }

    /// <summary>From which page another clan is looked at.</summary>
    public enum INFO_LOAD { SEARCH, HISTORY }

    public enum LEADER_BOARD_RANK_TYPE { NONE = -1, TOTAL, MISSION, HELP }

    /// <summary>Seconds for which another clan's record is kept.</summary>
    public static int CACHING_SAVE_TIME = 60;

    /// <summary>Empty while the player is in no clan.</summary>
    [Runtime] public CLAN_INFO clan_info = new();
    [Runtime] public COOLTIME cooltime = new();
    /// <summary>The player's own requests for goods: {ts, id, get, assist, total}.</summary>
    [Runtime] public List<AZData> request_goods = [];
    /// <summary>How often the player has given goods since his last reward.</summary>
    [Runtime] public int assist_count;
    /// <summary>The order of the member list.</summary>
    [Runtime] public FriendSort sort = FriendSort.TIME_NEW;
    /// <summary>The quests may compare the player's task with his mission: the clan is known.</summary>
    [Runtime] public bool IsTaskCheckable;

    /// <summary>One of the player's requests for goods has been helped.</summary>
    public readonly Subject<bool> onAssistGoods = new();

    static GameDatabaseImpl Tables => GameDatabase.Instance;
    static FirebaseChat Chat => FirebaseChat.Instance;

    public override void Init()
    {
        base.Init();
        own_task.StopAsking();
        _goalUnanswered = null;
        invite_message = [];
        EventMessagesSetting();
    }

    public override void Load() => LOAD_CLAN_INFO(initialize: true);

    protected override void Start()
    {
        base.Start();
        promotion = new(this);
        onLoadComplete.Subscribe(_ => MissingMissionCheck()).AddTo(this);
        onReconnectComplete.Subscribe(_ =>
        {
            // A lesson points at it, and it renews itself.
            if (!TOWN.Chapter.Instance.isPlay) UIPopupRoot.Instance.Close("town_club_mission");
            LOAD_CLAN_INFO(initialize: false);
            ForgetLists();
        }).AddTo(this);
        GameEvent.Receive(BEHAVIOUR.SWITCH_USER).Subscribe(_ => ForgetLists()).AddTo(this);
        OutboxAnswers.Subscribe(told => StoreScroll(told.Reply)).AddTo(this);
        QuestEventSetting();
        ReceiveGoods();
        ReportTask();
    }

    protected override void Update()
    {
        PurposeUpdate();
        TaskUpdate();
    }

    protected override void OnLeave() => SetNotification();

    /// <summary>What was loaded about the members of another clan, or long ago.</summary>
    void ForgetLists()
    {
        ClearLog();
        leader_board.Clear();
    }

    public bool IsJoinClan() => !clan_info.IsNull;
    public string GetClanTag() => IsJoinClan() ? clan_info.tag : "";

    public string GetStyleResource(int id) => Tables.club_mark_style.Find(row => row.id == id)?.resource ?? "";
    public string GetSymbolResource(int id) => Tables.club_mark_symbol.Find(row => row.id == id)?.resource ?? "";
    public string GetPatternResource(int id) => Tables.club_mark_pattern.Find(row => row.id == id)?.resource ?? "";

    public string GetGradeName(GRADE grade) => grade switch
    {
        GRADE.NORMAL => Localization.Get("915 Member"),
        GRADE.GREAT => Localization.Get("914 Elder"),
        GRADE.SEMI_MASTER => Localization.Get("913 Vice master"),
        GRADE.MASTER => Localization.Get("912 Master"),
        _ => "",
    };

    public string GetOpenType(int type) => (OPEN_TYPE)type switch
    {
        OPEN_TYPE.OPEN => Localization.Get("917 Open"),
        OPEN_TYPE.CLOSE => Localization.Get("918 Closed"),
        OPEN_TYPE.REQUEST => Localization.Get("919 On request"),
        _ => "",
    };

    /// <summary>In its own words, or in English where the machine has no letters for them.</summary>
    public string GetLanguage(int language)
    {
        string own = GameDatabaseLanguage.LANGUAGES_LOCAL_NAME.ElementAtOrDefault(language) ?? "";
        return Fonts.CanWrite(own) ? own : GameDatabaseLanguage.LANGUAGES_ENGLISH_NAME[language];
    }

    public int GetLanguageIndex() => GameDatabaseLanguage.GetCurrentLanguageEnum();

    /// <summary>Kinds of chat entries that are still to come.</summary>
    public bool IgnoreType(int type) => type is < 0 or > (int)CHAT_TYPE.LOG;

    public void ChangeMyName(string name) => clan_info.FindMember(Me)?.name = name;

    /// <summary>A master manages everybody, his deputies those below them.</summary>
    public bool UserManageAble(GRADE mine, GRADE target) =>
        mine == GRADE.MASTER || mine == GRADE.SEMI_MASTER && target is not (GRADE.SEMI_MASTER or GRADE.MASTER);

    public bool ClanMessageSendable(GRADE grade) => grade >= GRADE.SEMI_MASTER;
    public bool ClanEditable(GRADE grade) => grade >= GRADE.SEMI_MASTER;
    public bool ClanPromotional(GRADE grade) => grade >= GRADE.SEMI_MASTER;
    public bool ClanNameChangable(GRADE grade) => grade == GRADE.MASTER;
    public bool ClanInviteAble(GRADE grade) => grade >= GRADE.GREAT;
    public bool ClanMenuOpenable(GRADE grade) => grade >= GRADE.GREAT;
    public bool MayInvite => ClanInviteAble(clan_info.MyGrade());

    public void MyClanMemberSort()
    {
        if (sort is FriendSort.NONE or >= FriendSort.GIFT_ABLE) return;
        clan_info.members = [.. clan_info.members.OrderBy(member => GameSparksFriends.SortKey(sort, member.time, member.level, member.town_rank))
            .ThenByDescending(member => member.level).ThenBy(member => member.name)];
    }
}
