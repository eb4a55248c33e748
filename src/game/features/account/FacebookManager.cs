using AzureClient;
using Engine;

/// <summary>
/// The pass whose first link is rewarded. It comes with one of the game's own portraits, and knows which of the
/// player's friends have such a pass too.
/// </summary>
public class FacebookManager : SignIns.PlatformBase
{
    const string Pictures = "pass://beach/";

    public sealed record FBFriendInfo(string id, string name, string url);

    public static FacebookManager Instance { get; private set; } = null!;

    [Runtime] public bool facebook_link_rewarded;

    List<FBFriendInfo> friends = [];

    public override string Tag => "FB";
    public string FacebookID => UserId;
    public string FacebookAccessToken => Token;

    protected override void Awake() => Instance = this;

    /// <summary>Notes that the game has been opened.</summary>
    public static void Initialize() => AnalyticsJournal.Write("pass", "activate", []);

    public void RequestLogin(Action<bool>? facebookLoginComplete = null)
    {
        if (!IsLoggedIn) Authenticate(facebookLoginComplete);
    }

    public void RequestLogout() => SignOut();

    public override void Connect(bool errorOnSwitch, Action<AuthenticationResponse> answered) =>
        Send(new FacebookConnectRequest().SetAccessToken(Token), errorOnSwitch, answered);

    public IReadOnlyList<FBFriendInfo> GetFriends() => friends;

    /// <summary>After a failure the list stays as it was.</summary>
    public void LoadFriends()
    {
        if (!IsLinked) return;
        GameSparksHelpers.Request("PASS_FRIENDS").Send(reply =>
        {
            if (!reply.HasErrors) friends = ParsingResult(reply.ScriptData);
        }, NetworkHelper.Patience);
    }

    /// <summary>The towns that the player likes. Only the log keeps them.</summary>
    public void LoadLikes()
    {
        if (!IsLinked) return;
        GameSparksHelpers.Request("PASS_LIKES").Send(reply =>
        {
            if (!reply.HasErrors) Log.Info("likes: " + string.Join(", ", ParsingResult(reply.ScriptData).Select(town => town.name)));
        }, NetworkHelper.Patience);
    }

    public static List<FBFriendInfo> ParsingResult(AZData? reply) => [.. (reply?.GetGSDataList("data") ?? [])
        .Select(friend => (Id: friend.GetString("id") ?? "", Name: friend.GetString("name") ?? ""))
        .Select(friend => new FBFriendInfo(friend.Id, friend.Name, MakePictureURL(friend.Id)))];

    public static string MakePictureURL(string id) => $"{Pictures}{id}/picture";

    /// <summary>The pass whose picture an address names; null for any other address.</summary>
    public static string? PassOf(string url) =>
        url.StartsWith(Pictures, StringComparison.Ordinal) ? url[Pictures.Length..].Split('/')[0] : null;

    public static Texture? GetPicture(string id) => ProfileManager.Instance.GetNativeTexture(PortraitOf(id));

    public static string PortraitOf(string id)
    {
        var portraits = GameDatabase.Instance.profile_photos.FindAll(photo => photo.type != ProfileManager.Linked);
        return portraits[id.Sum(letter => letter) % portraits.Count].resource;
    }

    /// <summary>The player has the pass's picture for as long as he has the pass.</summary>
    public static void KeepPhotoInStep()
    {
        var info = USER.User.me.info;
        info.PhotoUrl = Auth.GetExternalIDs("FB") is { } id ? MakePictureURL(id) : "";
        var worn = GameDatabase.Instance.profile_photos.Find(photo => photo.id == info.Photo);
        if (info.PhotoUrl != "" || worn?.type != ProfileManager.Linked) return;
        info.Photo = 0;
        ProfileManager.Instance.Remove(info.player_id);
    }
}
