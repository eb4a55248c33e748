using Engine;
using TOWN;

/// <summary>One text with OK, or with OK and Cancel. OK sends a message to an object, or runs an action.</summary>
public class UIPopupMessage : UIPopupBase
{
    Action? onOk;
    TypingPause _typing;

    public static void Set(string text, SceneObject? receiver = null, string method = "", bool okcancel = false) =>
        UIPopupRoot.Activate<UIPopupMessage>("message")?.Open(text, receiver, method, okcancel);

    public void Open(string text, SceneObject? receiver, string method, bool okcancel) =>
        Open(text, receiver != null ? () => receiver.Send(method) : null, okcancel);

    public void Open(string text, Action? onOK, bool okcancel) => Open(Localization.Get("common.notice"), text, onOK, okcancel);

    public void Open(string title, string desc, Action? onOK, bool okcancel)
    {
        Object.Active = true;
        Widgets.SetText("txt_title", title).SetText("txt_desc", desc).SetActive("btn_cancel", okcancel);
        onOk = onOK;
        _typing.Begin();
        Get<UIPopupGameEventMessage>()?.Clear();
    }

    public void OnOk()
    {
        var answer = onOk;
        Close();
        answer?.Invoke();
    }

    public override void Esc() => Close();

    public void Close()
    {
        Object.Active = false;
        _typing.End();
    }

    protected override void OnDisable() => onOk = null;
}
