using Engine;
using R3;
using ITEM = USER.Achievement.ITEM;

namespace TOWN;

/// <summary>
/// The hub of the events: a column of buttons, and beside it the page of the one that is selected. The files of
/// content/events/buttons and content/events/pages stand in the same order.
/// </summary>
public class UIPopupGameEvents : UIPopupBase
{
    public SceneObject btn_root = null!, popup_root = null!;
    public Label title_label = null!;
    /// <summary>The buttons that are offered the first time in a run, if a gift of the day waits.</summary>
    public List<UIGamEventButton> first_open_party = [];

    [Runtime] public List<UIGamEventButton> buttons = [];
    [Runtime] public List<SceneObject> popups = [];
    [Runtime] public UIGamEventButton? select_btn;
    [Runtime] public SceneObject? select_popup;
    [Runtime] public bool is_inited, is_first_open = true;
    [Runtime] public Badge? badge;
    [Runtime] public int badge_button_id;

    /// <summary>The calendar has turned, and the buttons are those of before.</summary>
    bool _isOutdated;

    /// <summary>A page or a button of the hub, which talks back to the popup that has opened it.</summary>
    public class UIItem : Component
    {
        /// <summary>Shown while the item is open.</summary>
        public Widget? main;
        [Runtime] public SceneObject root = null!;

        public virtual void Open(SceneObject root)
        {
            this.root = root;
            Show(true);
        }

        public virtual void OpenAndSelect(SceneObject root, int index) => Open(root);
        public virtual void Close() => Show(false);
        public virtual bool Esc() => true;
        public virtual void Init() { }

        public void RefreshBadge() => Tell("RefreshBedges");
        /// <summary>For a page whose event has ended or begun anew while it was open. While the calendar is on its way, nobody knows what comes next.</summary>
        public void RenewHub()
        {
            if (GameSparksContents.Instance.events.IsWait()) Tell("Renew");
        }
        public void ClosePopup() => Tell("Close");

        void Tell(string message)
        {
            if (root != null) root.Send(message);
        }

        void Show(bool shown)
        {
            if (main != null) main.Alpha = shown ? 1 : 0;
        }
    }

    /// <summary>A page that shows how long its event still runs.</summary>
    public class UIPageItem : UIItem
    {
        const long Refreshing = TimeSpan.MillisecondsPerSecond;

        public UIWidgetEventEnd? event_end;
        [Runtime] public long time_refreshed_time;
        [Runtime] public EventManager.REMOTE_ACHIEVEMENT? remote_achievement;

        static long Now => SyncTimeControl.Instance.epoch_now;

        /// <summary>The calendar has another event in the place of the one that is shown.</summary>
        public virtual bool IsReplaced => false;

        public virtual void RefreshActiveEventEnd()
        {
            if (event_end != null) event_end.Object.Active = remote_achievement != null;
        }

        public virtual void PreInitialization() { }
        public virtual void OnUpdated() { }

        public virtual void RefreshTime()
        {
            time_refreshed_time = Now;
            if (event_end != null && remote_achievement is { } running)
                event_end.SetByEndEpochTime(false, running.end, Localization.Get("903 Ends in"));
        }

        protected override void Update()
        {
            if (Now - time_refreshed_time > Refreshing) RefreshTime();
            OnUpdated();
        }
    }

    /// <summary>An achievement with the player's own progress in it.</summary>
    public sealed class MY_DATA
    {
        public AchievementData data = new();
        public ITEM? item;

        public MY_DATA Init(AchievementData data)
        {
            this.data = data;
            item = USER.User.me.achievement.Find(data.id);
            return this;
        }

        public bool IsComplete() => GetValue() >= data.subjects[0].count;
        public bool IsReward() => item is { reward: true };
        public int GetValue() => item?.value ?? 0;
    }

    protected override void Awake()
    {
        buttons = [.. btn_root.Children.Select(child => child.Get<UIGamEventButton>()!)];
        popups = [.. popup_root.Children];
    }

    protected override void Start() => GameEvent.Receive(GameEvent.BEHAVIOUR.CENTER_EVENT_WIDGET_ACTIVE, GameEvent.BEHAVIOUR.DAY_REFRESH)
        .Subscribe(_ => _isOutdated = true).AddTo(this);

    /// <summary>While a question or a reward lies over the hub, or its page waits for an answer, it stays as it is.</summary>
    protected override void Update()
    {
        if (_isOutdated && UIPopupRoot.Instance.GetOpenList() == this && !PageWaits) FollowCalendar();
    }

    bool PageWaits => select_popup != null && select_popup.Get<UIItem>() is { } page && !page.Esc();

    public void Open() => Open(() => SelectDefault(null));
    public void OpenAndSelect(int index) => Open(() => SelectIndex(index, NoPart));

    /// <param name="data">The name of a page's object, or that with "@" and the part of the page to show.</param>
    public void FindAndOpen(string data)
    {
        var parts = data.Trim().Split('@');
        int page = popups.FindIndex(popup => popup.Name == parts[0]);
        Open(() => SelectIndex(page, parts.Length > 1 && int.TryParse(parts[1], out int part) ? part : NoPart));
    }

