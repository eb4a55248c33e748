using System.Security.Cryptography;
using System.Text;
using Engine;

/// <summary>
/// The pictures of players. What it answers at once may be a stand-in: when the real one arrives,
/// <see cref="GameEvent.onProfileManagerUpdate"/> carries the player's id.
/// </summary>
public class ProfileManager : Component
{
    /// <summary>The type of a photo that is downloaded; all others come with the game.</summary>
    public const string Linked = "facebook";

    // The newest one counts: a restarted game brings its own.
    public static ProfileManager Instance { get; private set; } = null!;

    /// <summary>Shown when there is no picture at all.</summary>
    public Texture? @default;
    public Texture[] natives = [];
    public ProfileDownloader downloader = null!;

    readonly Dictionary<string, (int Photo, Texture? Value)> list = [];

    protected override void Awake()
    {
        Instance = this;
        CommonUtility.DontDestroyOnLoad(Object);
    }

    /// <summary>The picture of a player, loaded when nobody has asked for it yet.</summary>
    public Texture? Get(string player_id, int profile_id, string profile_url) =>
        TOWN.TownRichFriend.Find(player_id)?.profile
        ?? (list.TryGetValue(player_id, out var known) ? known.Value : Set(player_id, profile_id, profile_url));

    /// <summary>Takes another photo for a player from now on.</summary>
    public Texture? Set(string player_id, int profile_id, string profile_url)
    {
        var photo = GameDatabase.Instance.profile_photos.Find(row => row.id == profile_id);
        var texture = photo == null ? null : LoadTexture(player_id, profile_url, photo);
        // What stands in for a picture while power is saved goes with that.
        if (photo?.type == Linked && !Downloads) list.Remove(player_id);
        else list[player_id] = (profile_id, texture ?? @default);
        return texture;
    }

    /// <summary>Nothing is downloaded in the power-saving mode.</summary>
    static bool Downloads => USER.Option.Instance.graphic_level == 1;

    Texture? LoadTexture(string player_id, string profile_url, ProfilePhotoData photo)
    {
        if (photo.type != Linked) return GetNativeTexture(photo.resource);
        if (!Downloads) return @default ?? GetNativeTexture(photo.resource);
        GetFacebookProfilePath(profile_url, out var url, out var local);
        return downloader.LoadFromCacheOrDownload(player_id, local, url, photo.id, photo.type) ?? GetNativeTexture(photo.resource);
    }

    /// <summary>A picture has arrived; it is dropped when the player has chosen another one meanwhile.</summary>
    public void SetImage(string player_id, int profile_id, Texture texture)
    {
        if (!list.TryGetValue(player_id, out var known) || known.Photo != profile_id) return;
        list[player_id] = (profile_id, texture);
        GameEvent.onProfileManagerUpdate.OnNext(player_id);
    }

    /// <summary>
    /// How another player looks now, from the lists that the back end keeps up to date. An old chat line may still bear the photo from before.
    /// </summary>
    public static void Renew(string player_id, int profile_id, string profile_url)
    {
        if (player_id == UserHelper.GetID() || Instance == null) return;
        if (Instance.list.TryGetValue(player_id, out var known) && known.Photo != profile_id) Instance.Set(player_id, profile_id, profile_url);
    }

    public void Remove(string player_id) => list.Remove(player_id);

    /// <summary>One that is not among the <see cref="natives"/> is read when it is first shown.</summary>
    public Texture? GetNativeTexture(string name) =>
        Array.Find(natives, native => native.Name == name) ?? Resources.Load<Texture>("icons/people/" + name);

    /// <summary>
    /// The address of a linked picture, and the name of its copy on this machine: empty when the address names no player. The key of the
    /// app goes to the network's own host only, since players can have any address in their record.
    /// </summary>
    public static void GetFacebookProfilePath(string value, out string url, out string local)
    {
        url = "";
        local = "";
        if (value == "") return;
        var pieces = value.Split('/');
        if (pieces.Length > 3) local = "fb" + Convert.ToBase64String(SHA256.HashData(Encoding.UTF8.GetBytes(pieces[3]))).Replace('+', '_').Replace('/', '0');
        bool own = Uri.TryCreate(value, UriKind.Absolute, out var uri) && uri is { Scheme: "https", Host: "graph.facebook.com" };
        var token = own ? Preferences.Text("facebook_app_access_token") : "";
        url = $"{value}?width=128&height=128&type=square&redirect=true&access_token={token}";
    }
}
