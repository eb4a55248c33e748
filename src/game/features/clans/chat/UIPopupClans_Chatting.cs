using System.Collections;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;
using CHAT_TYPE = GameSparksClans.CHAT_TYPE;
using CLAN_CHAT = GameSparksClans.CLAN_CHAT;

namespace TOWN;

/// <summary>
/// The chat beside the town: what the clan says, and the log of who has helped the player. Without a clan it shows the
/// invitations that he has got. The HUD's chat page slides it in and out.
/// </summary>
public partial class UIPopupClans_Chatting : UIPopupBase
{
    /// <summary>The longest message, as the counter shows it.</summary>
    public const int CHAT_LIMIT = 120;

    /// <summary>The height of the shade over the list's upper edge.</summary>
    const float Shade = 24;
    const float SendPause = 1;

    public ChatList chatting = new();
    /// <summary>The templates of the entries of the player himself and of the others, by CHAT_TYPE.</summary>
    public SceneObject[] right = [], left = [];
    public INFO info = new();
    public UIClanMemberMenu menu = null!;
    public UIClanGradePanel grades = null!;
    public InputField input = null!;
    public Label chat_limit = null!, new_chat = null!;
    /// <summary>They lead to the nearest request above and below what is seen.</summary>
    public SceneObject[] btn_move = [];
    public UIWidgetChatLogList log_list = null!;
    public SceneObject wdg_chat = null!;
    /// <summary>The chat's and the log's.</summary>
    public Toggle[] toggles = [];

    /// <summary>The chat is shown, not the log.</summary>
    bool open = true;
    double next_send_time;
    /// <summary>Whoever invites the player, or his clan, may be called otherwise while he reads.</summary>
    readonly NextLook others = new();
    readonly float?[] move_pos = new float?[2];

    static GameSparksClans Clans => GameSparksContents.Instance.clans;
    static USER.Info Me => USER.User.me.info;
    static FirebaseChat Store => FirebaseChat.Instance;

    SceneObject TemplateOf(CLAN_CHAT entry) => (entry.Mine ? right : left)[(int)entry.type];

    protected override void Start()
    {
        GameEvent.Receive(CLUB_CHAT_LEAVE).Subscribe(_ => chatting.Clear()).AddTo(this);
        GameEvent.Receive(CLUB_CHAT_GOODS_REQUEST).Subscribe(_ => StartTimer()).AddTo(this);
        GameEvent.Receive(CLAN_MESSAGE_REMOVED).Subscribe(_ => RemoveGone()).AddTo(this);
        GameEvent.Receive(CLAN_KICK_OFF).Subscribe(_ => Expelled()).AddTo(this);
        GameEvent.Receive(CLAN_INVITED, CLAN_JOIN_REFUSE).Subscribe(_ => CheckInviteMessage()).AddTo(this);
        GameEvent.Receive(CLAN_JOIN, CLAN_LEAVE, CLAN_UPDATE).Where(_ => chatting.IsBuilt).Subscribe(_ => info.Setting(chatting)).AddTo(this);
        GameEvent.Receive(CLAN_ON_FOCUS).Where(_ => chatting.IsBuilt).Subscribe(_ => Build()).AddTo(this);
        GameEvent.Receive(TRANSLATED_TEXT).Select(_ => 0).Merge(GameEvent.onProfileManagerUpdate.Select(_ => 0)).Where(_ => Object.ActiveInTree).Subscribe(_ =>
        {
            RefreshData();
            log_list.Repaint();
        }).AddTo(this);
        Store.onInsert.Where(_ => Clans.IsJoinClan()).Subscribe(Arrived).AddTo(this);
        Store.onRemove.Where(_ => chatting.IsBuilt).Subscribe(change => Remove(change.chat.timestamp)).AddTo(this);
        Store.onModify.Subscribe(change => Modify(change.chat)).AddTo(this);
        Store.onUnsent.Subscribe(TakeBack).AddTo(this);
        GameEvent.onClanChatBadge.Select(_ => 0).Merge(GameEvent.onClanChatBadgeCount).Subscribe(_ => SetNewChatCount()).AddTo(this);
        // The counters have just been taken from the record.
        GameEvent.onLoadComplete.Subscribe(_ => heart.unflown = 0).AddTo(this);
        log_list.RegisterCallback();
        chatting.view.DragFinished.Add(OnDragFinished);
        chatting.view.Stopped.Add(OnDragFinished);
        BackKey.Handlers.Add(PassesBackKey);
    }

    protected override void OnDestroy() => BackKey.Handlers.Remove(PassesBackKey);

    bool PassesBackKey()
    {
        if (!Object.ActiveInTree || !UIPageChat.open) return true;
        Esc();
        return false;
    }

