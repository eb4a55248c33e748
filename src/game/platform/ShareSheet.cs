using Engine;

/// <summary>Hands on a picture that the player wants to share. On a desktop it becomes a file, and he reads where.</summary>
public static class ShareSheet
{
    /// <param name="folder">Within the game's folder.</param>
    /// <returns>False when the file could not be written; the player has read so.</returns>
    public static bool Share(string folder, string extension, ReadOnlySpan<byte> file)
    {
        string name = $"{folder}/{Time.LocalNow:yyyy-MM-dd HH.mm.ss}.{extension}";
        try { Storage.Save(name, file); }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            Log.Warning($"The picture was not saved: {e.Message}");
            UIToast.Message(Localization.Get("862 This does not work right now."));
            return false;
        }
        UIToast.Message(Localization.Format("view.saved", Path.GetDirectoryName(Storage.PathOf(name))));
        return true;
    }
}
