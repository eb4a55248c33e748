using Engine;
using R3;
using USER;
using Entry = GameSparksGuestBook.MESSAGE;
using Line = GameSparksGuestBook.FORMAT;

namespace TOWN;

/// <summary>The guest book of the town that is shown: its entries, or one entry with its comments.</summary>
public partial class UIPopupMypageGuestbook : UIMyPageMenu
{
    const long KeptFor = TimeSpan.TicksPerMinute;

    static readonly Color OwnLine = new(.87f, .97f, 1), Translated = new(.55f, .9f, .45f);

    /// <summary>
    /// Before this tick of the game's clock the page opens with what it has. 0 when the town changes.
    /// </summary>
    public static long time;

    public VIEW list = new(), comment = new();
    /// <summary>The entry over its comments.</summary>
    public SceneObject comment_header = null!;
    /// <summary>The buttons that lead to news above and below the rows that are seen.</summary>
    public SceneObject top = null!, bottom = null!;

    /// <summary>The entry whose comments are shown.</summary>
    Entry? select_message;
    readonly NextLook others = new();
    bool isShown;
    int top_index, bottom_index;

    [Record]
    public class VIEW
    {
        public SceneObject main = null!;
        public ReuseGrid grid = null!;
        public UIMessageField input = null!;
    }

    /// <summary>The owner of the book.</summary>
    public static string Target => Own ? GameSparksHelpers.GetPlayerID() : GameSparksVisit.data.id;

    static bool Own => SceneTown.owner;
    static GameSparksGuestBook Book => Services.guest_book;
    static FirebaseTranslateText Translator => FirebaseTranslateText.Instance;

    TypedList<Entry> Entries => field ??= new(list.grid, PaintEntry)
    {
        Order = all => all.OrderByDescending(entry => entry.message.time),
    };

    TypedList<Line> Comments => field ??= new(comment.grid, (row, line) => Paint(row, line))
    {
        Order = all => all.Reverse().OrderByDescending(line => line.time),
    };

    public bool GetIsCommentView() => select_message != null;

    Line LineOf(SceneObject row) => GetIsCommentView() ? Comments.ItemOf(row) : Entries.ItemOf(row).message;

    protected override void Start()
    {
        GameEvent.onProfileManagerUpdate.Select(_ => 0)
            .Merge(GameEvent.Receive(GameEvent.BEHAVIOUR.TRANSLATED_TEXT).Select(_ => 0))
            .Where(_ => Object.ActiveInTree).Subscribe(_ => Repaint()).AddTo(this);
        GameEvent.Receive(GameEvent.BEHAVIOUR.GUEST_BOOK_NEW_NOTICE_CHECK).Where(_ => Own && Book.IsMeNew)
            .Subscribe(_ => others.Hurry()).AddTo(this);
        list.grid.Scroll.Moved += ShowJumps;
    }

    public override void Open()
    {
        long now = TimeControl.Now;
        isShown = false;
        ShowList();
        if (now < time && Own && !Book.IsMeNew || !Book.IsWait())
        {
            OpenEvent();
            return;
        }
        if (Entries.Items.Count == 0) Entries.Await();
        Book.Reload(Target, () =>
        {
            time = now + KeptFor;
            if (Object.ActiveInTree) OpenEvent();
        }, () =>
        {
            SocialService.Say("862 This does not work right now.");
            if (Entries.Items.Count > 0) return;
            Entries.SayWhyEmpty(SocialService.Unreachable);
            Entries.Refresh();
        });
    }

    void OpenEvent()
    {
        isShown = true;
        others.Note();
        Entries.SayWhyEmpty("guestbook.none");
        ShowList();
        list.input.Text = "";
        NoteSeen();
    }

    static void NoteSeen()
    {
        if (Own && Book.me.Exists(entry => entry.message.isNew)) Book.NEW_CLEAR_GUESTBOOK("");
    }

    /// <summary>Others write and remove lines while he reads.</summary>
    void Renewed()
    {
        if (!Object.ActiveInTree) return;
        isShown = true;
        Entries.SayWhyEmpty("guestbook.none");
        if (select_message is { } opened)
        {
            select_message = Book.BookOf(Target).Find(entry => entry.message.id == opened.message.id);
            if (select_message == null) LeaveComments();
        }
        Repaint();
        ShowJumps();
    }

    void ShowList()
    {
        LeaveComments();
        Entries.Show(Book.BookOf(Target));
        ShowJumps();
    }

    public override void Close()
    {
        LeaveComments();
        OnEditClose();
        auto_write.OnCloseAutoWrite();
        if (!Own) return;
        foreach (var entry in Book.me) entry.message.isNew = false;
        GameSparksGuestBook.Recount();
    }

    public override bool ESC()
    {
        if (edit.main.Active) OnEditClose();
        else if (auto_write.IsOpen) auto_write.OnCloseAutoWrite();
        else if (GetIsCommentView()) OnCommentBack();
        else return true;
        return false;
    }

    protected override void Update()
    {
        if (others.TakeTurn(Book)) Book.Renew(Target, select_message?.message.id, Renewed);
        int count = Entries.Items.Count;
        if (isShown && count > 1 && list.main.Active && Book.IsWait() && list.grid.Live.ContainsKey(count - 1))
            LoadNextPage();
    }

    // A page that fails to come is not asked for again in every frame, but after the next look at the book.
    void LoadNextPage()
    {
        if (Book.IsLast(Target)) return;
        isShown = false;
        Book.LOAD_GUESTBOOK(Target, () =>
        {
            isShown = true;
            Entries.Update(Book.BookOf(Target));
            ShowJumps();
            NoteSeen();
        });
    }

