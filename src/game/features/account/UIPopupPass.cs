using AzureClient;
using Engine;

/// <summary>Asks for the name and the phrase of a pass, or makes a new one. It works on the title screen too.</summary>
public class UIPopupPass : UIPopupBase
{
    public record Pass(string Id, string Name, string Token);

    static readonly Dictionary<int, string> Refusals = new()
    {
        [PassAnswer.Wrong] = "pass.wrong",
        [PassAnswer.Locked] = "pass.locked",
        [PassAnswer.Taken] = "pass.taken",
        [PassAnswer.Short] = "pass.short",
    };

    public UITabs tabs = null!;
    public InputField pass_name = null!, phrase = null!, again = null!;

    Action<Pass?>? answered;
    string provider = "";
    /// <summary>The request under way. The reply to any other is dropped.</summary>
    LogEventRequest? asking;

    bool IsNew => tabs.Current == 1;

    /// <param name="answered">Runs once; with null when the player gives up.</param>
    public static void Ask(SignIns.PlatformBase platform, Action<Pass?> answered)
    {
        var dialog = UISplashScreen.Instance.main.Object.Active ? OnTitle() : UIPopupRoot.Activate<UIPopupPass>("pass_sign_in")!;
        dialog.answered = answered;
        dialog.Open(platform);
    }

    static UIPopupPass OnTitle()
    {
        var canvas = MainSceneMessageSystem.Instance.Object;
        var dialog = canvas.Children.Select(child => child.Get<UIPopupPass>()).OfType<UIPopupPass>().FirstOrDefault()
            ?? Resources.Load<SceneObject>("layouts/account/pass_sign_in")!.Copy(canvas).Get<UIPopupPass>()!;
        dialog.Get<Widget>()!.Size = UISplashScreen.Instance.main.Size;
        dialog.Object.Active = true;
        return dialog;
    }

    void Open(SignIns.PlatformBase platform)
    {
        provider = platform.Tag;
        Widgets.SetText("txt_title", platform.Title);
        pass_name.Text = "";
        StopAsking();
        tabs.onSelect = _ => ShowTab();
        tabs.Select(0);
    }

    void ShowTab()
    {
        Widgets.SetActive("wdg_again", IsNew).SetText("txt_trouble", "")
            .SetText("txt_about", Localization.Get(IsNew ? "pass.about_new" : "pass.about"))
            .SetText("txt_use", Localization.Get($"pass.{provider}_note"));
        pass_name.Focus();
    }

    public void OnNameDone() => phrase.Focus();

    public void OnPhraseDone()
    {
        if (IsNew) again.Focus();
        else OnOk();
    }

    public void OnOk()
    {
        if (asking != null) return;
        if (pass_name.Text == "" || phrase.Text == "")
        {
            Refuse("pass.empty");
            return;
        }
        if (IsNew && phrase.Text != again.Text)
        {
            Refuse("pass.differs");
            return;
        }
        string name = pass_name.Text;
        var request = asking = new LogEventRequest().SetEventKey("PASS_SIGN_IN").SetEventAttribute("provider", provider)
            .SetEventAttribute("name", name).SetEventAttribute("password", phrase.Text)
            .SetEventAttribute("create", IsNew ? 1 : 0).SetEventAttribute("deviceUniqueIdentifier", AzureClient.PlatformBase.InstallationId);
        Widgets.SetText("txt_trouble", "").SetButtonEnable("btn_ok", false);
        request.Send(reply =>
        {
            if (asking == request && this != null) Hear(reply, name);
        }, NetworkHelper.Patience);
    }

    void Hear(LogEventResponse reply, string name)
    {
        StopAsking();
        if (reply.HasErrors || reply.ScriptData is not { } data) Refuse("net.no_answer");
        else if (data.GetString("token") is { } token) Leave(new(data.GetString("id") ?? "", name, token));
        else Refuse(Refusals.GetValueOrDefault(data.GetIntOrDefault("return_code")) ?? "862 This does not work right now.");
    }

    void StopAsking()
    {
        asking = null;
        Widgets.SetButtonEnable("btn_ok", true);
    }

    void Refuse(string sentence) => Widgets.SetText("txt_trouble", Localization.Get(sentence));

    public void Close() => Leave(null);
    public void OnClose() => Close();
    public override void Esc() => Close();

    protected override void OnDisable()
    {
        phrase.Text = again.Text = "";
        asking = null;
    }

    void Leave(Pass? pass)
    {
        var tell = answered;
        answered = null;
        Object.Active = false;
        tell?.Invoke(pass);
    }
}
