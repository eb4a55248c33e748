using AzureClient;
using Engine;
using R3;
using static GameEvent.BEHAVIOUR;

/// <summary>For developers: sends the middle of the screen to the back end, fetches it again, and says how long each way took.</summary>
public class GameSparksUploader : Singleton<GameSparksUploader>
{
    static readonly string UPLOAD_ID = "upload_id";
    const string PanelPath = "/UI", DisplayName = "test_texture";

    public string file_name = "test.jpg";
    public int image_width = 256, image_height = 256, image_quality = 75;
    /// <summary>The side of the captured square, in percent of the screen's height.</summary>
    public int sampling_size = 100;
    public string download_url = "", upload_url = "";

    bool init;
    /// <summary>Epoch seconds; 0 while nothing is timed.</summary>
    long start_time, download_request_time;
    Picture? _displayer;

    static long Now => SyncTimeControl.Instance.epoch_now / 1000;

    public SceneObject? Root => World.Find(PanelPath);

    /// <summary>The picture in front of the interface, made when it is first needed.</summary>
    public Picture Displayer
    {
        get
        {
            if (_displayer != null) return _displayer;
            var at = World.Find($"{PanelPath}/{DisplayName}") ?? new SceneObject(DisplayName, Root);
            _displayer = at.GetOrAdd<Picture>();
            _displayer.Depth = 1000;
            return _displayer;
        }
    }

    protected override void Start()
    {
        GameEvent.Receive(LOAD_COMPLETE).Subscribe(_ => Listen()).AddTo(this);
        if (TOWN.SceneTown.done) Listen();
    }

    void Listen()
    {
        if (init) return;
        init = true;
        UploadCompleteMessage.Listener += OnUploadCompleteMessage;
    }

    protected override void OnDestroy()
    {
        UploadCompleteMessage.Listener -= OnUploadCompleteMessage;
        if (_displayer != null) _displayer.Object.Destroy();
    }

    protected override void Update() => DebugGui.Window(4, "Screenshot", new(20, 120, 240, 150), () =>
    {
        if (DebugGui.Button("Upload")) RequestUpload();
        if (DebugGui.Button("Show or hide")) ToggleDisplayer();
    });

    public void RequestUpload()
    {
        Displayer.Object.Active = false;
        start_time = Now;
        new GetUploadUrlRequest().Send(async reply =>
        {
            upload_url = reply.HasErrors ? "" : reply.Url ?? "";
            if (upload_url == "") return;
            try
            {
                await new FileUploader(Capture(), file_name).Upload(reply, ("frame count", Time.Frame));
                DebugLog("finished uploading..");
            }
            catch (HttpRequestException e) { DebugLog(e.Message); }
        }, NetworkHelper.Patience);
    }

    byte[] Capture()
    {
        int side = Math.Min((int)(sampling_size / 100f * Screen.Height), Screen.Width);
        using var square = Snapshot.OfScreen(Math.Clamp((Screen.Width - Screen.Height) / 2, 0, Screen.Width - side), 0, side, side);
        using var scaled = square.Scaled(image_width, image_height);
        return scaled.ToJpeg(image_quality);
    }

    void OnUploadCompleteMessage(UploadCompleteMessage message)
    {
        Preferences.Set(UPLOAD_ID, message.UploadId ?? "");
        RequestDownload(message.UploadId ?? "");
    }

    public void RequestDownload(string upload_id)
    {
        download_request_time = Now;
        new GetUploadedRequest().SetUploadId(upload_id).Send(async reply =>
        {
            if (reply.HasErrors) return;
            download_url = reply.Url ?? "";
            try
            {
                SetTestSprite(Texture.FromBytes(upload_id, (await Http.Get(download_url)).Data));
                DebugLog("texture donwload complete!");
            }
            catch (HttpRequestException e) { DebugLog("download error : " + e.Message); }
            Tell("처음부터 다운로드 완료까지의 시간: ", ref start_time);
            Tell("다운로드 시간: ", ref download_request_time);
        }, NetworkHelper.Patience);
    }

    static void Tell(string what, ref long since)
    {
        if (since > 0) DebugLog(what + TimeSpan.FromSeconds(Now - since));
        since = 0;
    }

    static void DebugLog(string log) => Log.Info(log);

    public void SetTestSprite(Texture? texture)
    {
        Displayer.Texture = texture;
        Displayer.MakeNatural();
        Displayer.Object.Active = true;
    }

    public void ToggleDisplayer() => Displayer.Object.Active = !Displayer.Object.Active;
}
