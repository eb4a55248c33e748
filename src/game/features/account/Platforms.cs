using AzureClient;
using Engine;

namespace SignIns
{
    /// <summary>One kind of pass, and whether the player has signed in with it. Our own back end issues them all.</summary>
    public abstract class PlatformBase : Component
    {
        /// <summary>Under this the pass stands among an account's external ids.</summary>
        public abstract string Tag { get; }
        public string Title => Localization.Get("pass." + Tag);

        /// <summary>The ticket of the last sign-in; it lasts an hour.</summary>
        public string Token { get; private set; } = "";
        public string UserName { get; private set; } = "";
        public string UserId { get; private set; } = "";
        /// <summary>Why the last sign-in failed; empty when it did not.</summary>
        public string Error { get; private set; } = "";
        /// <summary>What proves the sign-in, as this kind of pass words it.</summary>
        public virtual AZRequestData Ticket => new AZRequestData().AddString("token", Token);
        public bool IsInitialized { get; private set; }
        public bool IsAuthenticating { get; private set; }

        public virtual bool IsLoggedIn => Token != "";
        public bool IsLinked => Auth.ContainsExternalIDs(Tag);

        /// <summary>Hears how each sign-in has ended, whoever began it.</summary>
        public event Action<bool>? SignInComplete;

        protected static GameSparksAuth Auth => GameSparksContents.Instance.auth;

        protected override void Start() => IsInitialized = true;

        /// <summary>Asks the player for name and phrase.</summary>
        public virtual void Authenticate(Action<bool>? done = null)
        {
            IsAuthenticating = true;
            UIPopupPass.Ask(this, pass =>
            {
                IsAuthenticating = false;
                Error = pass == null ? "cancel" : "";
                Token = pass?.Token ?? "";
                UserName = pass?.Name ?? "";
                UserId = pass?.Id ?? "";
                SignInComplete?.Invoke(pass != null);
                done?.Invoke(pass != null);
            });
        }

        public void SignOut() => Token = "";

        /// <summary>Links the pass, or opens the island that has it.</summary>
        /// <param name="errorOnSwitch">An island is not left for another: the reply describes that one instead.</param>
        public abstract void Connect(bool errorOnSwitch, Action<AuthenticationResponse> answered);

        protected static void Send<T>(T request, bool errorOnSwitch, Action<AuthenticationResponse> answered)
            where T : ConnectRequest<T> => request
            .SetDoNotCreateNewPlayer(true).SetDoNotLinkToCurrentPlayer(false).SetSwitchIfPossible(false)
            .SetErrorOnSwitch(errorOnSwitch).SetSegments(Auth.MakeSegments())
            .Send(answered, NetworkHelper.Patience);
    }
}

public class PlatformGooglePlay : SignIns.PlatformBase
{
    public override string Tag => "GY";
    public override AZRequestData Ticket => new AZRequestData().AddString("displayName", UserName).AddString("code", Token);

    public override void Connect(bool errorOnSwitch, Action<AuthenticationResponse> answered) =>
        Send(new GooglePlayConnectRequest().SetCode(Token).SetDisplayName(UserName), errorOnSwitch, answered);
}

/// <summary>No screen offers this pass.</summary>
public class PlatformGameCenter : SignIns.PlatformBase
{
    public override string Tag => "GC";
    public override AZRequestData Ticket =>
        new AZRequestData().AddString("displayName", UserName).AddString("externalPlayerId", UserId).AddString("signature", Token);

    public override void Connect(bool errorOnSwitch, Action<AuthenticationResponse> answered) => Send(
        new GameCenterConnectRequest().SetSignature(Token).SetExternalPlayerId(UserId).SetDisplayName(UserName),
        errorOnSwitch, answered);
}

/// <summary>No screen offers this one either.</summary>
public class PlatformApple : SignIns.PlatformBase
{
    public override string Tag => "AP";

    public override void Connect(bool errorOnSwitch, Action<AuthenticationResponse> answered) =>
        Send(new SignInWithAppleConnectRequest().SetAuthorizationCode(Token), errorOnSwitch, answered);
}

/// <summary>A developer's machine, which needs no sign-in: it connects as the device that it is.</summary>
public class PlatformEditor : SignIns.PlatformBase
{
    public override string Tag => "PF";
    public override bool IsLoggedIn => true;

    public override void Authenticate(Action<bool>? done = null) => done?.Invoke(true);

    public override void Connect(bool errorOnSwitch, Action<AuthenticationResponse> answered) =>
        new DeviceAuthenticationRequest().SetDisplayName(USER.User.me.info.Name).SetSegments(Auth.MakeSegments())
            .Send(answered, NetworkHelper.Patience);
}

public class PlatformManager : Singleton<PlatformManager>
{
    public PlatformEditor editor = null!;
    public PlatformGooglePlay google_play = null!;
    public PlatformGameCenter game_center = null!;
    public PlatformApple apple = null!;

    public SignIns.PlatformBase current => google_play;
}
