using Engine;
using USER;

namespace TOWN;

/// <summary>Asks what the player wants to be called. A player who has no name yet cannot leave without one.</summary>
public class UIPopupNameSetting : UIPopup
{
    const int Shortest = 2, Longest = 10;

    public InputField input = null!;

    static bool HasName => User.me.info.Name != "" && !User.me.NameIsBanned;

    public override void Open()
    {
        input.Text = HasName ? User.me.info.Name : "";
        Widgets.SetActive("btn_close", HasName);
        OnTyped();
        Begin();
        input.Focus();
        input.MarkAll();
    }

    public override void Esc()
    {
        if (HasName) Close();
    }

    public void OnTyped() => Widgets.SetText("txt_refusal", "").SetActive("txt_rule", true);

    public void OnNameSetting()
    {
        string name = input.Text.Trim();
        if (name.Length is < Shortest or > Longest) Refuse(name.Length < Shortest ? "338" : "337");
        else if (name.AsSpan().ContainsAny('[', ']')) Refuse("name.brackets");
        else if (HasName && name == User.me.info.Name) Close();
        else if (!SlangFilter.IsContainWithToastMessage(name, false))
            UIPopupMessageSystem.Set(Localization.Get(8), null, Localization.Format("9", $"'{name}'"),
                UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () => GameSparksContents.Instance.auth.NicknameChange(name, () => Take(name)));
    }

    void Refuse(string textKey)
    {
        Widgets.SetText("txt_refusal", Localization.Get(textKey)).SetActive("txt_rule", false);
        input.Focus();
    }

    void Take(string name)
    {
        (User.me.info.Name, User.me.NameIsBanned) = (name, false);
        GameEvent.Publish(GameEvent.BEHAVIOUR.NAME_TYPING, count: 1);
        Close();
        UIToast.Message(Localization.Format("name.done", name));
    }
}