    void Repaint()
    {
        if (!GetIsCommentView()) Entries.Update(Book.BookOf(Target));
        else
        {
            PaintOpened();
            Comments.Update(select_message!.comments);
        }
    }

    void PaintOpened() => PaintWords(comment_header.GetWidgetHelper(), select_message!.message, select_message.message.GetMessage());

    static void PaintEntry(UIWidgetHelper row, Entry entry) => Paint(row, entry.message)
        .SetText("txt_comment",
            entry.comments.Count == 0 ? Localization.Get("560 Write a comment") : Localization.Format("561 Comments: {0}", entry.comments.Count))
        .SetActive("img_new_comment", Own && entry.HasNewComment());

    static UIWidgetHelper Paint(UIWidgetHelper row, Line line)
    {
        bool mine = line.IsMine(), byOwner = line.info.player_id == User.current.info.player_id;
        bool translating = Translator.HasData(line.Wording) && !Translator.IsSuccess(line.Wording), translated = Translator.IsShow(line.Wording);
        return PaintWords(row, line, line.IsMacro() ? line.GetMessage() : Translator.GetString(line.Wording, line.GetMessage()))
            .SetActive("img_translate", !translating).SetActive("img_translating", translating)
            .SetImageColor("img_translate", translated ? Translated : Color.White)
            .SetActive("img_visit", !mine && !byOwner).SetActive("img_edit", mine && !line.IsMacro())
            .SetActive("img_delete", mine || Own).SetActive("img_report", Own && !mine).SetActive("img_clip", mine)
            .SetActive("img_new", Own && line.isNew);
    }

    static UIWidgetHelper PaintWords(UIWidgetHelper row, Line line, string words)
    {
        long written = (line.edit_time > 0 ? line.edit_time : line.time) / TimeSpan.MillisecondsPerSecond;
        return row.SetPhoto("tex_profile", line.info).SetText("txt_name", line.info.Name).SetText("txt_desc", words)
            .SetText("txt_time", OtherPlayer.Ago("544 {0} ago", written))
            .SetImageColor("img_background", line.IsMine() ? OwnLine : Color.White);
    }

    public void OnCommentOpen(SceneObject row)
    {
        var entry = select_message = Entries.ItemOf(row);
        if (Own && entry.HasNewComment()) Book.NEW_CLEAR_GUESTBOOK(entry.message.id);
        list.main.Active = false;
        comment.main.Active = true;
        comment.input.Text = "";
        PaintOpened();
        Comments.Show(entry.comments);
    }

    public void OnCommentBack()
    {
        LeaveComments();
        Repaint();
        ShowJumps();
        NoteSeen();
    }

    void LeaveComments()
    {
        var entry = select_message;
        select_message = null;
        comment.main.Active = false;
        list.main.Active = true;
        if (!Own || entry?.HasNewComment() != true) return;
        entry.ClearNewComment();
        GameSparksGuestBook.Recount();
    }

    void ShowJumps()
    {
        var entries = Entries.Items;
        var view = list.grid.Scroll.Panel;
        float scrolled = Math.Abs(view.ClipOffset.Y), row = list.grid.Cell.Y;
        int first = (int)(scrolled / row), last = (int)((scrolled + view.Height) / row);
        top_index = bottom_index = -1;
        for (int i = 0; Own && i < entries.Count && bottom_index < 0; i++)
        {
            if (!entries[i].HasNews()) continue;
            if (i < first) top_index = i;
            else if (i > last) bottom_index = i;
        }
        top.Active = top_index >= 0;
        bottom.Active = bottom_index >= 0 || Own && Book.IsBottomHasNew && entries.Count > 0;
    }

    public void OnNewNoticeUpSelect() => JumpTo(top_index, place: 0);

    /// <summary>The end of the list brings the next page.</summary>
    public void OnNewNoticeDownSelect() => JumpTo(bottom_index >= 0 ? bottom_index : Entries.Items.Count - 1, place: 1);

    void JumpTo(int index, float place)
    {
        list.grid.ShowAt(list.grid.OffsetOf(index, place));
        ShowJumps();
    }

    static string PlainText(Line line) => line.GetMessage().Replace(@"\n", "");

    public void CopyMessage(SceneObject row)
    {
        if (PlainText(LineOf(row)) is { Length: > 0 } text) UIPopupMyPage.Copy(text, "797 Copied.");
    }

    public void OnTranslateMessage(SceneObject row)
    {
        var line = LineOf(row);
        if (PlainText(line) == "") return;
        Translator.Toggle(line.Wording, PlainText(line));
        Repaint();
    }

    public void OnVisit(SceneObject row) => Services.visit.VISIT_TOWN(LineOf(row).info.player_id);

    public void OnReport(SceneObject row)
    {
        var writer = LineOf(row).info;
        var page = mypage.Object;
        var source = GetIsCommentView()
            ? UIPopupUserReportMessageSelect.TYPE.GUEST_BOOK_REPLY : UIPopupUserReportMessageSelect.TYPE.GUEST_BOOK;
        page.Active = false;
        UIPopupRoot.Activate<UIPopupUserReportMessageSelect>(UIPopupUserReportMessageSelect.Layout)!
            .SetType((int)source).SetInfo(writer.Name, writer.player_id).SetGuestBookReply(select_message)
            .Open().SetCloseAction(() => page.Active = true);
    }
}
