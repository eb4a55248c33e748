using Engine;
using R3;
using static GameEvent;

namespace TOWN;

/// <summary>
/// The people around the town, on eight tabs. This file is the frame; the lists are <see cref="PANEL"/>s.
/// </summary>
public partial class UIPopupFriends : UIPopup
{
    const int FriendsTab = 0, RequestTab = 2, HelperTab = 4, VisitorTab = 5;
    const int GuidedBelowLevel = 10;

    /// <summary>What marks the tabs. New friends come first: opening may have shown them for a moment, which counts as seen.</summary>
    static readonly (int Tab, string Badge)[] Marks =
        [(FriendsTab, "accept"), (RequestTab, "request"), (HelperTab, "helper"), (VisitorTab, "visitor")];

    public UITabs tab = null!;
    public FRIENDS friend = new();
    public RECOMMEND recommend = new();
    public MESSAGE message = new();
    public HELP help = new();
    public HELPER helper = new();
    public VISITOR visitor = new();
    public FOLLOW follow = new();
    public CLAN clan = new();
    public INVITE invite = new();
    public SEARCH search = new();
    public SORT_POPUP sort_popup = new();
    public ETC etc = new();
    public Label title = null!;
    public SceneObject finger = null!, block = null!;

    PANEL? current;
    /// <summary>The window has opened, and the chosen tab's list is still to come.</summary>
    bool _waits;
    /// <summary>Until then it counts as known who needs help; ticks of the server's clock.</summary>
    long help_refresh_time;

    /// <summary>What a tab shows beside its list.</summary>
    [Flags]
    public enum Side { None = 0, Code = 1, Presents = 2, Sort = 4 }

    [Record]
    public class ETC
    {
        public Label friend_count = null!, my_id = null!, friendship_count = null!;
        public SceneObject friend_invite_btn = null!, my_id_obj = null!, presents = null!,
            heart_tooltip = null!, sort = null!;

        public void Show(Side sides)
        {
            friend_invite_btn.Active = my_id_obj.Active = sides.HasFlag(Side.Code);
            presents.Active = sides.HasFlag(Side.Presents);
            sort.Active = sides.HasFlag(Side.Sort) && SceneTown.owner;
            my_id.Text = OwnCode.ToLowerInvariant();
        }
    }

    static GameSparksContents Services => GameSparksContents.Instance;
    static GameSparksFriends Friends => Services.friends;
    static string OwnCode => Services.auth.private_tag;

    PANEL[] Panels => [friend, recommend, message, help, helper, visitor, follow, clan];

    static void Say(string key) => SocialService.Say(key);

    protected override void Start()
    {
        tab.onSelect = SelectTab;
        Receive(BEHAVIOUR.FRIEND_REQUEST_EXCEPTION).Subscribe(_ => recommend.Renew()).AddTo(this);
        // What others do while the player looks. His own deeds drop the card themselves.
        Receive(BEHAVIOUR.FRIEND_REQUEST_MESSAGE, BEHAVIOUR.FRIEND_ACCEPT_MESSAGE, BEHAVIOUR.FRIEND_REFUSAL_MESSAGE, BEHAVIOUR.FRIEND_REMOVE_MESSAGE,
            BEHAVIOUR.FRIEND_REQUEST_CANCEL_MESSAGE, BEHAVIOUR.FRIEND_REFUSAL_CHECK_MESSAGE, BEHAVIOUR.FRIEND_INVITE_MESSAGE, BEHAVIOUR.HELP_ASSIST_MESSAGE,
            BEHAVIOUR.CLAN_JOIN, BEHAVIOUR.CLAN_UPDATE, BEHAVIOUR.CLAN_KICK_OFF)
            .Where(_ => Object.ActiveInTree && current != null).Subscribe(_ =>
            {
                current!.Renew();
                RefreshMarks();
            }).AddTo(this);
        Receive(BEHAVIOUR.FRIEND_NEW_RELEASE).Where(_ => Object.ActiveInTree && current != null).Subscribe(_ => RefreshMarks()).AddTo(this);
        // A new day brings new hearts to send, and new gifts. One whose answer was lost is known as sent only later.
        Receive(BEHAVIOUR.DAY_REFRESH).Select(_ => 0).Merge(Services.friend_presents.onChange).Where(_ => Object.ActiveInTree && current != null).Subscribe(_ =>
        {
            current!.RefreshAll();
            RefreshMarks();
        }).AddTo(this);
        Receive(BEHAVIOUR.VISITOR_LOAD).Where(_ => Object.ActiveInTree && current != null).Subscribe(_ =>
        {
            if (current == visitor) visitor.Renew();
            else RefreshMarks();
        }).AddTo(this);
        onProfileManagerUpdate.Where(_ => Object.ActiveInTree && current != null).Subscribe(_ =>
        {
            if (search.main.Active) search.FriendSetting();
            current!.UpdateProfile();
        }).AddTo(this);
    }

