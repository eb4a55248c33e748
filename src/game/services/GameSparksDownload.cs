using System.Collections;
using System.Xml.Serialization;
using AzureClient;
using Engine;

/// <summary>Pictures that players have put into the back end: fetches those of a list of players one by one, and sends one's own.</summary>
public class GameSparksDownload : Component
{
    public enum STATE { READY, RUNNING, PAUSE }

    /// <summary>Objects as bytes of XML.</summary>
    public static class Serializer
    {
        public static byte[] SerializeObject(object value, Type type)
        {
            using var stream = new MemoryStream();
            new XmlSerializer(type).Serialize(stream, value);
            return stream.ToArray();
        }

        public static object? DeserializeObject(byte[] data, Type type)
        {
            using var stream = new MemoryStream(data);
            return new XmlSerializer(type).Deserialize(stream);
        }
    }

    const string PictureCode = "_picture", OwnPicture = "build_ui.png";

    public readonly List<string> wait_list = [];
    public readonly Dictionary<string, Texture> user_pictures = [];

    [Runtime] public STATE state;
    string current_name = "";
    /// <summary>Other pictures that the player sends are no portraits.</summary>
    bool sends_photo;

    protected override void Awake() => UploadCompleteMessage.Listener += OnUploadCompleteMessage;
    protected override void OnDestroy() => UploadCompleteMessage.Listener -= OnUploadCompleteMessage;

    public void AddItem(List<string> list) => wait_list.AddRange(list);
    public void AddItem(string item) => wait_list.Add(item);
    public void WaitListClear() => wait_list.Clear();

    public void PictureDownloadStart()
    {
        state = STATE.PAUSE;
        StartRoutine(nameof(LoadPictures));
    }

    public void PictureDownloadStop() => StopRoutine(nameof(LoadPictures));

    IEnumerator LoadPictures()
    {
        while (wait_list.Count > 0)
        {
            if (state == STATE.PAUSE && user_pictures.ContainsKey(wait_list[0])) wait_list.RemoveAt(0);
            else
            {
                if (state == STATE.PAUSE) LoadUserPicture(wait_list[0]);
                yield return null;
            }
        }
        state = STATE.READY;
    }

    public void LoadUserPicture(string auth)
    {
        if (!IsOnline())
        {
            // Asked again in every frame, it would say so again in every frame.
            PictureDownloadStop();
            return;
        }
        state = STATE.RUNNING;
        current_name = auth;
        NetWait.Instance.Show(0);
        DownloadFile(auth + PictureCode, data =>
        {
            if (data != null && Texture.FromBytes(auth, data) is { } picture) user_pictures[current_name] = picture;
        });
    }

    /// <summary>Fetches what everybody may have. The callback gets null when it does not come.</summary>
    public void DownloadFile(string shortCode, Action<byte[]?>? callback = null) => GetUrlFromServer(shortCode, async url =>
    {
        byte[]? data = null;
        try
        {
            if (url != null && callback != null) data = (await Http.Get(url)).Data;
        }
        catch (HttpRequestException e) { Log.Warning($"{shortCode}: {e.Message}"); }
        callback?.Invoke(data);
        wait_list.Remove(current_name);
        state = STATE.PAUSE;
        NetWait.Instance.Hide();
    });

    public void GetUrlFromServer(string code, Action<string?> callback) =>
        new GetDownloadableRequest().SetShortCode(code).Send(reply => callback(reply.HasErrors ? null : reply.Url), NetworkHelper.Patience);

    static bool IsOnline()
    {
        if (NetworkHelper.Available()) return true;
        UIToast.Message(Localization.Get("861 You are offline."));
        return false;
    }

    /// <summary>Sends the picture that lies in the player's folder. When it has arrived, it becomes the player's own.</summary>
    public void UploadUserPhoto()
    {
        if (!IsOnline() || Storage.Load(OwnPicture) is not { } picture) return;
        sends_photo = true;
        NetWait.Instance.Show(0);
        new GetUploadUrlRequest().Send(async reply =>
        {
            try
            {
                if (reply.HasErrors) throw new HttpRequestException(reply.ErrorWord());
                await new FileUploader(picture, OwnPicture).Upload(reply);
            }
            catch (HttpRequestException e)
            {
                // The next upload may be of another kind.
                sends_photo = false;
                NetWait.Instance.Hide();
                UIToast.Message(Localization.Get("upload.failed"));
                Log.Warning($"The picture was not taken: {e.Message}");
            }
        }, NetworkHelper.Patience);
    }

    void OnUploadCompleteMessage(UploadCompleteMessage message)
    {
        if (!sends_photo) return;
        sends_photo = false;
        GameSparksHelpers.Request("USER_UpdatePhoto").SetEventAttribute("_photo_id", message.UploadId).Send(_ => NetWait.Instance.Hide());
    }
}
