using Engine;

/// <summary>Fetches pictures from the operator's hosted storage.</summary>
public static class FirebaseStorageDownloader
{
    /// <param name="onComplete">Gets the picture, and the file that it was read from.</param>
    public static async void RequestTexureFromHosting(
        string url, Action<Texture, byte[]> onComplete, Action<string> onFail)
    {
        try
        {
            var file = await Http.Get(url);
            if (Texture.FromBytes(url, file.Data) is { } picture) onComplete(picture, file.Data);
            else onFail("The downloaded file is not a texture.");
        }
        catch (Exception e) when (e is HttpRequestException or IOException or UnauthorizedAccessException)
        {
            onFail(e.Message);
        }
    }
}