    public void Open()
    {
        if (!chatting.IsBuilt) Build();
        next_send_time = 0;
        OnInput();
        info.Setting(chatting);
        StartTimer();
        GetNearbyReqeust();
        HeartInit();
        // What is new, or else the last tab.
        ShowTab(chat: leadsToRequest || Store.UnreadCount > 0 || open && Store.new_log_count == 0);
        if (!Clans.IsJoinClan()) LoadInvitations();
        Clans.Refresh(() =>
        {
            RefreshData();
            log_list.Renew();
        });
    }

    /// <summary>The page slides out.</summary>
    public void Close() => HeartCloseFunc();

    public override void Esc()
    {
        if (menu.IsOpen) menu.Close();
        else if (grades.IsOpen) grades.Close();
        else OnClose();
    }

    public void OnClose()
    {
        menu.Close();
        grades.Close();
        input.Text = "";
        OnInput();
        chatting.ResetScroll();
        StopRoutine(nameof(RequestTimer));
        UIPageManager.Instance.CloseChat(false);
    }

    protected override void Update()
    {
        if (UIPageChat.open && Clans.invite_message.Count > 0 && !Clans.IsJoinClan() && others.TakeTurn(Clans))
            Clans.LOAD_CLAN_INVITE(CheckInviteMessage, isWaitedFor: false);
        chatting.UpdateTime();
        info.SetChattingButton(next_send_time <= Time.Now);
    }

    void Build()
    {
        chatting.Build(Store.list, TemplateOf, FillData);
        CheckInviteMessage();
    }

    void FillData(UIWidgetChatBase widget, CLAN_CHAT entry)
    {
        widget.Set(entry);
        if (entry.type != CHAT_TYPE.MESSAGE) return;
        var translator = FirebaseTranslateText.Instance;
        bool isWaiting = translator.HasData(entry.id) && !translator.IsSuccess(entry.id);
        widget.Object.GetWidgetHelper().Optional.SetAtlasImage("img_translate", isWaiting ? "img_sandglass" : "icon_translate")
            .SetImageColor("img_translate", translator.IsShow(entry.id) ? info.translated : Color.White);
    }

    void RefreshData()
    {
        foreach (var widget in chatting.chattings) FillData(widget, widget.data);
    }

    void Arrived(FirebaseChat.EVENT change)
    {
        var entry = change.chat;
        if (entry is { Mine: true, type: CHAT_TYPE.REQUEST }) NoteRequest(entry.timestamp);
        if (!chatting.IsBuilt) return;
        chatting.Insert(entry, TemplateOf(entry), FillData);
        GetNearbyReqeust();
        if (IsRead)
        {
            chatting.ScrollToFirstChatting(entry.timestamp, OnMoveFinished);
            Store.NoteRead();
        }
        else if (!open && change.add_count && entry is { Mine: true, type: CHAT_TYPE.MESSAGE or CHAT_TYPE.REQUEST }) ShowTab(chat: true);
    }

    /// <summary>The answer to the player's wish may have been lost: only the wish itself says then that the next has to wait.</summary>
    void NoteRequest(long time)
    {
        if (time <= Clans.cooltime.request_goods) return;
        Clans.cooltime.request_goods = time;
        StartTimer();
    }

    void Modify(CLAN_CHAT entry)
    {
        if (chatting.Find(entry) is not { } widget) return;
        // The player may have given for it.
        if (entry.type == CHAT_TYPE.REQUEST) widget.enable = true;
        FillData(widget, entry);
    }

    void Remove(long timestamp)
    {
        chatting.Remove(timestamp);
        GetNearbyReqeust();
    }

    void RemoveGone()
    {
        foreach (var entry in Store.remove_list) chatting.Remove(entry.timestamp);
        GameEvent.Publish(CLAN_MESSAGE_REMOVE_COMPLETE);
        GetNearbyReqeust();
    }

    void Expelled()
    {
        chatting.Clear();
        if (UIPageChat.open) OnClose();
    }

    public void OnSelectTab(Toggle toggle)
    {
        if (toggle.Value) ShowTab(chat: toggle == toggles[0]);
    }

    void ShowTab(bool chat)
    {
        open = chat;
        toggles[chat ? 0 : 1].Value = true;
        wdg_chat.Active = chat;
        log_list.Object.Active = !chat;
        if (!chat) log_list.SetNewChatCount(false);
        else if (IsRead) Store.NoteRead();      // his own words may come when he has shut the page
        SetNewChatCount();
    }

    /// <summary>What is said now appears before the player's eyes.</summary>
    bool IsRead => open && Object.ActiveInTree && UIPageChat.open;

