using System.Collections;
using AzureClient;
using Engine;

/// <summary>Waits for the client of the back end and for the tables.</summary>
public class NetEventConnect : NetEventBase
{
    public override STATE DoUpdate() => AZ.Platform != null && AZ.Available && SceneLoader.pre_load_complete ? STATE.SUCCESS : STATE.CONTINUE;
}

/// <summary>Opens a session with the back end, which knows the player by the secret of this installation.</summary>
public class NetEventAuthenticCheck : NetEventBase
{
    public const string PlayerId = "azure.playerId";

    public static AZRequestData ExternalIDs => new AZRequestData().AddString("PF", Preferences.Text(NetEventLoginPlayfab.Account));

    /// <summary>Names the player whose marks are in use. The names of what is laid aside begin with the other, and with its player.</summary>
    const string Marked = "marks.of", Aside = "marks.aside.";

    /// <summary>What a machine keeps whichever island it shows: its account, how the game looks and runs there, and which pictures its files hold.</summary>
    static readonly string[] Lasting =
    [
        PlayerId, Marked, Aside, NetEventLoginPlayfab.Account, "account.", "Language", USER.Option.Instance.key, "window.", "clock.", "developer.",
        "PHOTO_EVENT_ID_", "PHOTO_EVENT_VER_", "town_event_facebook_notice_", "town_notice_notices_",
        .. Waiting,
    ];

    /// <summary>Of earlier versions, with the player's id behind it: another island's wait here for him.</summary>
    static string[] Waiting => ["unsent_shards_", "clan_scrolls."];

    /// <summary>For an island that is gone for good.</summary>
    public static void ForgetMarks() => Preferences.DeleteAll(except: name => name.StartsWith(Aside) || Waiting.Any(name.StartsWith));

    public static void TakePlayerId(AZData reply)
    {
        if (reply.GetString("playerID") is not { } id) return;
        // Earlier versions did not note whose the marks are: they belong to the last who was signed in.
        if (!Preferences.Has(Marked)) Preferences.Set(Marked, Preferences.Text(PlayerId));
        Preferences.Set(PlayerId, Auth.token = id);
        if (id != "" && id != Preferences.Text(Marked)) TakeUpMarks(id);
    }

    /// <summary>The marks of one island would keep gifts from another, or bring it some. They wait until the player is back there.</summary>
    static void TakeUpMarks(string id)
    {
        string last = Preferences.Text(Marked), own = $"{Aside}{id}.";
        Preferences.Rename(name =>
            name.StartsWith(own) ? name[own.Length..]
            : last == "" || Lasting.Any(name.StartsWith) ? name
            : $"{Aside}{last}.{name}");
        Preferences.Set(Marked, id);
    }

    public override void Enter()
    {
        base.Enter();
        Auth.token = Preferences.Text(PlayerId);
        Ask(GameSparksHelpers.Request("AUTHENTIC_CHECK").SetEventAttribute("deviceUniqueIdentifier", PlatformBase.InstallationId)
            .SetEventAttribute("appVersion", Device.Version).SetEventAttribute("externalIDs", ExternalIDs), Take, GiveWay);
    }

    /// <summary>While the machine slept, another island may have come in the place of the one that this game had open: nobody can sign in to that.</summary>
    bool GiveWay(LogEventResponse reply)
    {
        if (UserHelper.GetID() == "" || reply.ErrorWord() != "denied") return false;
        Terminate();
        return true;
    }

    void Take(AZData reply)
    {
        // During a long pause, a pass may have taken the island to another machine.
        string shown = UserHelper.GetID();
        if (shown != "" && shown != reply.GetString("playerID"))
        {
            GameEvent.Publish(GameEvent.BEHAVIOUR.SWITCH_USER, count: 1);
            NetEventLoadUser.LeaveIsland();
        }
        if (!reply.GetBooleanOrDefault("isConnectable")) TellAndQuit("451 Notice", Localization.Get("boot.outdated"));
        else if (reply.GetString("playerID") != "") SignedIn(reply);
        else if (NetEventLoginPlayfab.Pending != null) OpenIslandOf(NetEventLoginPlayfab.Pending, reply);
        else if (Auth.token != "") AskToBeginAnew(() => SignedIn(reply));
        else SignedIn(reply);
    }

