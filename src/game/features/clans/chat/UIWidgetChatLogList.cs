using Engine;
using R3;

/// <summary>The player's own log beside the chat: who has given him goods or filled a box of his.</summary>
public class UIWidgetChatLogList : Component
{
    const int Pause = 500;

    public TOWN.ChatList logs = new();
    /// <summary>The template of a line.</summary>
    public SceneObject item = null!;
    public SceneObject empty = null!;
    /// <summary>How many are new; its parent is the badge.</summary>
    public Label new_log = null!;
    public TOWN.UIClanMemberMenu menu = null!;

    public static int new_log_count => Store.new_log_count;
    bool open;

    static FirebaseChat Store => FirebaseChat.Instance;

    /// <summary>The chat calls this once, so that lines are counted before the log has been opened.</summary>
    public void RegisterCallback()
    {
        GameEvent.Receive(GameEvent.BEHAVIOUR.CLAN_ON_FOCUS).Where(_ => logs.IsBuilt).Subscribe(_ => Build()).AddTo(this);
        Store.onInsertLog.Bursts(Pause).Where(_ => GameSparksContents.Instance.clans.IsJoinClan()).Subscribe(Arrived).AddTo(this);
        Store.onChangeLog.Bursts(Pause).Subscribe(_ => Renew()).AddTo(this);
        SetNewChatCount(new_log_count > 0);
        logs.view.DragFinished.Add(OnDragFinished);
        logs.view.Stopped.Add(OnDragFinished);
    }

    void Arrived(FirebaseChat.EVENT[] batch)
    {
        foreach (var change in batch)
        {
            if (change.add_count) SetNewChatCount(true);
            // One that has changed or gone since is shown as it is now by Renew.
            if (!logs.IsBuilt || !Store.log_list.Contains(change.chat)) continue;
            logs.Insert(change.chat, item, Fill);
            if (open) logs.ScrollToFirstChatting(change.chat.timestamp);
        }
        empty.Active = logs.chattings.Count == 0;
    }

    protected override void OnEnable()
    {
        open = true;
        // Whoever is named in it may bear another name now.
        Build();
    }

    protected override void OnDisable()
    {
        open = false;
        logs.ResetScroll();
    }

    protected override void Update() => logs.UpdateTime();

    /// <summary>Lines have changed or gone, or the members are known as they are called and look now. The reader stays where he is.</summary>
    public void Renew()
    {
        if (!open) return;
        foreach (var gone in logs.chattings.FindAll(widget => !Store.log_list.Exists(line => line.id == widget.data.id)))
            logs.Remove(gone.data.timestamp);
        foreach (var line in Store.log_list)
        {
            if (logs.chattings.Find(widget => widget.data.id == line.id) is { } shown) Fill(shown, line);
            else logs.Insert(line, item, Fill);
        }
        empty.Active = logs.chattings.Count == 0;
    }

    /// <summary>The same lines, as those whom they name are by now.</summary>
    public void Repaint()
    {
        foreach (var widget in logs.chattings) Fill(widget, widget.data);
    }

    void Build()
    {
        logs.Build(Store.log_list, _ => item, Fill);
        empty.Active = logs.chattings.Count == 0;
    }

    static void Fill(UIWidgetChatBase widget, GameSparksClans.CLAN_CHAT entry) => widget.Set(entry);

    public void SetNewChatCount(bool add)
    {
        // As the last tab it stays open while the page is shut.
        if (!add || open && TOWN.UIPageChat.open)
        {
            Store.new_log_count = 0;
            Store.SetChattingCount();
        }
        new_log.Text = $"{new_log_count}";
        new_log.Object.Parent!.Active = new_log_count > 0;
    }

    void OnDragFinished()
    {
        if (logs.ReachesNewEnd()) Store.LoadLog(null);
    }

    /// <summary>Only who has given goods is known by his id.</summary>
    public void OnUserDetailOpen(SceneObject author)
    {
        if (author.GetInParents<UIWidgetChatBase>() is not { data: { } line }) return;
        if (line.data.GetString("assitor_id") is { Length: > 0 } id && id != GameSparksHelpers.GetPlayerID())
            menu.Open(id, line.user_name, author, canReport: false);
    }
}
