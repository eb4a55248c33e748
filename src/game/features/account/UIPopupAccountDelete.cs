using AzureClient;
using Engine;
using USER;

/// <summary>The panel of the account page in which the player deletes his island for good.</summary>
public class UIPopupAccountDelete : Component
{
    public InputField edit = null!;
    public Label userName = null!;

    static GameSparksContents Services => GameSparksContents.Instance;

    /// <summary>A player without a name types his tag: an empty field must not be enough.</summary>
    static string Proof => User.me.info.Name != "" ? User.me.info.Name : Services.auth.private_tag;

    public void Open()
    {
        edit.Text = "";
        userName.Text = Proof;
        edit.Focus();
    }

    public void Close() => Object.Active = false;
    public void OnClose() => Close();

    public void OnOk()
    {
        if (edit.Text != Proof) UIToast.Message(Localization.Format("802 Please type {0}.", Proof));
        else if (Services.clans.IsJoinClan()) UIToast.Message(Localization.Get("2066 Leave your clan first."));
        else
        {
            Pointer.Select(null);
            NetBlock.Instance.Show(1, 0, 0);
            // A save that arrived after the deletion would be taken for a sign-in elsewhere.
            Services.save.Enabled = false;
            Ask(again: true);
        }
    }

    /// <param name="again">Once more if no answer comes. That one may have been all that was lost.</param>
    static void Ask(bool again) => GameSparksHelpers.Request("ACCOUNT_DELETE").Send(reply =>
    {
        if (again && reply.ErrorWord() == "timeout") Ask(again: false);
        else Answered(reply);
    }, NetworkHelper.Patience);

    static void Answered(LogEventResponse reply)
    {
        NetBlock.Instance.Hide();
        if (reply.HasErrors)
        {
            Services.save.Enabled = true;
            UIToast.Message(Localization.Get("net.no_answer"));
            return;
        }
        // Nobody is to be called back to this island, or thanked for coming back.
        Archive.Instance.Run = TOWN.SceneTown.done = false;
        Services.save.RemoveAllLocalStorage();
        NetEventAuthenticCheck.ForgetMarks();
        Preferences.Flush();
        LogEvent.SendAction("account_delete");
        Alerts.Show(Localization.Get("451 Notice"), Localization.Get("2065 Your account was deleted."), _ => Window.Close(),
            Localization.Get("3 OK"));
    }
}

/// <summary>Reminds a player without a pass of what he risks, and leads to the settings.</summary>
public class UIPopupSocialWarningMessage : UIPopup
{
    public void OnMove()
    {
        TOWN.SceneTown.Instance.input_update = true;
        Close();
        UIPopupRoot.Activate<TOWN.UIPopupOption3>("town_option")?.OpenAccount();
    }
}
