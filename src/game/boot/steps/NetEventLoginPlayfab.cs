using Engine;
using Platform = SignIns.PlatformBase;

/// <summary>On a machine without an account, waits for the player to choose how to sign in, and runs that step.</summary>
public class NetEventLoginPlayfab : NetEventBase
{
    /// <summary>The preference that holds this machine's account.</summary>
    public const string Account = "playfab.id";

    /// <summary>The pass that was signed in with, until the later steps have opened its island or linked it.</summary>
    public static Platform? Pending;

    /// <summary>A round that fails later does not ask again.</summary>
    static bool chosen;

    static NetEventLoginPlayfab() => World.Emptied += static () =>
    {
        Pending = null;
        chosen = false;
    };

    public NetEventBase guest = null!, googleplay = null!, facebook = null!;
    /// <summary>The title has no buttons for these.</summary>
    public NetEventBase? gamecenter, signinwithapple;

    NetEventBase? current;

    static UISplashPanels Panels => UISplashPanels.Instance;

    /// <summary>The next round shows the buttons again.</summary>
    public static void AskAgain()
    {
        Pending = null;
        chosen = false;
        Preferences.Delete(Account);
    }

    public override void Enter()
    {
        base.Enter();
        if (chosen || Preferences.Text(Account) != "") Succeed();
        else if (TakeLegacyId()) SelectPlatform(guest);
        else Offer();
    }

    /// <summary>An early version kept the player's id under other names. Such a player is not asked how to sign in.</summary>
    protected virtual bool TakeLegacyId()
    {
        string[] keys = ["gamesparks.userid", "gamesparks.authtoken"];
        string? id = keys.Select(key => Preferences.Text(key)).FirstOrDefault(text => text is not ("" or "0"));
        if (id == null) return false;
        foreach (string key in keys) Preferences.Delete(key);
        Preferences.Set(NetEventAuthenticCheck.PlayerId, Auth.token = id);
        return true;
    }

    void Offer()
    {
        Panels.onLoginGuest = OnLoginGuest;
        Panels.onLoginGooglePlay = () => SelectPlatform(googleplay);
        Panels.onLoginFacebook = () => SelectPlatform(facebook);
        if (gamecenter != null) Panels.onLoginGameCenter = () => SelectPlatform(gamecenter);
        if (signinwithapple != null) Panels.onLoginSignInWithApple = () => SelectPlatform(signinwithapple);
        Panels.Login();
    }

    public void SelectPlatform(NetEventBase step)
    {
        Panels.Default();
        current = step;
        step.Enter();
    }

    public void OnLoginGuest()
    {
        if (AzureSettings.IsShared)
            Alerts.Show(Localization.Get("451 Notice"), Localization.Get("1334 As a guest you keep your..."), LoginGuest,
                Localization.Get("470 Agree"), Localization.Get("4 Cancel"));
        else SelectPlatform(guest);
    }

    public void LoginGuest(int index)
    {
        if (index == 0) SelectPlatform(guest);
        else Offer();
    }

    public override STATE DoUpdate()
    {
        var answer = current != null ? current.DoUpdate() : state;
        chosen |= answer == STATE.SUCCESS;
        if (answer != STATE.FAILURE) return answer;
        // To give up a sign-in is no trouble with the start: the player chooses again.
        EndCurrent();
        Offer();
        return STATE.CONTINUE;
    }

    void EndCurrent()
    {
        if (current != null) current.Exit();
        current = null;
    }

    public override void Exit()
    {
        base.Exit();
        EndCurrent();
        Panels.onLoginGuest = Panels.onLoginGooglePlay = Panels.onLoginFacebook = null;
        Panels.onLoginGameCenter = Panels.onLoginSignInWithApple = null;
        Panels.Default();
    }
}

/// <summary>Has the player sign in with a pass.</summary>
public abstract class NetEventLoginPass : NetEventBase
{
    bool moveToStore;

    protected abstract Platform Platform { get; }

    public override void Enter()
    {
        base.Enter();
        Platform.Authenticate(success =>
        {
            if (success) SignedIn();
            else GiveUp();
        });
    }

    protected virtual void SignedIn()
    {
        NetEventLoginPlayfab.Pending = Platform;
        Succeed();
    }

    protected void GiveUp() => Fail("770 Loading failed.");

    /// <summary>The answer to an alert that offers the store. The step ends when the player is back from there.</summary>
    public void OnPopupButtonSelected(int index)
    {
        moveToStore = GameSparksSocialLink.OpenStoreGooglaPlayGames(index);
        if (!moveToStore) GiveUp();
    }

    protected override void OnFocus(bool focused)
    {
        if (!focused || !moveToStore) return;
        moveToStore = false;
        GiveUp();
    }
}

public class NetEventLoginGooglePlayPlayFab : NetEventLoginPass
{
    protected override Platform Platform => PlatformManager.Instance.google_play;
}

public class NetEventLoginFacebookPlayFab : NetEventLoginPass
{
    protected override Platform Platform => FacebookManager.Instance;
}

public class NetEventLoginGamecenterPlayFab : NetEventLoginPass
{
    protected override Platform Platform => PlatformManager.Instance.game_center;
}

public class NetEventLoginSignInWithApplePlayFab : NetEventLoginPass
{
    protected override Platform Platform => PlatformManager.Instance.apple;
}

/// <summary>A guest's account is made by the later steps.</summary>
public class NetEventLoginDevicePlayFab : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        UISplashScreen.Instance.SetDesc(Localization.Get("292 Connecting"), true);
        Succeed();
    }
}
