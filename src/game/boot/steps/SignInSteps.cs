using System.Collections;
using AzureClient;
using Engine;

/// <summary>Waits for the client of the back end and for the tables.</summary>
public class NetEventConnect : NetEventBase
{
    public override STATE DoUpdate() => AZ.Platform != null && AZ.Available && SceneLoader.pre_load_complete ? STATE.SUCCESS : STATE.CONTINUE;
}

/// <summary>On a machine without an account, waits for the player to choose how to sign in. Playing as a guest is the one way on offer.</summary>
public class NetEventLoginPlayfab : NetEventBase
{
    /// <summary>The preference that holds this machine's account.</summary>
    public const string Account = "playfab.id";

    /// <summary>A round that fails later does not ask again.</summary>
    bool chosen;

    public override void Enter()
    {
        base.Enter();
        chosen |= Preferences.Text(Account) != "";
        if (chosen) return;
        UISplashPanels.Instance.onLoginGuest = OnLoginGuest;
        UISplashPanels.Instance.Login();
    }

    public void OnLoginGuest() => chosen = true;

    public override STATE DoUpdate() => chosen ? STATE.SUCCESS : STATE.CONTINUE;

    public override void Exit()
    {
        base.Exit();
        UISplashPanels.Instance.onLoginGuest = null;
        UISplashPanels.Instance.Default();
    }
}

/// <summary>Opens a session with the back end, which knows the player by the secret of this installation.</summary>
public class NetEventAuthenticCheck : NetEventBase
{
    const string PlayerId = "azure.playerId";

    public static AZRequestData ExternalIDs => new AZRequestData().AddString("PF", Preferences.Text(NetEventLoginPlayfab.Account));

    /// <summary>The player knows that his island is gone, and is not told again.</summary>
    public static void ForgetPlayer() => Preferences.Delete(PlayerId);

    public static void TakePlayerId(AZData reply)
    {
        if (reply.GetString("playerID") is { } id) Preferences.Set(PlayerId, Auth.token = id);
    }

    public override void Enter()
    {
        base.Enter();
        Auth.token = Preferences.Text(PlayerId);
        Ask(GameSparksHelpers.Request("AUTHENTIC_CHECK").SetEventAttribute("deviceUniqueIdentifier", PlatformBase.InstallationId)
            .SetEventAttribute("appVersion", Device.Version).SetEventAttribute("externalIDs", ExternalIDs), Take);
    }

    void Take(AZData reply)
    {
        if (!reply.GetBooleanOrDefault("isConnectable")) TellAndQuit(451, Localization.Get("boot.outdated"));
        else if (Auth.token != "" && reply.GetString("playerID") == "") AskToBeginAnew(() => SignedIn(reply));
        else SignedIn(reply);
    }

    static void AskToBeginAnew(Action begin) => Alerts.Show(
        Localization.Get("save.title"), Localization.Get("boot.unknown_island"),
        button => (button == 0 ? begin : Window.Close)(), Localization.Get("boot.new_island"), Localization.Get("boot.quit"));

    void SignedIn(AZData reply)
    {
        TakePlayerId(reply);
        Auth.external_Ids = reply.GetObject("externalIDs");
        if (Auth.GetExternalIDs("PF") is { } account) Preferences.Set(NetEventLoginPlayfab.Account, account);
        PlatformBase.BackUpLogin();
        Succeed();
    }
}

/// <summary>Signs in to this machine's account. The first time, it makes one and tells the back end of it.</summary>
public class NetEventLoginAfterCheck : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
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
