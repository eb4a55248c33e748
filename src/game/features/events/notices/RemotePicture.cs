using Engine;

namespace TOWN;

/// <summary>A picture of the operator's hosted storage. It is kept, and fetched again only when its notice gets a new stamp.</summary>
public sealed class RemotePicture(string folder, string stampKey)
{
    const int Quality = 75;

    /// <summary>Null when the back end has no pictures.</summary>
    public static string? AddressOf(string path) =>
        GameDatabase.platformInfos.firebase_storage_url is { Length: > 0 } storage ? AzureSettings.AddressOf(storage + path) : null;

    string FileOf(string name) => $"save/{folder}/{name}";

    /// <param name="done">Gets null when there is no such picture.</param>
    public void Request(string name, long stamp, Action<Texture?> done)
    {
        // Names from the remote settings become paths, so they may lead nowhere else.
        if (!AnniversaryIcon.IsBareName(name)) done(null);
        else if (Preferences.Long(stampKey + name) == stamp && LoadLocalFile(name) is { } kept) done(kept);
        else Download(name, stamp, done);
    }

    Texture? LoadLocalFile(string name) =>
        Storage.Load(FileOf(name)) is { } bytes ? Texture.FromBytes(FileOf(name), bytes) : null;

    void Download(string name, long stamp, Action<Texture?> done)
    {
        if (AddressOf($"{folder}/{name}") is not { } address)
        {
            done(null);
            return;
        }
        FirebaseStorageDownloader.RequestTexureFromHosting(address, (picture, encoded) =>
        {
            Storage.Save(FileOf(name), Jpeg.Shrink(encoded, Quality) ?? encoded);
            Preferences.Set(stampKey + name, stamp);
            done(picture);
        }, why =>
        {
            Log.Warning($"No picture {folder}/{name}: {why}");
            done(null);
        });
    }
}
