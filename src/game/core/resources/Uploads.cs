using AzureClient;
using Engine;

/// <summary>Sends a picture of the whole screen, and fetches it again.</summary>
public class UploadFile : Component
{
    [Runtime] public string lastUploadId = "";
    [Runtime] public Texture? downloadedImage;

    protected override void Start() => UploadCompleteMessage.Listener += Remember;
    protected override void OnDestroy() => UploadCompleteMessage.Listener -= Remember;

    void Remember(UploadCompleteMessage message) => lastUploadId = message.UploadId ?? "";

    public void UploadScreenShot() => new GetUploadUrlRequest().Send(async reply =>
    {
        if (reply.HasErrors) return;
        using var screen = Snapshot.OfScreen(0, 0, Screen.Width, Screen.Height);
        try { await new FileUploader(screen.ToPng(), "screenshot.png").Upload(reply, ("somefield", "somedata")); }
        catch (HttpRequestException e) { Log.Warning($"The screenshot was not taken: {e.Message}"); }
    }, NetworkHelper.Patience);

    public void DownloadAFile() => new GetUploadedRequest().SetUploadId(lastUploadId).Send(async reply =>
    {
        if (reply.HasErrors) return;
        try { downloadedImage = Texture.FromBytes(lastUploadId, (await Http.Get(reply.Url!)).Data); }
        catch (HttpRequestException e) { Log.Warning($"The screenshot did not come: {e.Message}"); }
    }, NetworkHelper.Patience);
}