    public override void Open()
    {
        _waits = true;
        etc.heart_tooltip.Active = false;
        recommend.RecallWait();
        RefreshMarks();
        if (SyncTimeControl.Instance.date_time_now < help_refresh_time) OpenFunc(FriendsTab);
        else Services.helps.LOAD_HELP_DATAS(HelpDataArrived, failed: () =>
        {
            help.NoteLoaded(false);
            OpenLastTab();
        });
        Begin();
    }

    /// <summary>For the button that bears the mark: the tab that calls. A lesson needs the friends.</summary>
    public void ShowNews()
    {
        if (Chapter.tutorial || Array.FindIndex(Marks, static mark => BadgeBuilder.Check(mark.Badge)) is not (>= 0 and var first)) return;
        if (_waits) tab.Show(Marks[first].Tab);
        else SelectTab(Marks[first].Tab);
    }

    void OpenLastTab() => OpenFunc(Math.Max(tab.Current, FriendsTab));

    void HelpDataArrived()
    {
        help.NoteLoaded(true);
        OpenLastTab();
        help_refresh_time = SyncTimeControl.Instance.AddSecond(
            TownGlobalSetting.Instance.friend.help_data_refresh_time);
    }

    void OpenFunc(int index)
    {
        tab.Show(index);
        // An old list is better than an empty window.
        if (Friends.reconnected) Friends.LOAD_Friend(ShowChosen, failed: ShowChosen);
        else SelectTab(index);
    }

    /// <summary>The player may have gone to another tab before the list came, or have closed the window.</summary>
    void ShowChosen()
    {
        if (this != null && Object.ActiveInTree) SelectTab(tab.Current);
    }

    public void OnSelectTab(SceneObject button)
    {
        int index = StringUtility.GetIndex(button.Name);
        if (index != tab.Current) SelectTab(index);
    }

    public void SelectTab(int index)
    {
        _waits = false;
        tab.Show(index);
        current?.Close();
        current = Panels[index];
        current.Open();
        title.Text = Localization.Get(current.TitleKey);
        current.Enter();
        etc.Show(current.Sides);
        RefreshSortButton();
        RefreshMarks();
    }

    /// <summary>The marks on the tabs, and the counts beside the list.</summary>
    void RefreshMarks()
    {
        int requests = Friends.me.friends.Count(MESSAGE.IsListed);
        tab.Tabs[RequestTab].Object.GetWidgetHelper().SetActive("img_mark", requests > 0)
            .SetText("txt_count", requests);
        Services.helper.Refresh();
        BadgeBuilder.Find("friend")?.Clear();
        foreach (var (index, badge) in Marks) tab.SetMark(index, BadgeBuilder.Check(badge));
        etc.friend_count.Text = $"{Friends.me.GetOnlineFriendCount()}/{TownGlobalSetting.Instance.friend.total_friend}";
        etc.friendship_count.Text = $"{Math.Max(0, Services.friend_presents.GetSendableCount())}";
    }

    protected override void Update()
    {
        if (current == recommend) recommend.ShowWait();
        if (current == visitor) visitor.Look();
    }

    public void OnCopyUserId()
    {
        if (finger.Active) return;
        Window.Clipboard = OwnCode;
        Say("289 Copied.");
    }

    public void OnHeartTooltipShow()
    {
        etc.heart_tooltip.Active = true;
        etc.heart_tooltip.GetWidgetHelper().SetText("txt_renewal", StringUtility.toTime(SyncTimeControl.Calendar.LeftOfDay));
    }

    public void OnHeartTooltipHide() => etc.heart_tooltip.Active = false;

    /// <summary>Points a beginner to the rich friend's town.</summary>
    public void FingerOn()
    {
        if (UserHelper.GetRank() < GuidedBelowLevel) finger.Active = block.Active = true;
    }

    public void FingerOff() => finger.Active = block.Active = false;

    public override void Close()
    {
        invite.ForceClose();
        search.Close();
        sort_popup.Close();
        FingerOff();
        base.Close();
    }

    public override void Esc()
    {
        if (sort_popup.main.Active) sort_popup.Close();
        else if (invite.Close()) return;
        else if (search.main.Active) search.Close();
        else Close();
    }
}
