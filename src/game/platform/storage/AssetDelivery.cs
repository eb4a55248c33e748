using AzureClient;
using Engine;

/// <summary>Hands out the packs that belong to the game but do not come with it. The back end keeps them.</summary>
public static class AssetDelivery
{
    /// <summary>How many bytes are still to be fetched; 0 for a pack that is here, or that nobody offers.</summary>
    public static async Task<long> GetDownloadSize(string pack) =>
        await Offer(pack) is { } offer && !BundleCache.IsVersionCached(pack, VersionOf(offer)) ? offer.Size ?? 0 : 0;

    /// <summary>The pack, fetched if need be; null when nobody offers it.</summary>
    public static async Task<AssetBundle?> Retrieve(string pack, Action<float>? progress = null)
    {
        if (await Offer(pack) is not { } offer) return null;
        if (!BundleCache.IsVersionCached(pack, VersionOf(offer)))
            BundleCache.Keep(pack, VersionOf(offer), offer.Hash!, (await Http.Get(offer.Url!, progress)).Data);
        return new(BundleCache.Load(pack, VersionOf(offer)));
    }

    /// <summary>The pack as it was last fetched; null when it never was.</summary>
    public static AssetBundle? Kept(string pack) =>
        BundleCache.CachedVersion(pack) is { } version ? new(BundleCache.Load(pack, version)) : null;

    // A pack has no number of its own: another content is another version.
    static string VersionOf(GetDownloadableResponse offer) => offer.Hash![..16];

    static Task<GetDownloadableResponse?> Offer(string pack)
    {
        var answer = new TaskCompletionSource<GetDownloadableResponse?>();
        new GetDownloadableRequest().SetShortCode(pack).Send(reply =>
        {
            if (!reply.HasErrors) answer.SetResult(reply);
            else if (reply.ErrorWord() == "gone") answer.SetResult(null);
            else answer.SetException(reply.ErrorWord() == "timeout" ? new TimeoutException() : new HttpRequestException(reply.ErrorWord()));
        }, NetworkHelper.Patience);
        return answer.Task;
    }
}
