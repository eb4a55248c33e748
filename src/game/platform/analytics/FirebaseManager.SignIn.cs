using System.Collections;
using System.Security.Cryptography;
using System.Text;
using Engine;
using R3;

public partial class FirebaseManager
{
    public const string FIREBASE_ID_STRING = "firebase_id", FIREBASE_PW_STRING = "firebase_pw";

    /// <summary>Follows the player's id in the sign-in address. No mail is ever sent there.</summary>
    public string mail_domain = "@players.sunmere.invalid";

    [Runtime] public MailSignIn? firebaseAuth;
    [Runtime] public MailSignIn.User? user;
    public readonly Subject<bool> firebaseAuthComplete = new();
    [Runtime] public bool isAuthComplete;
    [Runtime] public string firebaseAccessToken = "";

    string firebaseID = "", firebasePW = "";

    /// <summary>Is set to a player's id, and reads as the address made of it.</summary>
    [Runtime]
    public string FirebaseID
    {
        get => firebaseID;
        set
        {
            firebaseID = value + mail_domain;
            // The id is public; the password must need more than that.
            var key = Encoding.UTF8.GetBytes(AzureSettings.ApiSecret);
            firebasePW = Convert.ToHexString(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(value)));
        }
    }

    MailSignIn Auth => firebaseAuth ??= new();

    public void InitializeFirebaseManager() => CheckGooglePlayGameServices();

    /// <summary>The stand-in needs nothing that could be missing.</summary>
    public void CheckGooglePlayGameServices() => InitializeFirebase();

    public void InitializeFirebase() => AuthStateChanged();
    public void AuthStateChanged() => user = Auth.CurrentUser;

    public void GamesparkLoginComplete()
    {
        if (firebaseID != "")
        {
            ExcuteFirebaseAuthWithEmailAndPassword(isRegister: false);
            return;
        }
        AuthComplete(false);
        string failed = Localization.Get("844 Connection failed");
        Alerts.Show(failed, $"{failed}.\n{Localization.Get("845 Please try again shortly.")}", null, Localization.Get("3 OK"));
    }

    public void ExcuteFirebaseAuthWithEmailAndPassword(bool isRegister) =>
        ExecuteFirebaseAuthWithEmailAndPassword(firebaseID, firebasePW, isRegister);

    public void ExecuteFirebaseAuthWithEmailAndPassword(string email, string password, bool isRegister)
    {
        if (isRegister || Preferences.Text(FIREBASE_ID_STRING) != email)
        {
            // An address that is registered already stays as it is, and signing in tells whether the password fits.
            Auth.Register(email, password);
            SaveFirebaseEmailAndPassword(email, password);
        }
        StartRoutine(Report(Auth.WithPassword(email, password), _ => SaveFirebaseEmailAndPassword(email, password)));
    }

    public void ExecuteFirebaseAuthWithGoogle(string googleAccessToken) =>
        StartRoutine(Report(Auth.WithToken(googleAccessToken), signedIn => firebaseAccessToken = signedIn.UserId));

    public void ExecuteFirebaseAuthWithCustomToken(string token) => StartRoutine(Report(Auth.WithToken(token), null));

    IEnumerator Report(MailSignIn.User? signedIn, Action<MailSignIn.User>? succeeded)
    {
        // Callers subscribe to the outcome after they have asked.
        yield return null;
        AuthStateChanged();
        if (signedIn != null) succeeded?.Invoke(signedIn);
        AuthComplete(signedIn != null);
    }

    public void SaveFirebaseEmailAndPassword(string email, string password)
    {
        Preferences.Set(FIREBASE_ID_STRING, email);
        Secrets.Set(FIREBASE_PW_STRING, password);
    }

    public void AuthComplete(bool isSuccess)
    {
        firebaseAuthComplete.OnNext(isSuccess);
        isAuthComplete = true;
    }
}

/// <summary>Stands in for accounts by e-mail address. They live among the secrets of this machine.</summary>
public class MailSignIn
{
    public record User(string UserId, string Email);

    public User? CurrentUser { get; private set; }

    public void Register(string email, string password)
    {
        if (Secrets.Get(Key(email)) == "") Secrets.Set(Key(email), Hash(password));
    }

    /// <returns>Null when the address is unknown or the password wrong.</returns>
    public User? WithPassword(string email, string password) =>
        Secrets.Get(Key(email)) == Hash(password) ? CurrentUser = new(Hash(email), email) : null;

    /// <summary>Nobody here issues tokens, so every one is refused.</summary>
    public User? WithToken(string token) => null;

    static string Key(string email) => "mail." + email;
    static string Hash(string text) => Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(text)));
}
