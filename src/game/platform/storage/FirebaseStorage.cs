using AzureClient;
using Engine;
using R3;

/// <summary>Files by path, as the back end keeps them: everybody may fetch one, and only its owner may replace it.</summary>
public static class FirebaseStorage
{
    /// <summary>Where a file can be fetched.</summary>
    /// <exception cref="HttpRequestException">There is none, or no answer.</exception>
    public static Task<string> AddressOf(string path)
    {
        var address = new TaskCompletionSource<string>();
        new GetDownloadableRequest().SetShortCode(path).Send(reply =>
        {
            if (reply.HasErrors) address.SetException(new HttpRequestException(reply.ErrorWord()));
            else address.SetResult(reply.Url ?? "");
        }, NetworkHelper.Patience);
        return address.Task;
    }

    /// <exception cref="HttpRequestException">The back end has not taken it.</exception>
    public static async Task Put(string path, byte[] png)
    {
        var asked = new TaskCompletionSource<GetUploadUrlResponse>();
        new GetUploadUrlRequest().SetUploadData(new AZRequestData().AddString("path", path)).Send(asked.SetResult, NetworkHelper.Patience);
        var reply = await asked.Task;
        if (reply.HasErrors) throw new HttpRequestException(reply.ErrorWord());
        var file = new AzureFormUpload.FileParameter(png, Path.GetFileName(path), "image/png");
        await AzureFormUpload.MultipartFormDataPost(reply.Url!, new Dictionary<string, object> { ["file"] = file });
    }
}

/// <summary>Fetches pictures by path or by web address. Of <c>onComplete</c> and <c>onFail</c> exactly one comes.</summary>
public class FirebaseStorageDownloader : Component
{
    const string NoFile = "There are no files in the specified path.";

    public static FirebaseStorageDownloader? Instance { get; private set; }

    protected override void Awake() => Instance = this;

    public static void RequestTexure(string path, Action<Texture>? onComplete, Action<string>? onFail = null, Action<float>? onDownloading = null) =>
        RequestUri(path, address => RequestTexureFromHosting(address, (picture, _) => onComplete?.Invoke(picture), onFail, onDownloading), onFail);

    /// <summary>Asks where a file can be fetched.</summary>
    public static async void RequestUri(string path, Action<string>? onComplete, Action<string>? onFail = null)
    {
        if (string.IsNullOrWhiteSpace(path))
        {
            onFail?.Invoke(NoFile);
            return;
        }
        string address;
        try { address = await FirebaseStorage.AddressOf(path); }
        catch (HttpRequestException)
        {
            onFail?.Invoke("failed to get url");
            return;
        }
        onComplete?.Invoke(address);
    }

    /// <param name="onComplete">Gets the picture, and the file that it was read from.</param>
    public static async void RequestTexureFromHosting(
        string url, Action<Texture, byte[]>? onComplete, Action<string>? onFail = null, Action<float>? onDownloading = null)
    {
        onDownloading?.Invoke(0);
        Download file;
        try { file = await Http.Get(url, onDownloading); }
        catch (HttpRequestException e)
        {
            onFail?.Invoke("request error : " + e.Message);
            return;
        }
        onDownloading?.Invoke(1);
        try
        {
            if (Texture.FromBytes(url, file.Data) is { } picture) onComplete?.Invoke(picture, file.Data);
            else onFail?.Invoke("The downloaded file is not a texture.");
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException) { onFail?.Invoke(e.Message); }
    }
}

/// <summary>Puts pictures under a path.</summary>
public class FirebaseStorageUploader : Component
{
    static FirebaseStorageUploader? _instance;

    public static FirebaseStorageUploader Instance =>
        _instance != null ? _instance : _instance = FirebaseManager.Instance.Object.GetOrAdd<FirebaseStorageUploader>();

    public void RequestToUploadTexture(string file_path, Texture? texture, Action? onComplete, Action<string>? onFail)
    {
        if (texture == null)
        {
            onFail?.Invoke("Texture file is NULL");
            return;
        }
        using var picture = Snapshot.Of(texture);
        RequestToUploadTexture(file_path, picture.ToPng(), onComplete, onFail);
    }

    public async void RequestToUploadTexture(string storage_path, byte[] bytes, Action? onComplete, Action<string>? onFail)
    {
        try { await FirebaseStorage.Put(storage_path, bytes); }
        catch (HttpRequestException e)
        {
            onFail?.Invoke(e.Message);
            return;
        }
        onComplete?.Invoke();
    }
}

/// <summary>Keeps a copy of the operator's current notice picture on this machine. It is fetched once a run, after the first town.</summary>
public class FirebaseStorageUse : Component
{
    public static FirebaseStorageUse? Instance { get; private set; }

    /// <summary>Its path in the storage.</summary>
    public string storage_ref = "notices/notice.png";

    bool init;

    protected override void Awake() => Instance = this;

    protected override void Start() => GameEvent.onLoadComplete.Subscribe(_ =>
    {
        if (init || !NetEventAccountDetail.HasDownloads) return;
        init = true;
        RequestDownload();
    }).AddTo(this);

    public void RequestDownload() => FirebaseStorageDownloader.RequestUri(storage_ref, async address =>
    {
        try { SaveFile((await Http.Get(address)).Data); }
        catch (HttpRequestException e) { Log.Info("request error : " + e.Message); }
    });

    void SaveFile(byte[] bytes) => Storage.Save(Path.GetFileName(storage_ref), bytes);
}
