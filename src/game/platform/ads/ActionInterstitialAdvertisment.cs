namespace TOWN;

/// <summary>Spaces the interstitials out. The town shows none of its own accord yet.</summary>
public static class ActionInterstitialAdvertisment
{
    /// <summary>Epoch milliseconds before which none is shown.</summary>
    public static long next_interstitial_adv_time;
}
