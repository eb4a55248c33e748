using Common;

namespace Backend;

/// <summary>
/// Pictures that players put into the back end. A request gives an address to upload one to, and addresses to fetch it from; the
/// transfers themselves go past the requests, through <see cref="Server.Transfer"/>.
/// </summary>
static class Files
{
    public const int Largest = 2 << 20;
    const int MostOfAPlayer = 20, LongestName = 120;
    const long AddressLasts = TimeSpan.MillisecondsPerHour;

    /// <summary>A file has its data only once it has been uploaded. Its secret stands in its addresses; its code is the name by which all may ask for it.</summary>
    [Migration("files", 1)]
    const string Tables = """
        CREATE TABLE file (id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES player ON DELETE CASCADE,
            secret TEXT NOT NULL UNIQUE, code TEXT UNIQUE, name TEXT NOT NULL DEFAULT '', data BLOB, made INTEGER NOT NULL);
        CREATE INDEX file_player ON file (player);
        """;

    /// <param name="path">Under which others shall find the picture. A second one of the same player replaces the first.</param>
    sealed record Wish(string? path = null);

    [Event("FILE_UPLOAD")]
    static WholeReply Begin(Call call, Wish? uploadData = null)
    {
        string? path = uploadData?.path;
        // Names without a folder are portraits' and the operator's.
        Refused.Unless(path == null || path.Contains('/') && IsPlainPath(path));
        Refused.Unless(path == null || MayUse(call, path), Refused.Denied);
        call.Store.Run("DELETE FROM file WHERE data IS NULL AND made < ?1", call.Now - AddressLasts);
        // A picture without a code is only one's own, so it makes room first.
        call.Store.Run("""
            DELETE FROM file WHERE id IN (
                SELECT id FROM file WHERE player = ?1 ORDER BY code IS NULL, made DESC LIMIT -1 OFFSET ?2)
            """, call.Me, MostOfAPlayer - 1);
        string secret = call.Server.RandomHex(16);
        // The code is taken over when the picture has come.
        call.Store.Run("INSERT INTO file (id, player, secret, name, made) VALUES (?1, ?2, ?3, ?4, ?5)",
            call.Server.RandomHex(12), call.Me, secret, path ?? "", call.Now);
        return new(new { url = AddressOf(secret) });
    }

    // A contest's picture bears its player's name, so that nobody can take the place of somebody else's.
    static bool MayUse(Call call, string code) => call.Server.Downloads?.HasFolderOf(code) != true
        && (!code.StartsWith(Photos.Folder) || Path.GetFileNameWithoutExtension(code) == ScreenShot.NameOf(call.Me))
        && call.Store.Number("SELECT count(*) FROM file WHERE code = ?1 AND player <> ?2", code, call.Me) == 0;

    /// <summary>Whether a name can stand in an address and name a file on any machine.</summary>
    public static bool IsPlain(string name) =>
        name is { Length: > 0 and <= LongestName } && name[0] != '.' && name.All(c => char.IsAsciiLetterOrDigit(c) || "._- ".Contains(c));

    public static bool IsPlainPath(string path) => path.Length <= LongestName && path.Split('/').All(IsPlain);

    static string AddressOf(string secret) => $"files/{secret}";

    /// <summary>The upload for which an address was given, and which has not come yet.</summary>
    public static (string Id, string Player, string Path) Expected(Call call, string secret)
    {
        var (id, player, path) = call.Store.One("SELECT id, player, name FROM file WHERE secret = ?1 AND data IS NULL AND made > ?2",
            row => (row.GetString(0), row.GetString(1), row.GetString(2)), secret, call.Now - AddressLasts);
        return id != null ? (id, player!, path!) : throw new Refused(Refused.Gone);
    }

    /// <summary>Takes in a picture, once for each address, and tells the player's game of it.</summary>
    public static string Receive(Call call, string secret, string name, byte[] data)
    {
        var (id, player, path) = Expected(call, secret);
        call.Store.Run("UPDATE file SET data = ?2, name = ?3 WHERE id = ?1", id, data, name);
        if (path != "") Publish(call.As(player), id, path);
        return Wire.Write(new Dictionary<string, object?>
        {
            ["@class"] = ".UploadCompleteMessage",
            ["uploadId"] = id,
            ["uploadData"] = new { fileName = name, playerId = player },
        });
    }

