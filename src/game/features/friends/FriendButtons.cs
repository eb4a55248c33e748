using Engine;
using R3;
using TOWN;
using static GameEvent.BEHAVIOUR;
using static SocialService;

/// <summary>In a visited town: the one thing that can be done about the friendship with its owner.</summary>
public class UIWidgetFriendRequest : Component
{
    public SceneObject main = null!, plus = null!, minus = null!, cancel = null!, accept = null!;

    static GameSparksFriends Friends => GameSparksContents.Instance.friends;
    static string Owner => GameSparksVisit.data.id;
    static bool IsShown => GameSparksVisit.data.online && GameSparksVisit.IsVisit();

    protected override void Start()
    {
        GameEvent.Receive().Select(told => told.behaviour)
            .Where(kind => kind is FRIEND_REQUEST or FRIEND_INVITE or FRIEND_INVITE_MESSAGE
                or >= FRIEND_REQUEST_MESSAGE and <= FRIEND_REFUSAL_CHECK_MESSAGE)
            .Select(_ => 0).Merge(GameEvent.onLoadComplete).Subscribe(_ => Setting()).AddTo(this);
        Setting();
    }

    public void ReSetting() => Setting();

    public void Setting()
    {
        var state = Friends.me.GetFriendState(Owner);
        main.Active = IsShown;
        minus.Active = state == FriendState.Friend;
        cancel.Active = state == FriendState.IRequest;
        accept.Active = state == FriendState.URequest;
        plus.Active = state == FriendState.None;
    }

    public void OnInteraction()
    {
        if (!IsShown) return;
        switch (Friends.me.GetFriendState(Owner))
        {
            case FriendState.Friend:
                UIPopupFriends.AskToRemove(Owner);
                break;
            case FriendState.IRequest:
                Friends.FRIEND_REQUEST_CANCEL(Owner, () => Say("333 Request cancelled."));
                break;
            case FriendState.URequest when Friends.IsFull:
                Say("332 Your friend list is full.");
                break;
            case FriendState.URequest:
                Friends.FRIEND_ACCEPT(Owner, () => Say("335 You are now friends!"));
                break;
            case FriendState.None when Friends.RequestHindrance is { } hindrance:
                Say(hindrance);
                break;
            case FriendState.None:
                Friends.FRIEND_REQUEST(Owner, () => Say("334 Request sent."));
                break;
        }
    }

    public void OnFriendRequest()
    {
        if (GameSparksVisit.IsVisit()) Friends.FRIEND_REQUEST(Owner);
    }

    public void OnFriendDelete()
    {
        if (GameSparksVisit.IsVisit()) Friends.FRIEND_REMOVE(Owner);
    }
}

/// <summary>
/// Follows the visited town, or stops. The screen changes at once; the back end hears of it a moment later.
/// </summary>
public class UIWidgetFollow : Component
{
    const int PauseSeconds = 1;

    public SceneObject main = null!, on = null!, off = null!;

    static GameSparksFollow Follow => GameSparksContents.Instance.follow;

    public bool IsAlready => Follow.IsAlreadyFollow(GameSparksVisit.data.id);

    UIWidgetVisitInfo visit_info => Object.GetInParents<UIWidgetVisitInfo>()!;

    protected override void Start()
    {
        GameEvent.onLoadComplete.Subscribe(_ => Setting()).AddTo(this);
        Setting();
    }

    // A follow can also be ended in the list of friends, which hides this page meanwhile.
    protected override void OnEnable() => Setting();

    public void Setting()
    {
        main.Active = GameSparksVisit.IsVisit();
        on.Active = IsAlready;
        off.Active = !IsAlready;
    }

    public void OnFollow()
    {
        var clock = SyncTimeControl.Instance;
        string id = GameSparksVisit.data.id;
        bool begins = !IsAlready;
        var entry = begins ? new GameSparksFollow.FOLLOW(GameSparksVisit.data) : Follow.follows.Find(follow => follow.id == id)!;
        if (clock.date_time_now < GameSparksVisit.follow_time) return;
        if (begins && Follow.follows.Count >= GameSparksFollow.Most)
        {
            Say("779 You can follow 30 towns.");
            return;
        }
        Note(entry, begins);
        if (GameSparksVisit.follow_time > 0) GameSparksVisit.follow_time = clock.AddSecond(PauseSeconds);
        GameSparksVisit.TownChangeEvent = () => Tell(entry, begins);
        Say(begins ? "777 You follow this town." : "778 No longer following.");
    }

    void Note(GameSparksFollow.FOLLOW entry, bool begins)
    {
        Follow.follows.RemoveAll(follow => follow.id == entry.id);
        if (begins) Follow.follows.Add(entry);
        if (GameSparksVisit.data.id != entry.id) return;
        GameSparksVisit.follow_count += begins ? 1 : -1;
        visit_info.follow.Setting();
        Setting();
    }

    void Tell(GameSparksFollow.FOLLOW entry, bool begins)
    {
        if (!Follow.IsWait()) GameSparksVisit.TownChangeEvent = () => Tell(entry, begins);
        else if (begins) Follow.ADD_FOLLOW(entry.id, TakeBack);
        else Follow.REMOVE_FOLLOW(entry.id, need_lock: false, need_remove_check: false, failed: TakeBack);

        void TakeBack()
        {
            // He may have changed his mind since.
            if (this == null || Follow.IsAlreadyFollow(entry.id) != begins) return;
            Note(entry, !begins);
            Say("862 This does not work right now.");
        }
    }
}

/// <summary>The mark on the friends button of the player's own town.</summary>
public class UIWidgetFriends : Component
{
    const int QuietMilliseconds = 400;

    static readonly GameEvent.BEHAVIOUR[] News =
    [
        FRIEND_REQUEST_MESSAGE, FRIEND_ACCEPT, FRIEND_ACCEPT_MESSAGE, FRIEND_REFUSAL, FRIEND_REFUSAL_MESSAGE,
        FRIEND_REMOVE, FRIEND_REMOVE_MESSAGE, FRIEND_REQUEST_CANCEL_MESSAGE, FRIEND_REFUSAL_CHECK, FRIEND_NEW_RELEASE,
        FRIEND_INVITE, FRIEND_INVITE_MESSAGE, FRIENDS_POPUP_MESSAGE, HELP_ASSIST_MESSAGE, VISITOR_LOAD,
    ];

    public SceneObject main = null!, notice = null!;

    protected override void Start()
    {
        if (!SceneTown.owner) return;
        GameEvent.Receive(News).Where(_ => main.Active).Bursts(QuietMilliseconds).Select(_ => 0)
            .Merge(GameEvent.onPostLoadComplete).Subscribe(_ => Check()).AddTo(this);
        Check();
    }

    public void Check() => notice.Active = BadgeBuilder.Check("friend");
}

namespace TOWN
{
    /// <summary>Keeps the friends button from a beginner.</summary>
    public class UIWidgetFriend : UIWidgetAbleBase
    {
        const int FriendsLevel = 5;

        protected override void Awake() => open_level = FriendsLevel;
    }
}