    /// <summary>With a pass that has no island yet, the player begins a new one.</summary>
    void OpenIslandOf(SignIns.PlatformBase pass, AZData check) => pass.Connect(errorOnSwitch: true, reply =>
    {
        if (IsUnheard(reply)) Fail("boot.unreachable");
        else if (reply.HasErrors) SignInAnew();
        else if (reply.UserId == "") SignedIn(check);
        else SignedIn(new AZRequestData().AddString("playerID", reply.UserId)
            .AddObject("externalIDs", reply.ScriptData?.GetObject("externalIds") ?? new()));
    });

    /// <summary>The next round asks again, with the same ticket.</summary>
    internal static bool IsUnheard(AuthenticationResponse reply) => reply.ErrorWord() == "timeout";

    void SignInAnew()
    {
        NetEventLoginPlayfab.AskAgain();
        Fail("boot.refused");
    }

    void AskToBeginAnew(Action begin) => Alerts.Show(
        Localization.Get("save.title"), Localization.Get("boot.unknown_island"),
        button =>
        {
            if (button == 0)
            {
                begin();
                return;
            }
            NetEventLoginPlayfab.AskAgain();
            BeginAgain();
        },
        Localization.Get("boot.new_island"), Localization.Get("pass.sign_in"));

    void SignedIn(AZData reply)
    {
        TakePlayerId(reply);
        Auth.external_Ids = reply.GetObject("externalIDs");
        if (Auth.GetExternalIDs("PF") is { } account) Preferences.Set(NetEventLoginPlayfab.Account, account);
        PlatformBase.BackUpLogin();
        LogEvent.Send("Login");
        Succeed();
    }
}

/// <summary>Signs in to this machine's account. The first time, it makes one and tells the back end of it.</summary>
public class NetEventLoginAfterCheck : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        // The account is remembered only after the link, so that a start that ends in between asks for the pass again.
        var pass = NetEventLoginPlayfab.Pending;
        if (pass != null) pass.Connect(errorOnSwitch: true, reply => Linked(pass, reply));
        else StartRoutine(LoginWithCustomID());
    }

    void Linked(SignIns.PlatformBase pass, AuthenticationResponse reply)
    {
        if (NetEventAuthenticCheck.IsUnheard(reply))
        {
            Fail("boot.unreachable");
            return;
        }
        if (!reply.HasErrors) Auth.user_name = pass.UserName;
        pass.SignOut();
        NetEventLoginPlayfab.Pending = null;
        if (!reply.HasErrors) Auth.external_Ids = reply.ScriptData?.GetObject("externalIds");
        else if (reply.SwitchSummary != null)
            Alerts.Show(pass.Title, Localization.Get("pass.other_island"), null, Localization.Get("3 OK"));
        else
        {
            NetEventLoginPlayfab.AskAgain();
            Fail("boot.refused");
            return;
        }
        StartRoutine(LoginWithCustomID());
    }

    IEnumerator LoginWithCustomID()
    {
        string known = Preferences.Text(NetEventLoginPlayfab.Account);
        var login = SignIn.Login(known != "" ? known : Dice.Secret());
        yield return login;
        if (known != "") Succeed();
        // A drawn id that has an account already is somebody else's.
        else yield return login.Result.NewlyCreated ? LinkCustomID(login.Result.PlayFabId) : LoginWithCustomID();
    }

    IEnumerator LinkCustomID(string playfabID)
    {
        var link = SignIn.Link(playfabID);
        yield return link;
        if (link.Result) UpdateExternalIDs(playfabID);
        else Fail("boot.refused");
    }

    void UpdateExternalIDs(string account)
    {
        var ids = new AZRequestData((Auth.external_Ids ?? new()).BaseData).AddString("PF", account);
        Ask(GameSparksHelpers.Request("AUTHENTIC_UPDATE").SetEventAttribute("externalIDs", ids), reply =>
        {
            Preferences.Set(NetEventLoginPlayfab.Account, account);
            Auth.external_Ids = reply.GetObject("externalIDs");
            Succeed();
        });
    }
}
