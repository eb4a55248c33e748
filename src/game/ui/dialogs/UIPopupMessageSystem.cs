using Engine;

namespace TOWN;

/// <summary>
/// The question or notice that every feature uses. It leaves the HUD and other popups as they are. Its cancel action runs on every way
/// out, after OK too. Enter says OK, but not to a price.
/// </summary>
public class UIPopupMessageSystem : UIPopupBase
{
    const int FrameHeight = 182, MostHeight = 660;

    public enum BUTTON_TYPE : byte { CONFIRM, CONFIRM_AND_CANCEL }

    /// <summary>Collects the parts of one message, then opens it.</summary>
    public class MessageSetter
    {
        string title = "", icon = "", desc = "";
        int btn_type;
        Action? ok, cancel;
        CostData? cost;

        public MessageSetter SetTitle(string text) => With(title = text);
        public MessageSetter SetIcon(string name) => With(icon = name);
        public MessageSetter SetDesc(string text) => With(desc = text);
        public MessageSetter SetButtonType(int type) => With(btn_type = type);
        public MessageSetter SetButtonType(BUTTON_TYPE type) => SetButtonType((int)type);
        public MessageSetter SetOnOk(Action? action) => With(ok = action);
        public MessageSetter SetOnCancel(Action? action) => With(cancel = action);
        public MessageSetter SetCostData(CostData? price) => With(cost = price);

        public SceneObject? Open() => Set(title, icon, desc, btn_type, ok, cancel, cost);

        MessageSetter With<T>(T stored) => this;
    }

    /// <summary>The rows of buttons by their type.</summary>
    public SceneObject[] type = [];
    public Widget window = null!, body = null!;

    Action? ok, cancel;
    TypingPause _typing;
    int _askedAt;
    bool _takesEnter;

    public static MessageSetter GetSetter() => new();

    public static SceneObject? Set(string title, string? icon, string desc, BUTTON_TYPE btn_type, Action? ok = null, Action? cancel = null,
        CostData? cost = null) => Set(title, icon, desc, (int)btn_type, ok, cancel, cost);

    public static SceneObject? Set(string title, string? icon, string desc, int btn_type, Action? ok = null, Action? cancel = null,
        CostData? cost = null, bool need_cancel = true)
    {
        if (UIPopupRoot.Activate<UIPopupMessageSystem>("message_system") is not { } dialog) return null;
        dialog.Open(title, icon, desc, btn_type, ok, cancel, cost, need_cancel);
        return dialog.Object;
    }

    public void Open(string title, string? icon, string desc, int btn_type, Action? ok, Action? cancel, CostData? cost, bool need_cancel)
    {
        Widgets.SetText("txt_title", title).SetText("txt_desc", desc).SetActive("btn_close", need_cancel)
            .SetActive("img_icon", !string.IsNullOrEmpty(icon)).SetAtlasImage("img_icon", icon).SetActive("wdg_cost", cost != null);
        if (cost != null) Widgets.SetAtlasImage("img_cost", AssetHelper.GetResource((int)cost.type)).SetText("txt_cost", $"{cost.count:N0}");
        for (int i = 0; i < type.Length; i++) type[i].Active = i == btn_type;
        body.Get<Flow>()!.LayoutNow();
        window.Height = Math.Min(body.Height + FrameHeight, MostHeight);
        this.ok = ok;
        this.cancel = cancel ?? this.cancel;
        // One that comes in the middle of a line would be answered by the Enter that was meant to send it.
        _takesEnter = cost == null && (Pointer.Selected == null || Input.WentDown(Key.Enter));
        _typing.Begin();
        _askedAt = Time.Frame;
    }

    // The Enter that has brought the question is no answer to it.
    protected override void Update()
    {
        if (Input.WentDown(Key.Enter) && _takesEnter && Time.Frame > _askedAt && !Pointer.IgnoreAll) OnOk();
    }

    public void OnOk() => Leave(ok);
    public void OnCancel() => Close();
    public override void Esc() => Close();
    public void Close() => Leave(null);

    // It is shut and empty before anything runs: an answer counts once, and may ask the next question.
    void Leave(Action? answer)
    {
        var after = cancel;
        Object.Active = false;
        _typing.End();
        answer?.Invoke();
        after?.Invoke();
    }

    protected override void OnDisable() => ok = cancel = null;
}
