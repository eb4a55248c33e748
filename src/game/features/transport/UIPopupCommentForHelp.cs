using Engine;
using R3;
using USER;

/// <summary>Lets the player thank somebody who has filled a box, with a line in that player's guest book.</summary>
public class UIPopupCommentForHelp : UIPopupBase
{
    const int MESSAGE_LIMIT = 60, FirstSentence = 4001;

    public SceneObject profile = null!;
    public InputField input = null!;
    public Label message_count = null!;
    /// <summary>The ready-made sentences, and their panel.</summary>
    public Label[] macros = [];
    public SceneObject macro = null!;
    public SceneObject[] items = [];

    Info? current_info;
    /// <summary>
    /// The ready-made sentence that the text is, so that its reader gets it in their own language; else 0.
    /// </summary>
    int auto_id;

    public static void Thank(Info helper, IEnumerable<Item> goods)
    {
        if (!Acquaintance.IsClose(helper.player_id)) return;
        if (UIPopupRoot.Activate<UIPopupCommentForHelp>("town_help_comment") is not { } popup) return;
        popup.SetInfo(helper).BeginItem();
        foreach (var item in goods) popup.AddItem(item.id, item.count);
        popup.Open();
    }

    protected override void Awake() =>
        GameEvent.onProfileManagerUpdate.Where(_ => Object.Active).Subscribe(_ => RefreshProfile()).AddTo(this);

    public UIPopupCommentForHelp SetInfo(Info info)
    {
        current_info = info;
        profile.GetWidgetHelper().SetText("txt_name", info.name).SetText("txt_level", info.Rank)
            .SetTownRank("wdg_town_rank", info.TownRank);
        RefreshProfile();
        return this;
    }

    void RefreshProfile()
    {
        if (current_info != null && UserHelper.GetPhoto(current_info) is { } photo)
            profile.GetWidgetHelper().SetTexture("tex_user", photo);
    }

    public UIPopupCommentForHelp BeginItem()
    {
        foreach (var slot in items) slot.Active = false;
        return this;
    }

    public UIPopupCommentForHelp AddItem(int id, int count)
    {
        if (Array.Find(items, slot => !slot.Active) is not { } free) return this;
        free.Active = true;
        free.GetWidgetHelper().SetItemImage("img_icon", id).SetText("txt_count", Figures.Count(count));
        return this;
    }

    public void Open()
    {
        input.Text = "";
        OnInput();
        macro.Active = false;
        foreach (var row in GameDatabase.Instance.sentense)
        {
            if (macros.ElementAtOrDefault(row.id - FirstSentence) is not { } label) continue;
            label.Object.Name = $"{row.id}";
            label.Text = row.script;
        }
        Begin();
    }

    public void OnInput()
    {
        auto_id = 0;
        message_count.Text = $"{input.Length}/{MESSAGE_LIMIT}";
    }

    public void OnShowMacro() => macro.Active = !macro.Active;

    public void OnMacro(Label label)
    {
        input.Text = label.Text;
        OnInput();
        auto_id = StringUtility.GetID(label.Object.Name);
        macro.Active = false;
    }

    /// <summary>The popup keeps the words until they have arrived.</summary>
    public void OnOk()
    {
        if (TextRules.Seen(input.Text) == "") UIToast.Message(Localization.Get("916 Write a message first."));
        else if (current_info is not { } helper) Close();
        else Send(helper);
    }

    void Send(Info helper)
    {
        var book = GameSparksContents.Instance.guest_book;
        book.ADD_GUESTBOOK(helper.player_id, input.Text, auto_id, _ => Arrived(), Failed);

        static void Failed() => UIToast.Message(Localization.Get("862 This does not work right now."));

        void Arrived()
        {
            Close();
            UIToast.Message(StringUtility.ComplexFormat(Localization.Get("943 Your thanks went to {0}."), helper.name));
        }
    }

    public void Close() => EndOverPage();
    public void OnClose() => Close();

    public override void Esc()
    {
        if (macro.Active) macro.Active = false;
        else Close();
    }
}
