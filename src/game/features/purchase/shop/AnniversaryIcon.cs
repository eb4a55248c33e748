using Engine;

namespace TOWN;

/// <summary>
/// A picture that the operator has put into the hosted storage for an anniversary. It is fetched once.
/// </summary>
public static class AnniversaryIcon
{
    const string Folder = "anniversary/";

    /// <summary>Names from the remote settings become paths, so they may lead nowhere else.</summary>
    public static bool IsBareName(string name) =>
        name is not ("" or "." or "..") && name.IndexOfAny(['/', '\\', ':']) < 0;

    /// <param name="loaded">Does not run when there is no such picture.</param>
    public static void Request(string name, Action<Texture> loaded)
    {
        if (!IsBareName(name)) return;
        string file = "save/" + Folder + name;
        if (LoadLocalFile(file) is { } kept) loaded(kept);
        else if (RemotePicture.AddressOf(Folder + name) is { } address)
            FirebaseStorageDownloader.RequestTexureFromHosting(address, (icon, encoded) =>
            {
                loaded(icon);
                Storage.Save(file, encoded);
            }, why => Log.Warning($"No anniversary icon {name}: {why}"));
    }

    static Texture? LoadLocalFile(string file) =>
        Storage.Load(file) is { } bytes ? Texture.FromBytes(file, bytes) : null;
}
