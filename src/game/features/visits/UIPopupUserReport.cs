using AzureClient;
using Engine;
using USER;

namespace TOWN;

/// <summary>Reports a player to the operator, once a day for each reason.</summary>
public class UIPopupUserReport : UIPopupBase
{
    public const string Layout = "town_user_report";
    /// <summary>The reason of a report about a town, which cannot be changed.</summary>
    public const int AboutTown = 2;

    const int PauseSeconds = 30, Accepted = 0, AcceptedBefore = 1, Failed = -1;

    /// <summary>The texts of the reasons.</summary>
    static readonly string[] desc = ["1372 Bad language", "1373 Spam", "1374 Unsuitable town"];

    /// <summary>The list of reasons.</summary>
    public UIRepeater select = null!;

    /// <summary>When a player was last reported for a reason, in epoch seconds.</summary>
    readonly Dictionary<(int Reason, string Player), long> already_report = [];
    int current_state;
    string target_name = "", target_id = "";
    List<string> messages = [];
    List<long> messages_times = [];
    long next_report_time;
    bool isRequesting;
    /// <summary>Leads back, when the player closes the popup without a report.</summary>
    Action? close_action;

    static long Now => SyncTimeControl.Instance.EpochSeconds;

    public static void OpenAboutTown()
    {
        if (UIPopupRoot.Activate<UIPopupUserReport>(Layout) is not { } report) return;
        report.StateSetting(AboutTown).TargetSetting(GameSparksVisit.data.name, GameSparksVisit.data.id).Open();
    }

    public UIPopupUserReport StateSetting(int state)
    {
        current_state = state;
        return this;
    }

    public UIPopupUserReport TargetSetting(string name, string id)
    {
        target_name = name;
        target_id = id;
        return this;
    }

    public UIPopupUserReport MessageSetting(List<string> texts, List<long> times)
    {
        messages = texts;
        messages_times = times;
        return this;
    }

    /// <summary>After <see cref="Open"/>, which forgets it.</summary>
    public UIPopupUserReport CloseActionSetting(Action? action)
    {
        close_action = action;
        return this;
    }

    public UIPopupUserReport Open()
    {
        close_action = null;
        Widgets.SetActive("btn_change", current_state != AboutTown).SetActive("img_lock", current_state == AboutTown)
            .SetText("txt_target", target_name);
        OnSelectClose();
        Begin();
        return this;
    }

    public void OnSelectOpen()
    {
        select.Object.Active = true;
        select.Show(desc.Index(), (row, reason) =>
            row.SetText("txt_desc", Localization.Get(reason.Item)).Object.Name = $"{reason.Index}");
    }

    public void OnSelect(SceneObject row)
    {
        current_state = StringUtility.toInteger(row.Name, 0);
        OnSelectClose();
    }

    public void OnSelectClose()
    {
        select.Object.Active = false;
        Widgets.SetText("txt_reason", Localization.Get(desc[current_state]));
    }

    public void OnSend()
    {
        bool known = already_report.TryGetValue((current_state, target_id), out long last);
        if (known && Now < next_report_time) UIToast.Message(Localization.Get("484 Please try again shortly."));
        else if (known && last / TimeSpan.SecondsPerDay == Now / TimeSpan.SecondsPerDay) Thank();
        else Send();
    }

    void Send()
    {
        string me = GameSparksHelpers.GetPlayerID();
        var report = new AZRequestData().AddNumber("time", Now).AddString("user", User.me.info.Name)
            .AddString("user_id", me).AddString("target", target_name).AddString("target_id", target_id)
            .AddNumber("reason", current_state);
        if (messages.Count > 0) report.AddStringList("messages", messages);
        if (messages_times.Count > 0) report.AddNumberList("messages_time", messages_times);
        isRequesting = true;
        GameSparksItem.NetBlockOn(1, 1);
        new LogEventRequest().SetEventKey("REPORT").SetEventAttribute("PLAYER_ID", me)
            .SetEventAttribute("TARGET_ID", target_id).SetEventAttribute("DATA", report)
            .Send(OnReply, NetworkHelper.Patience);
    }

    void OnReply(LogEventResponse reply)
    {
        GameSparksItem.NetBlockOff();
        isRequesting = false;
        switch (reply.HasErrors ? Failed : reply.ScriptData?.GetInt("return_code") ?? Failed)
        {
            case Accepted or AcceptedBefore:
                already_report[(current_state, target_id)] = reply.ScriptData.GetLongOrDefault("time");
                Thank();
                break;
            case Failed:
                UIToast.Message(Localization.Get("862 This does not work right now."));
                break;
            default:
                Finish();
                break;
        }
    }

    void Thank()
    {
        next_report_time = Now + PauseSeconds;
        UIToast.Message(Localization.Get("1378 Report received. Thank you."));
        Finish();
    }

    void Finish()
    {
        close_action = null;
        Close();
    }

    public void Close()
    {
        MessageSetting([], []);
        End(default_page: close_action == null);
        SceneTown.BuildingLandUnselect();
    }

    public void OnClose()
    {
        Close();
        var back = close_action;
        close_action = null;
        back?.Invoke();
    }

    public override void Esc()
    {
        if (isRequesting) return;
        if (select.Object.Active) OnSelectClose();
        else OnClose();
    }
}

/// <summary>The button that reports the town which is being visited.</summary>
public class UIWidgetUserReport : Component
{
    public void OnSelect() => UIPopupUserReport.OpenAboutTown();
}
