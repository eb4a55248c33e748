using System.Collections;
using AzureClient;
using Engine;

/// <summary>
/// Takes over the tables and models that have come out since the game itself. A download that does not arrive whole changes nothing: the
/// game then goes on with what it has.
/// </summary>
public class NetEventDownloadable : NetEventBase
{
    public const string ASSET_BUNDLE_NAME = "gamedatabase", BUILDING_ASSET_BUNDLE_NAME = "building_event";
    const string TableAsset = "GameDatabase.asset";
    const int SilentFailures = 2;

    string download_url = "";
    /// <summary>The versions of the two bundles, each as four numbers.</summary>
    string item_hash = "", asset_bundle_hash = "";
    int fail_count;

    /// <summary>What has failed too often to be tried again in this run.</summary>
    readonly HashSet<string> refused = [];

    public AssetBundle? asset_bundle { get; private set; }
    public AssetBundle? building_asset_bundle { get; private set; }

    public override bool IsNeeded => NetEventAccountDetail.HasDownloads;

    public override void Enter()
    {
        base.Enter();
        if (asset_bundle != null && building_asset_bundle != null) Succeed();
        else Ask(GameSparksHelpers.Request("DOWNLOADABLE_GET_ID").SetEventAttribute("version", Device.Version)
            .SetEventAttribute("platform_name", "android").SetEventAttribute("asset_bundle_folder_version", BuildingAssetBundleVersion.Ver), Receive);
    }

    void Receive(AZData reply)
    {
        if (!reply.GetBooleanOrDefault("result") || !reply.GetBooleanOrDefault("assetbundle_result") || string.IsNullOrWhiteSpace(reply.GetString("id")))
        {
            Fail("868 Download failed");
            return;
        }
        long tables = reply.GetNumberOrDefault("version"), models = reply.GetNumberOrDefault("assetbundle_version");
        int folder = BuildingAssetBundleVersion.Ver;
        ApplicationInfo.BundleVersion = $"{Device.Version}.{tables}.{folder}.{models}";
        item_hash = $"{Device.Version}.{tables}";
        asset_bundle_hash = $"{folder}.0.0.{models}";
        StartRoutine(Load(reply));
    }

    IEnumerator Load(AZData reply)
    {
        yield return Get(ASSET_BUNDLE_NAME, item_hash, reply.GetString("url"), reply.GetString("hash"), bundle => asset_bundle = bundle);
        yield return Get(BUILDING_ASSET_BUNDLE_NAME, asset_bundle_hash, reply.GetString("assetbundle_url"), reply.GetString("assetbundle_hash"),
            bundle => building_asset_bundle = bundle);
        ResourceManager.Instance.RegisterGamedatabaseBundle(asset_bundle);
        ResourceManager.Instance.RegisterBuildingEventBundle(building_asset_bundle);
        if (asset_bundle != null) Install(asset_bundle);
        fail_count = 0;
        Succeed();
    }

    /// <summary>Puts a bundle to use, from the cache when it has this version.</summary>
    IEnumerator Get(string name, string version, string? url, string? hash, Action<AssetBundle> take)
    {
        if (!BundleCache.IsVersionCached(name, version) && !refused.Contains(name + version))
        {
            download_url = AzureSettings.AddressOf(url) ?? "";
            UISplashScreen.Instance.SetDesc(Localization.Get("1564 Downloading data"), true).SetAdditional(0);
            var loading = Http.Get(download_url, share => UISplashScreen.Instance.SetAdditional(share));
            while (!loading.IsCompleted) yield return null;
            UISplashScreen.Instance.SetAdditional(-1).SetDesc(Localization.Get("293 Loading data"), true);
            if (TroubleWith(name, version, hash, loading) is { } trouble)
            {
                DownloadFailed(name + version, trouble);
                yield break;
            }
        }
        // An older one may still lie beside it, when a run has ended while that was being removed.
        string? kept = BundleCache.IsVersionCached(name, version) ? version : BundleCache.CachedVersion(name);
        if (kept != null && SeriesOf(kept) == SeriesOf(version)) take(new(BundleCache.Load(name, kept)));
    }

    /// <summary>All but the last number. What was made for another version of the game may not fit this one.</summary>
    static string SeriesOf(string version) => version[..version.LastIndexOf('.')];

    static Exception? TroubleWith(string name, string version, string? hash, Task<Download> loading)
    {
        if (loading.Exception is { } lost) return lost.InnerException;
        try
        {
            BundleCache.Keep(name, version, hash ?? "", loading.Result.Data);
            return null;
        }
        catch (Exception e) when (e is InvalidDataException or IOException or UnauthorizedAccessException) { return e; }
    }

    static void Install(AssetBundle bundle)
    {
        if (!bundle.HasFilesIn("tables") && !bundle.HasFilesIn("texts")) return;
        var own = GameDatabaseImpl.Instance;
        try
        {
            bundle.Add(TableAsset, GameDatabaseImpl.Load());
            GameDatabaseImpl.Instance = ResourceManager.Instance.LoadFromGamedatabaseBundle<GameDatabaseImpl>(TableAsset)!;
            GameDatabaseImpl.Instance.Initialize();
        }
        // A table with a fault has been passed over. What shows only between them keeps nobody out either.
        catch (Exception e)
        {
            Log.Error(e, "The newer tables");
            GameDatabaseImpl.Instance = own;
        }
    }

    // The first failures are tried again unseen. After the third the player is told, and this version is left alone.
    void DownloadFailed(string bundle, Exception trouble)
    {
        StopRoutines();
        Log.Warning($"{bundle}: {trouble.Message}");
        if (fail_count < SilentFailures)
        {
            fail_count++;
            BeginAgain();
            return;
        }
        refused.Add(bundle);
        Report(trouble.Message);
        NativeManager.Instance.popupButtonSelected = _ => BeginAgain();
        NativeManager.Instance.ShowNativePopup(Localization.Get("868 Download failed"),
            Localization.Format("download.kept", NetEventAssetsDownload.ReasonOf(trouble), Auth.private_tag), Localization.Get("3 OK"));
    }

    void Report(string trouble)
    {
        var details = new AZRequestData().AddString("class", nameof(NetEventDownloadable)).AddString("message", trouble).AddString("url", download_url.Split('?')[0]);
        var record = new AZRequestData().AddString("type", "CLIENT_EXCEPTION").AddString("event", "download assetbundle")
            .AddNumber("ts", SyncTimeControl.Instance.epoch_now).AddObject("details", details);
        GameSparksHelpers.Request("LOG_SEND").SetEventAttribute("list", new List<AZData> { record }).SetEventAttribute("logType", 0).Send(null);
        fail_count = 0;
    }
}
