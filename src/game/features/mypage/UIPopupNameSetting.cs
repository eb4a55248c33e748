using Engine;
using USER;

namespace TOWN;

public enum KZMGender { NONE, MALE, FEMALE }

/// <summary>Asks what the player wants to be called. A player who has no name yet cannot leave without one.</summary>
public class UIPopupNameSetting : UIPopup
{
    public enum TYPE { TUTORIAL, CHANGE }

    /// <summary>The profile picture that a player begins with, by the gender's number.</summary>
    static readonly int[] FirstPhotos = [0, 1002, 1001];

    public InputField input = null!;
    public SceneObject close_button = null!;
    /// <summary>Each is named after its gender's number.</summary>
    public Toggle[] tabs = [];

    [Runtime] public TYPE type;
    [Runtime] public KZMGender gender;

    bool MayLeave => type == TYPE.CHANGE && !User.me.NameIsBanned;

    public override void Open()
    {
        type = User.me.info.Name == "" ? TYPE.TUTORIAL : TYPE.CHANGE;
        close_button.Active = MayLeave;
        var chosen = Array.Find(tabs, tab => GenderOf(tab) == (KZMGender)User.me.info.Gender) ?? tabs[0];
        foreach (var tab in tabs) tab.Set(tab == chosen, notify: false);
        OnGender(chosen);
        Begin();
        input.Text = "";
        OnTyped();
        input.Focus();
    }

    public override void Esc()
    {
        if (MayLeave) Close();
    }

    // Whoever has clicked beside the field types on: there is no other. Not before he lets go: the question that a click on OK brings would leave
    // Enter to the field.
    protected override void Update()
    {
        if (Pointer.Selected == null && !Input.AnyHeld && Pointer.Reaches(input.Get<Engine.Widget>()!)) input.Focus();
    }

    static KZMGender GenderOf(Toggle tab) => (KZMGender)StringUtility.GetIndex(tab.Name);

    public void OnGender(Toggle toggle)
    {
        if (!toggle.Value) return;
        gender = GenderOf(toggle);
        input.Focus();      // Enter goes on confirming the name
    }

    public void OnTyped() => Widgets.SetText("txt_refusal", "").SetActive("txt_rule", true);

    public static string RemoveSpaceInNickName(string name) => TextRules.Seen(name);

    /// <summary>The key of the text that says why nobody can be called so.</summary>
    public static string? FaultOf(string name)
    {
        if (RemoveSpaceInNickName(name).Length < TextRules.ShortestName) return "338 At least 2 letters.";
        if (name.Length > TextRules.LongestName) return "337 At most 10 letters.";
        return name.AsSpan().ContainsAny('[', ']') ? "name.brackets" : TextRules.IsTaken(name) ? "name.taken" : null;
    }

    public void OnNameSetting()
    {
        string name = RemoveSpaceInNickName(input.Text);
        if (User.me.NameIsBanned && name == User.me.info.Name) Refuse("699 That is your name already.");
        else if (FaultOf(name) is { } fault) Refuse(fault);
        else if (!SlangFilter.IsContainWithToastMessage(name, false)) Confirm(name);
    }

    void Refuse(string textKey)
    {
        Widgets.SetText("txt_refusal", Localization.Get(textKey)).SetActive("txt_rule", false);
        input.Focus();
    }

    // The question must answer to the back key, also while the story has locked that.
    void Confirm(string name)
    {
        var town = SceneTown.Instance;
        bool keyWasLocked = town.tutorialEscLock, inputWasOn = town.input_update, confirmed = false;
        Temp.me.info.Name = name;
        town.tutorialEscLock = false;
        town.input_update = true;
        string question = Localization.Format("9 Use the name {0}?", $"'{name}'")
            + $"\n{Localization.Format("name.later", Figures.Number(TownGlobalSetting.Instance.town.nickname_change_cost))}";
        UIPopupMessageSystem.Set(Localization.Get("8 Your name"), null, question,
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, ok: () => confirmed = true, cancel: Answered);

        void Answered()
        {
            town.tutorialEscLock = keyWasLocked;
            town.input_update = inputWasOn;
            if (confirmed) GameSparksContents.Instance.auth.NicknameChange(name, () => Take(name));
            else input.Focus();
        }
    }

    void Take(string name)
    {
        User.me.info.Name = name;
        User.me.info.Gender = (int)gender;
        if (type == TYPE.TUTORIAL && User.me.info.Photo == 0) User.me.info.Photo = FirstPhotos[(int)gender];
        ProfileManager.Instance.Remove(User.me.info.player_id);
        User.me.NameIsBanned = false;
        GameEvent.Publish(GameEvent.BEHAVIOUR.NAME_TYPING, count: 1);
        Close();
        UIToast.Message(Localization.Format("name.done", name));
    }
}