    void SetNewChatCount()
    {
        int new_chat_count = IsRead ? 0 : Store.UnreadCount;
        new_chat.Text = $"{new_chat_count}";
        new_chat.Object.Parent!.Active = new_chat_count > 0;
    }

    public void OnInput() => chat_limit.Text = $"{input.Length}/{CHAT_LIMIT}";
    public void OnInputSumit() => OnWrite();

    public void OnWrite()
    {
        string words = TextRules.Seen(input.Text);
        if (!Clans.IsJoinClan() || words == "" || next_send_time > Time.Now) return;
        if (SlangFilter.IsContainWithToastMessage(words, true)) return;
        Store.SendMessage(Me.Name, Me.player_id, Clans.clan_info.tag, (int)Clans.clan_info.MyGrade(), words, (int)CHAT_TYPE.MESSAGE);
        GameEvent.Publish(GameEvent.BEHAVIOUR.CLAN_CHAT, count: 1);
        next_send_time = Time.Now + SendPause;
        input.Text = "";
        OnInput();
    }

    /// <summary>Puts words that were not sent before those that he has typed since.</summary>
    void TakeBack(string words)
    {
        input.Text = $"{words} {input.Text}".TrimEnd();
        OnInput();
    }

    public void OnRequest()
    {
        if (Clans.IsJoinClan()) UIPopupRoot.Instance.Open(UIPopupClans_Request.Layout);
    }

    void StartTimer()
    {
        StopRoutine(nameof(RequestTimer));
        if (Object.ActiveInTree) StartRoutine(nameof(RequestTimer));
    }

    IEnumerator RequestTimer()
    {
        while (!Clans.cooltime.RecipeRequestAble(false))
        {
            info.SetCooltime();
            yield return 1f;
        }
        info.RequestGoods(true);
    }

    void OnDragFinished()
    {
        GetNearbyReqeust();
        if (chatting.ReachesNewEnd()) Store.LoadChatDefault();
    }

    void OnMoveFinished() => OnDragFinished();

    /// <summary>Has the buttons lead to the next request of somebody else on either side of what is seen.</summary>
    void GetNearbyReqeust()
    {
        StopRoutine(nameof(FindRequests));
        if (chatting.IsBuilt && Object.ActiveInTree) StartRoutine(nameof(FindRequests));
    }

    IEnumerator FindRequests()
    {
        // What has just come has its place in the next frame.
        yield return null;
        float seen = chatting.view.Panel.ClipRect.Height;
        var depths = chatting.chattings.FindAll(widget => widget.data is { Mine: false, type: CHAT_TYPE.REQUEST or CHAT_TYPE.HELP })
            .ConvertAll(chatting.DepthOf);
        move_pos[0] = depths.Where(depth => depth < -1).Cast<float?>().Max();
        move_pos[1] = depths.Where(depth => depth > seen - 1).Cast<float?>().Min();
        for (int way = 0; way < btn_move.Length; way++) btn_move[way].Active = move_pos[way] != null;
    }

    public void OnMoveToRequest(SceneObject button)
    {
        if (move_pos[StringUtility.GetIndex(button.Name)] is not { } way) return;
        // No older lines are asked for: those that belong above the request would push it away again.
        chatting.MoveBy(way - Shade, GetNearbyReqeust);
        foreach (var jump in btn_move) jump.Active = false;
    }

    public void OnTranslateMessage(SceneObject entry)
    {
        if (WidgetOf(entry) is not UIWidgetChatMessage { data: { } line }) return;
        string text = (line.data.GetString("message") ?? "").Replace(@"\n", "");
        if (text == "") return;
        FirebaseTranslateText.Instance.Toggle(line.id, text);
        RefreshData();
    }

    public void OnClanInfo()
    {
        if (Clans.IsJoinClan() || GameSparksClans.CheckLevel()) UIPopupRoot.Instance.Open("town_club");
    }

    public void OnGotoBuilding()
    {
        UIPageManager.Instance.CloseChat(false);
        UIWidgetMission.Follow(new MissionData.SUBJECT { behaviour = CLAN_GOTO_BUILDING });
    }

    public void OnUserDetailOpen(SceneObject author)
    {
        if (WidgetOf(author) is { } widget && Clans.IsJoinClan() && !widget.data.Mine)
            menu.Open(widget.data.user_id, widget.data.user_name, author, canReport: widget is UIWidgetChatMessage);
    }

    public void OnVisit(SceneObject button)
    {
        if (WidgetOf(button) is { } widget) GameSparksContents.Instance.visit.VISIT_TOWN(widget.data.user_id, isVisitToClan: true);
    }

    static UIWidgetChatBase? WidgetOf(SceneObject inside) => inside.GetInParents<UIWidgetChatBase>();
}
