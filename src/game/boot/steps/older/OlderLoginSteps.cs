using AzureClient;
using Engine;
using Platform = SignIns.PlatformBase;

// Steps that the title's chain does not hold.

/// <summary>The login step as it is used with the steps that connect at once.</summary>
public class NetEventLogin : NetEventLoginPlayfab
{
    protected override bool TakeLegacyId() => false;
}

/// <summary>Waits for the client of the back end alone.</summary>
public class NetEventGameSparksConnect : NetEventBase
{
    public override STATE DoUpdate() => AZ.Platform != null && AZ.Available ? STATE.SUCCESS : STATE.CONTINUE;
}

/// <summary>Gives a stored session some time to tell whose it is. It never fails.</summary>
public class NetEventCheckAuthenticated : NetEventBase
{
    const float Patience = 10;

    double time;

    public override void Enter()
    {
        base.Enter();
        NativeManager.Instance.ClearLocalPush();
        time = Time.Now + Patience;
        if (Preferences.Text("azure.authtoken") is "" or "0") Succeed();
    }

    public override STATE DoUpdate()
    {
        if (Time.Now >= time || AZ.Authenticated && Auth.token != "") Succeed();
        return state;
    }
}

/// <summary>Marks the place of the tables in a chain. They are read before it begins, so there is nothing to wait for.</summary>
public class NetEventDatabase : NetEventBase
{
    public override STATE DoUpdate() => STATE.SUCCESS;
}

/// <summary>Opens a session as the device, then connects at once, and takes the player's id from the reply.</summary>
public abstract class NetEventLoginConnect : NetEventLoginPass
{
    protected override void SignedIn() => PlatformManager.Instance.editor.Connect(errorOnSwitch: false, session =>
    {
        if (session.HasErrors) GiveUp();
        else Connect(session);
    });

    protected virtual void Connect(AuthenticationResponse session) => Platform.Connect(errorOnSwitch: true, Take);

    protected void Take(AuthenticationResponse reply)
    {
        if (reply.HasErrors)
        {
            UISplashScreen.Instance.SetDesc(Localization.Get("770 Loading failed."), false);
            GiveUp();
            return;
        }
        Auth.token = reply.UserId ?? "";
        // A free pass is linked once there is an island.
        if (Auth.token == "" && Platform is not PlatformEditor) base.SignedIn();
        else Succeed();
    }
}

public class NetEventLoginGooglePlay : NetEventLoginConnect
{
    protected override Platform Platform => PlatformManager.Instance.google_play;
}

public class NetEventLoginFacebook : NetEventLoginConnect
{
    protected override Platform Platform => FacebookManager.Instance;
}

public class NetEventLoginGamecenter : NetEventLoginConnect
{
    protected override Platform Platform => PlatformManager.Instance.game_center;
}

public class NetEventLoginSignInWithApple : NetEventLoginConnect
{
    protected override Platform Platform => PlatformManager.Instance.apple;
}

public class NetEventLoginDevice : NetEventLoginConnect
{
    protected override Platform Platform => PlatformManager.Instance.editor;

    protected override void Connect(AuthenticationResponse session) => Take(session);
}

/// <summary>A developer's start, with the name and phrase of a pass from his own scene.</summary>
public class NetEventLoginIDandPassword : NetEventLoginDevice
{
    public string id = "", password = "";

    protected override void Connect(AuthenticationResponse session) =>
        new AuthenticationRequest().SetUserName(id).SetPassword(password).Send(Take, NetworkHelper.Patience);
}

/// <summary>Only checks that an earlier step has signed in.</summary>
public class NetEventLoginAuthentication : NetEventBase
{
    public override void Enter()
    {
        base.Enter();
        if (AZ.Authenticated && Auth.token != "") Succeed();
        else Fail("770 Loading failed.");
    }
}

/// <summary>Holds the start until the player goes on, or has his account deleted to begin anew.</summary>
public class NetEventWait : NetEventBase
{
    public SceneObject reset = null!, connect = null!, message = null!;

    public override void Enter()
    {
        base.Enter();
        reset.Active = connect.Active = true;
        message.Active = false;
    }

    public override void Exit()
    {
        reset.Active = connect.Active = false;
        base.Exit();
    }

    public void OnConnect()
    {
        UISplashScreen.Instance.Show().SetDesc("", false);
        Succeed();
    }

    public void OnReset() => message.Active = true;

    public void OnResetOk()
    {
        message.Active = false;
        Ask(new LogEventRequest().SetEventKey("REMOVE_USER").SetEventAttribute("_auth_token", Auth.token), _ =>
        {
            USER.Archive.Reset();
            Fail("2065 Your account was deleted.");
        });
    }
}
