using System.Collections;
using System.Globalization;
using AzureClient;
using Engine;

/// <summary>Opens the notice board when the login has brought notices, and fetches their pictures, each once.</summary>
public class GameSparksNotice : Component
{
    public enum STATE { READY, RUNNING, PAUSE, STOP }

    /// <summary>A notice with its picture.</summary>
    public sealed record NOTICE(string name, Texture? image);

    const string Board = "town_notice";

    /// <summary>The notice that is being loaded; -1 when there is none.</summary>
    [Runtime] public int index = -1;
    [Runtime] public STATE state;

    /// <summary>Hears of each picture that has been loaded.</summary>
    public event Action<NOTICE>? Loaded;

    static List<AZData> Notices => NetEventAccountDetail.data?.GetGSDataList("notice") ?? [];

    public void Play()
    {
        if (Notices.Count > 0 && UIPopupRoot.Instance.Find(Board)?.Get<TOWN.UIPopupNotice>() is { IsConnectOpen: false }) UIPopupRoot.Instance.Open(Board);
    }

    public void Stop()
    {
        index = -1;
        state = STATE.STOP;
        StopRoutine(nameof(_load_image));
    }

    public void LoadNotice(int index)
    {
        this.index = index;
        new GetDownloadableRequest().SetShortCode(Notices[index].GetString("_img") ?? "").Send(reply =>
        {
            if (!reply.HasErrors && this.index == index) StartRoutine(nameof(_load_image), reply.Url);
        }, NetworkHelper.Patience);
    }

    IEnumerator _load_image(string url)
    {
        string name = Notices[index].GetString("_name") ?? "", file = FileOf(name);
        var kept = Storage.Load(file);
        if (kept == null)
        {
            var loading = Http.Get(url);
            while (!loading.IsCompleted) yield return null;
            if (!loading.IsCompletedSuccessfully) yield break;
            kept = loading.Result.Data;
            if (Texture.FromBytes(name, kept) != null) Storage.Save(file, kept);
        }
        Loaded?.Invoke(new(name, Texture.FromBytes(name, kept)));
    }

    internal static string FileOf(string name) => Crc64(System.Text.Encoding.UTF8.GetBytes(name)).ToString("x16", CultureInfo.InvariantCulture);

    /// <summary>The reflected CRC of ISO 3309.</summary>
    static ulong Crc64(byte[] data)
    {
        const ulong Polynomial = 0xD800000000000000;
        ulong crc = 0;
        foreach (byte one in data)
        {
            crc ^= one;
            for (int bit = 0; bit < 8; bit++) crc = (crc & 1) != 0 ? crc >> 1 ^ Polynomial : crc >> 1;
        }
        return crc;
    }
}

/// <summary>Keeps a copy of the operator's table of notices.</summary>
public class GameSparksNotice2 : GameSparksItem
{
    public const string TABLE_ID = "GameSparksNoticeTable";
    const string Table = "MAIN_NOTICE_TABLE", TableFile = Table + ".xml";

    public override void Load()
    {
        // Complete only when the address has come.
        state = STATE.WAIT;
        LoadTable();
    }

    public void LoadTable() => new GetDownloadableRequest().SetShortCode(TableFile).Send(reply =>
    {
        if (reply.HasErrors) return;
        IsLoadComplete = true;
        StartRoutine(DownloadTable(reply.Url!));
    }, NetworkHelper.Patience);

    static IEnumerator DownloadTable(string url)
    {
        var loading = Http.Get(url);
        while (!loading.IsCompleted) yield return null;
        if (loading.IsCompletedSuccessfully) Storage.Save(TableFile, loading.Result.Data);
        else Log.Warning($"{TableFile}: {loading.Exception!.InnerException!.Message}");
    }
}
