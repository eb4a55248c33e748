using AzureClient;
using Engine;
using Platform = SignIns.PlatformBase;

/// <summary>
/// The oldest way to sign in: a component that connects whenever its pass has been signed in with, and announces the
/// player's id. No scene holds one.
/// </summary>
public abstract class LoginBase : Component
{
    public enum LoginType { LOGIN_DEVICE, LOGIN_GOOGLE, LOGIN_GAMECENTER, LOGIN_FACEBOOK }

    /// <summary>Hears the end of every attempt.</summary>
    public static Action? logincomplete;

    /// <summary>The last good reply.</summary>
    public AuthenticationResponse? data { get; private set; }
    public bool IsProceeding { get; private set; }
    public bool IsDone { get; private set; }

    protected abstract Platform Platform { get; }

    public static LoginType GetSocialLoginType() =>
        Preferences.Has(GameSparksAuth.STRING_LINKED_ID) ? LoginType.LOGIN_FACEBOOK : LoginType.LOGIN_GOOGLE;

    public static void RequstAccountDetail() => new AccountDetailsRequest().Send(reply =>
    {
        if (reply.ExternalIds?.GetString("FB") is { } id) USER.User.me.info.player_linked_id = id;
    });

    protected override void Start() => Platform.SignInComplete += SignedIn;
    protected override void OnDestroy() => Platform.SignInComplete -= SignedIn;

    public void Execute()
    {
        if (Platform.IsLoggedIn) RequestSocialConnect();
        else Platform.Authenticate();
    }

    void SignedIn(bool success) => (success ? RequestSocialConnect : logincomplete)?.Invoke();

    public void RequestSocialConnect()
    {
        if (IsProceeding || !Platform.IsLoggedIn) return;
        IsDone = false;
        IsProceeding = true;
        // A town may be running, whose record must not be saved into another island.
        Platform.Connect(errorOnSwitch: true, Connected);
    }

    void Connected(AuthenticationResponse reply)
    {
        IsProceeding = false;
        IsDone = true;
        data = reply.HasErrors ? null : reply;
        if (data?.UserId is { } id)
        {
            GameSparksEvent.onGameSparksLogin.OnNext(id);
            FirebaseManager.Instance.FirebaseID = id;
            RequstAccountDetail();
        }
        else
        {
            Platform.SignOut();
            Alerts.Show(Localization.Get("844 Connection failed"), Localization.Get("845 Please try again shortly."), null, Localization.Get("3 OK"));
        }
        logincomplete?.Invoke();
    }
}

public class LoginFacebook : LoginBase
{
    protected override Platform Platform => FacebookManager.Instance;
}

public class LoginGoogle : LoginBase
{
    protected override Platform Platform => PlatformManager.Instance.google_play;
}

public class LoginGameCenter : LoginBase
{
    protected override Platform Platform => PlatformManager.Instance.game_center;
}

public class LoginGuest : LoginBase
{
    protected override Platform Platform => PlatformManager.Instance.editor;
}
