using Engine;

namespace TOWN;

/// <summary>Two islands side by side, of which the player keeps one.</summary>
public class UIPopupChoiceAccount : UIPopupBase
{
    /// <summary>One card.</summary>
    [Record]
    public class USER
    {
        public SceneObject root = null!;
        [Runtime] public string player_id = "";
        [Runtime] public Action<string>? onSelect;

        public UIWidgetHelper Widgets => root.GetWidgetHelper();
    }

    public USER left = new(), right = new();

    Action? onClose;

    public static UIPopupChoiceAccount Popup() => UIPopupRoot.Activate<UIPopupChoiceAccount>("town_choice_account")!;

    public UIPopupChoiceAccount SetInfo(global::USER.Info info, bool _left) => With(_left, card =>
    {
        card.player_id = info.player_id;
        card.Widgets.SetText("txt_name", info.Name).SetText("txt_rank", $"{info.Rank}").SetText("txt_last_seen", "")
            .SetText("txt_exp", $"{info.Exp:N0}").SetText("txt_gold", $"{info.Coin:N0}")
            .SetText("txt_cash", $"{info.Cash:N0}").SetText("txt_clover", $"{info.Clover:N0}");
    });

    public UIPopupChoiceAccount SetTag(string value, bool _left) =>
        With(_left, card => card.Widgets.SetText("txt_tag", value));

    /// <param name="tick">Of universal time.</param>
    public UIPopupChoiceAccount SetLastSeen(long tick, bool _left) => With(_left, card => card.Widgets.SetText(
        "txt_last_seen", $"{TimeZoneInfo.ConvertTimeFromUtc(new DateTime(tick), Time.Zone):yyyy/MM/dd HH:mm:ss}"));

    public UIPopupChoiceAccount SetSelect(Action<string> onselect, bool _left) =>
        With(_left, card => card.onSelect = onselect);

    public UIPopupChoiceAccount SetClose(Action value)
    {
        onClose = value;
        return this;
    }

    UIPopupChoiceAccount With(bool _left, Action<USER> change)
    {
        change(_left ? left : right);
        return this;
    }

    public void Open() => Begin();
    public void OnSelectLeft() => Choose(left);
    public void OnSelectRight() => Choose(right);
    public void OnOpenFAQPage() => Addresses.Open("account_faq");
    public void Close() => Leave(null);
    public void OnClose() => Leave(onClose);
    public override void Esc() => OnClose();

    void Choose(USER card)
    {
        var chosen = card.onSelect;
        Leave(() => chosen?.Invoke(card.player_id));
    }

    void Leave(Action? answer)
    {
        onClose = null;
        left.onSelect = right.onSelect = null;
        End();
        answer?.Invoke();
    }
}

/// <summary>Has the player type an island's tag before something is done that cannot be taken back.</summary>
public class UIPopupConfirm : UIPopupBase
{
    public InputField edit = null!;

    Action? onOk, onCancel;
    string user_tag = "";

    public static UIPopupConfirm Popup() => UIPopupRoot.Activate<UIPopupConfirm>("town_confirm")!;

    public UIPopupConfirm SetTitle(string value) => With(() => Widgets.SetText("txt_title", value));
    public UIPopupConfirm SetOk(Action value) => With(() => onOk = value);
    public UIPopupConfirm SetCancel(Action value) => With(() => onCancel = value);

    public UIPopupConfirm SetSwitchMode(string value) => AskFor(value, Localization.Format("783 You are leaving this...", value));

    public UIPopupConfirm SetTransferMode(string value, string social_name) =>
        AskFor(value, Localization.Format("781 Your {0} will open this...", social_name, value));

    UIPopupConfirm AskFor(string tag, string question)
    {
        user_tag = tag;
        Widgets.SetText("txt_desc", question);
        return this;
    }

    UIPopupConfirm With(Action change)
    {
        change();
        return this;
    }

    public void Open()
    {
        edit.Text = "";
        edit.Focus();
        Begin();
    }

    public void OnOk()
    {
        if (edit.Text.Trim().Equals(user_tag, StringComparison.OrdinalIgnoreCase)) Leave(onOk);
        else UIToast.Message(Localization.Format("802 Please type {0}.", user_tag));
    }

    public void OnCancel() => Leave(onCancel);
    public void OnClose() => OnCancel();
    public void Close() => Leave(null);
    public override void Esc() => OnCancel();

    void Leave(Action? answer)
    {
        onOk = onCancel = null;
        End();
        answer?.Invoke();
    }
}
