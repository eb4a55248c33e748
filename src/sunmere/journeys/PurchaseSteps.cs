using Engine;
using TOWN;

namespace Sunmere;

static class PurchaseSteps
{
    [Step("spend _ of _")]
    static void Spend(int count, int id) => GameEvent.Use(id, count);

    /// <summary>The most that the store's purse holds.</summary>
    [Step("have a full purse of vouchers")]
    static void FillPurse()
    {
        using var store = Backend.Store.AsItIs(Hosting.DatabaseFile!);
        store.Run("REPLACE INTO doc VALUES (?1, 'purse', ?2)", GameSparksHelpers.GetPlayerID(),
            $$"""{"cents":{{VoucherRules.Most}},"until":{{DateTimeOffset.MaxValue.ToUnixTimeMilliseconds()}}}""");
    }

    [Step("have a forged receipt for _")]
    static void Forge(int package)
    {
        Preferences.Set(PurchaseManager.RECEIPT_DATA, package);
        Preferences.Set(PurchaseManager.VEXA_ANDROID_PURCHASE_DATA, $$"""{"orderId":"1","package":{{package}}}""");
        Preferences.Set(PurchaseManager.VEXA_ANDROID_PURCHASE_SIGNATURE, "made at home");
    }

    [Step("forget the welcome week")]
    static void ForgetWelcomeWeek() => Preferences.Delete(UIPopupLandOpen.PackageShown);

    /// <summary>As an operator may; the shipped settings have them off.</summary>
    [Step("turn interstitials on")]
    static void TurnInterstitialsOn() => InterstitialAdvertisement.enable = InterstitialAdvertisement.visit_enable = true;
}
