using Engine;

namespace TOWN;

/// <summary>Lists what one player has written, so that the offending lines can be attached to a report.</summary>
public class UIPopupUserReportMessageSelect : UIPopupBase
{
    public const string Layout = "town_user_report_message_select";

    public enum TYPE { NONE, GUEST_BOOK, GUEST_BOOK_REPLY, CLAN_CHAT }

    public class MESSAGE(string text, long written)
    {
        public readonly string message = text;
        public readonly long time = written;
        public bool selected;
    }

    public ReuseGrid grid = null!;

    TYPE type;
    string name = "", id = "";
    GameSparksGuestBook.MESSAGE? guest_book_reply_root;
    Action? close_action;

    static int MostSelected => TownGlobalSetting.Instance.etc.message_report_max_count;

    TypedList<MESSAGE> Rows => field ??= new(grid, (row, line) =>
        row.SetText("txt_desc", line.message).SetActive("img_select", line.selected));

    List<MESSAGE> Selected => [.. Rows.Items.Where(line => line.selected)];

    public UIPopupUserReportMessageSelect SetType(int source)
    {
        type = (TYPE)source;
        return this;
    }

    public UIPopupUserReportMessageSelect SetInfo(string writer, string writerId)
    {
        name = writer;
        id = writerId;
        return this;
    }

    public UIPopupUserReportMessageSelect SetGuestBookReply(GameSparksGuestBook.MESSAGE? root)
    {
        guest_book_reply_root = root;
        return this;
    }

    /// <summary>After <see cref="Open"/>, which forgets it.</summary>
    public UIPopupUserReportMessageSelect SetCloseAction(Action? action)
    {
        close_action = action;
        return this;
    }

    public UIPopupUserReportMessageSelect Open()
    {
        close_action = null;
        Rows.Show(Written());
        Widgets.SetText("txt_target", name);
        ShowCount();
        Begin();
        return this;
    }

    IEnumerable<MESSAGE> Written() => type switch
    {
        TYPE.GUEST_BOOK => WrittenAmong(GameSparksContents.Instance.guest_book.me.Select(entry => entry.message)),
        TYPE.GUEST_BOOK_REPLY => WrittenAmong(guest_book_reply_root?.comments ?? []),
        TYPE.CLAN_CHAT => FirebaseChat.LinesOf(id).Select(line => new MESSAGE(line.Text, line.Time)).Reverse(),
        _ => [],
    };

    IEnumerable<MESSAGE> WrittenAmong(IEnumerable<GameSparksGuestBook.FORMAT> lines) =>
        lines.Where(line => line.info.player_id == id).Select(line => new MESSAGE(line.GetMessage(), line.time));

    void ShowCount() => Widgets.SetText("txt_count", $"{Selected.Count}/{MostSelected}");

    public void OnSelectMessage(SceneObject cell)
    {
        var line = Rows.ItemOf(cell);
        if (!line.selected && Selected.Count >= MostSelected) UIToast.Message(Localization.Get("708 Nothing more can be added."));
        else line.selected = !line.selected;
        Rows.Refresh();
        ShowCount();
    }

    public void OnOk()
    {
        var lines = Selected;
        if (lines.Count == 0)
        {
            UIToast.Message(Localization.Get("1375 Choose a message first."));
            return;
        }
        Close();
        UIPopupRoot.Activate<UIPopupUserReport>(UIPopupUserReport.Layout)!.StateSetting(0).TargetSetting(name, id)
            .MessageSetting(lines.ConvertAll(line => line.message), lines.ConvertAll(line => line.time))
            .Open().CloseActionSetting(() => Object.Active = true);
    }

    public void Close() => End(default_page: close_action == null);
    public override void Esc() => OnClose();

    public void OnClose()
    {
        Close();
        var back = close_action;
        close_action = null;
        back?.Invoke();
    }
}
