using System.Collections;
using Engine;

/// <summary>Fetches the packs of models and pictures that the back end offers, after asking whether there is room for them.</summary>
public class NetEventAssetsDownload : NetEventBase
{
    const long Kilobyte = 1 << 10, Megabyte = 1 << 20;
    /// <summary>Of all packs together: a line that breaks off once must not cost a pack until the next start.</summary>
    const int SilentFailures = 2;

    readonly string[] _paths = ["common_resource", "building_deco", "building_service"];
    long total_download_size;
    bool completed;
    /// <summary>The back end has fallen silent here before. When it answers all but this, the game is played without the packs.</summary>
    bool silent;

    public override bool IsNeeded => !completed && NetEventAccountDetail.HasDownloads;

    public override void Enter()
    {
        base.Enter();
        UISplashScreen.Instance.SetDesc(Localization.Get("293 Loading data"), true);
        StartRoutine(CheckSize());
    }

    IEnumerator CheckSize()
    {
        total_download_size = 0;
        foreach (var pack in _paths.Where(pack => !ResourceManager.Instance.Contains(pack)))
        {
            var size = AssetDelivery.GetDownloadSize(pack);
            while (!size.IsCompleted) yield return null;
            if (size.IsCompletedSuccessfully) total_download_size += size.Result;
        }
        if (total_download_size < 1) OnAssetDownloadMessage(1);
        else
        {
            // The first button of an alert is the one that goes on.
            NativeManager.Instance.popupButtonSelected = button => OnAssetDownloadMessage(1 - button);
            NativeManager.Instance.ShowNativePopup(Localization.Get("download.more"), SizeText(total_download_size),
                Localization.Get("download.start"), Localization.Get("4 Cancel"));
        }
    }

    internal static string SizeText(long bytes) => bytes switch
    {
        >= Megabyte => Localization.Format("download.room", $"{bytes / Megabyte} MB"),
        >= Kilobyte => Localization.Format("download.room", $"{bytes / Kilobyte} KB"),
        _ => Localization.Format("download.room", $"{bytes} B"),
    };

    void OnAssetDownloadMessage(int index)
    {
        if (index == 0) BeginAgain();
        else StartRoutine(DownloadPacks());
    }

    /// <summary>A mobile line may cost the player money: it is used when he agrees, and else another one is waited for.</summary>
    static IEnumerator AskOnCarrier()
    {
        bool agreed = false;
        var question = Alerts.Show(Localization.Get("download.carrier"), Localization.Get("download.carrier.ask"), button => agreed = button == 0,
            Localization.Get("download.start"), Localization.Get("download.wait"));
        while (!agreed && Device.OnCarrier) yield return null;
        question.Answer(0);     // for who has changed the line and left it open
    }

    IEnumerator DownloadPacks()
    {
        if (total_download_size > 0 && Device.OnCarrier) yield return AskOnCarrier();
        Exception? trouble = null;
        int retries = SilentFailures;
        foreach (var pack in _paths.Where(pack => !ResourceManager.Instance.Contains(pack)))
        {
            Task<AssetBundle?> loading;
            do
            {
                loading = AssetDelivery.Retrieve(pack, share => UISplashScreen.Instance.SetAdditional(share));
                while (!loading.IsCompleted) yield return null;
                UISplashScreen.Instance.SetAdditional(-1);
            }
            while (loading.Exception is { InnerException: var lost } && (silent || lost is not TimeoutException) && retries-- > 0);
            if (loading.Exception is { InnerException: TimeoutException } && !silent)
            {
                // It may be away altogether, and the packs are there when it is back.
                silent = true;
                Fail("boot.unreachable");
                yield break;
            }
            if (loading.Exception != null)
            {
                trouble = loading.Exception.InnerException!;
                Log.Warning($"{pack}: {trouble.Message}");
            }
            var bundle = loading.Exception == null ? loading.Result : AssetDelivery.Kept(pack);
            if (bundle != null) ResourceManager.Instance.Register(pack, bundle);
            yield return null;
        }
        if (trouble != null) yield return TellOf(trouble);
        completed = true;
        Succeed();
    }

    /// <summary>The game can be played without the packs. The next start asks for those that are missing.</summary>
    static IEnumerator TellOf(Exception trouble)
    {
        NativeManager.Instance.ShowNativePopup(Localization.Get("868 Download failed"),
            Localization.Format("download.kept", ReasonOf(trouble), Auth.private_tag), Localization.Get("3 OK"));
        while (NativeManager.Instance.IsShowNativePopup()) yield return null;
    }

    /// <summary>What kept a download away, in words for the player.</summary>
    internal static string ReasonOf(Exception trouble) => trouble switch
    {
        // The latter when the line has broken off.
        InvalidDataException or HttpRequestException { InnerException: IOException } => Localization.Get("download.damaged"),
        TimeoutException or HttpRequestException { StatusCode: null } => Localization.Get("net.no_answer"),
        _ => trouble.Message,
    };

    public override void Exit()
    {
        UISplashScreen.Instance.SetAdditional(-1);
        base.Exit();
    }
}