    const int NoPart = -1;

    void Open(Action select)
    {
        Begin();
        Init();
        select();
        is_first_open = false;
    }

    void Init()
    {
        if (is_inited) return;
        badge = BadgeBuilder.Find("game_event");
        PreInitialization();
        is_inited = true;
    }

    void PreInitialization()
    {
        foreach (var (button, page) in buttons.Zip(popups))
            if (!button.IsDeactive() && button.IsActive()) page.Get<UIPageItem>()?.PreInitialization();
    }

    void Rebuild()
    {
        is_first_open &= EventHelper.GiftWaits;
        CloseAll();
        RefreshButtons();
        btn_root.GetInParents<ScrollView>()?.ResetPosition();
    }

    // The page stays as it is, unless its event has ended.
    void FollowCalendar()
    {
        RefreshButtons();
        var column = btn_root.GetInParents<ScrollView>()!;
        column.RestrictWithinBounds(instant: true);
        column.UpdateScrollbars();
        if (select_btn == null || !select_btn.Object.Active)
        {
            Renew();
            return;
        }
        RefreshBedges();
        if (select_popup!.Get<UIPageItem>() is { IsReplaced: true }) OnOpenPopup(select_btn.Object);
    }

    /// <summary>Offers what runs now, and stays at the selected page if that is still among it.</summary>
    public void Renew() => SelectDefault(select_btn);

    void SelectDefault(UIGamEventButton? preferred)
    {
        Rebuild();
        RefreshBedges();
        if (preferred != null && preferred.Object.Active) OnOpenPopup(preferred.Object);
        else if (badge_button_id < buttons.Count) OnOpenPopup(buttons[badge_button_id].Object);
    }

    void SelectIndex(int index, int part)
    {
        Rebuild();
        OnOpenPopupWithIndex(index, part);
        RefreshBedges();
    }

    public void RefreshButtons()
    {
        _isOutdated = false;
        Widgets.SetText(title_label.Object.Name, Localization.Get(is_first_open ? "188 Welcome!" : "370 Events"));
        foreach (var button in buttons)
            if (is_first_open && !first_open_party.Contains(button)) button.Object.Active = false;
            else button.Init();
        btn_root.Get<Flow>()?.LayoutNow();
    }

    /// <summary>Paints the marks, and chooses the page of the first button with one, or else of the first.</summary>
    public void RefreshBedges()
    {
        badge_button_id = int.MaxValue;
        int lowest = int.MaxValue;
        foreach (var (index, button) in buttons.Index())
        {
            if (!button.Object.Active) continue;
            lowest = Math.Min(lowest, index);
            if (button.CheckBadge()) badge_button_id = Math.Min(badge_button_id, index);
        }
        foreach (var place in badge?.childs.OfType<BadgeInGameEvnet>() ?? []) place.NoteSeen();
        badge?.Clear();
        if (badge_button_id >= buttons.Count) badge_button_id = lowest;
    }

    public void OnOpenPopupWithIndex(int index, int data)
    {
        if (buttons.ElementAtOrDefault(index) is not { } button) return;
        if (data < 0) OnOpenPopup(button.Object);
        else OnOpenAndSelectPopup(button.Object, data);
    }

    public void OnOpenPopup(SceneObject button) => Select(button, page => OpenUiItem(page));
    public void OnOpenAndSelectPopup(SceneObject button, int data) =>
        Select(button, page => OpenAndSelectUiItem(page, data));

    void Select(SceneObject button, Action<SceneObject> open)
    {
        int index = buttons.FindIndex(one => one.Object == button);
        if (popups.ElementAtOrDefault(index) is not { } page) return;
        ClsoeSelectedItmes();
        select_btn = buttons[index];
        select_popup = page;
        open(page);
        OpenUiItem(button);
    }

    void OpenUiItem(SceneObject item)
    {
        item.Active = true;
        item.Send("Open", Object);
    }

    void OpenAndSelectUiItem(SceneObject item, int data)
    {
        item.Active = true;
        if (item.Get<UIItem>() is { } page) page.OpenAndSelect(Object, data);
        else item.Send("Open", Object);
    }

    static void CloseUiItem(SceneObject item, bool deactivate)
    {
        if (!item.Active) return;
        item.Send("Close");
        if (deactivate) item.Active = false;
    }

    void ClsoeSelectedItmes()
    {
        if (select_btn != null) CloseUiItem(select_btn.Object, deactivate: false);
        if (select_popup != null) CloseUiItem(select_popup, deactivate: true);
        select_btn = null;
        select_popup = null;
    }

    void CloseAll()
    {
        foreach (var button in buttons) CloseUiItem(button.Object, deactivate: false);
        foreach (var page in popups) CloseUiItem(page, deactivate: true);
        select_btn = null;
        select_popup = null;
    }

    public void Close()
    {
        CloseAll();
        End(true);
    }

    public void OnClose() => Close();

    public override void Esc()
    {
        base.Esc();
        Close();
    }
}