    static void Publish(Call call, string id, string code)
    {
        Refused.Unless(MayUse(call, code), Refused.Denied);
        call.Store.Run("DELETE FROM file WHERE code = ?1 AND id <> ?2", code, id);
        call.Store.Run("UPDATE file SET code = ?2 WHERE id = ?1", id, code);
    }

    /// <summary>Whether the caller has a picture under a path that begins so.</summary>
    public static bool HasPublished(Call call, string path) =>
        call.Store.Number("SELECT count(*) FROM file WHERE player = ?1 AND substr(code, 1, length(?2)) = ?2", call.Me, path) > 0;

    /// <summary>One's own upload.</summary>
    [Event("FILE_UPLOADED")]
    static WholeReply Uploaded(Call call, string uploadId)
    {
        var (secret, size) = call.Store.One("SELECT secret, length(data) FROM file WHERE id = ?1 AND player = ?2 AND data IS NOT NULL",
            row => (row.GetString(0), row.GetInt64(1)), uploadId, call.Me);
        Refused.Unless(secret != null, Refused.Denied);
        return new(new { url = AddressOf(secret!), size });
    }

    /// <summary>Makes an upload the player's picture, which everybody may see.</summary>
    [Event("USER_UpdatePhoto")]
    static void SetPicture(Call call, string _photo_id)
    {
        Refused.Unless(call.Store.Text("SELECT id FROM file WHERE id = ?1 AND player = ?2 AND data IS NOT NULL", _photo_id, call.Me) != null,
            Refused.Denied);
        Publish(call, _photo_id, call.Me + "_picture");
    }

    /// <summary>
    /// What everybody may fetch: a published picture, or a download that the operator offers. No player's picture can take the place of that.
    /// </summary>
    [Event("FILE_DOWNLOAD")]
    static object Find(Call call, string shortCode) => call.Server.Downloads is not { } downloads ? Picture(call, shortCode) : new Aside(() =>
    {
        var offer = downloads.Find(shortCode);
        return after => offer == null ? Picture(after, shortCode) : Answer(shortCode, offer.Address, offer.Data, offer.Changed);
    });

    static WholeReply Picture(Call call, string shortCode)
    {
        var (secret, data, made) = call.Store.One("SELECT secret, data, made FROM file WHERE code = ?1",
            row => (row.GetString(0), (byte[])row[1], row.GetInt64(2)), shortCode);
        Refused.Unless(secret != null, Refused.Gone);
        return Answer(shortCode, AddressOf(secret!), data!, DateTimeOffset.FromUnixTimeMilliseconds(made).UtcDateTime);
    }

    static WholeReply Answer(string shortCode, string url, byte[] file, DateTime lastModified) => new(new
    {
        url,
        shortCode,
        size = file.Length,
        hash = Downloads.HashOf(file),
        lastModified = $"{lastModified:yyyy-MM-dd'T'HH:mm'Z'}",
    });

    /// <summary>Which version of the tables, and of the models that came after the game, belong to this back end.</summary>
    [Event("DOWNLOADABLE_GET_ID", From = Caller.Session)]
    static object Newest(Call call) => new Aside(() =>
    {
        var tables = call.Server.Downloads?.Find(Downloads.Tables);
        var models = call.Server.Downloads?.Find(Downloads.Models);
        var newest = new
        {
            result = tables != null,
            id = Downloads.Tables,
            version = tables?.Version ?? 0,
            url = tables?.Address ?? "",
            hash = Downloads.HashOf(tables?.Data),
            assetbundle_result = models != null,
            assetbundle_version = models?.Version ?? 0,
            assetbundle_url = models?.Address ?? "",
            assetbundle_hash = Downloads.HashOf(models?.Data),
        };
        return _ => newest;
    });

    /// <summary>The picture behind an address that a request has given; null when there is none.</summary>
    public static byte[]? Fetch(Call call, string name) =>
        call.Store.One("SELECT data FROM file WHERE secret = ?1 AND data IS NOT NULL", row => (byte[])row[0], name);
}
