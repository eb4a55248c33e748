using Engine;
using R3;
using TOWN;

// Now and then a visit that brings the player something also brings an advertisement.
public partial class GameSparksVisit
{
    /// <summary>Visits until the next one.</summary>
    int advertisement_skip_step;
    /// <summary>One is due when the town has loaded.</summary>
    bool load_advertisement;

    static InterstitialAdvertisement? Advertisement => InterstitialAdvertisement.Instance;

    static bool IsTimeForAdvertisement => Advertisement != null
        && InterstitialAdvertisement.next_ad_time < SyncTimeControl.Instance.Epoch
        && ActionInterstitialAdvertisment.next_interstitial_adv_time < SyncTimeControl.Instance.Epoch;

    protected override void Start() => GameEvent.onLoadFinish.Where(_ => load_advertisement).Subscribe(_ =>
    {
        load_advertisement = false;
        OnShowAdvertisement();
    }).AddTo(this);

    static bool AdsCheck(string id, STATE state) =>
        !TownRichFriend.Exists(id) && (AdsFriendTakeCheck(id) || AdsPromoCheck(id, state));

    static bool AdsFriendTakeCheck(string id) => Acquaintance.IsFriend(id) && !Services.take.take.HasID(id);

    static bool AdsPromoCheck(string id, STATE state) => state == STATE.PROMOTION && Services.promotion.promotionList
        .Exists(post => post.GetString("playerId") == id && !post.GetBooleanOrDefault("giveScore"));

    void OnLoadAdvertisement()
    {
        if (!InterstitialAdvertisement.visit_enable || UserHelper.GetRank() < InterstitialAdvertisement.rank) return;
        if (advertisement_skip_step > 0)
        {
            advertisement_skip_step--;
            return;
        }
        advertisement_skip_step =
            Dice.Range(InterstitialAdvertisement.step_min, InterstitialAdvertisement.step_max + 1);
        load_advertisement = true;
        if (!IsTimeForAdvertisement) return;
        if (Advertisement!.IsLoaded()) ShowAdvertisement();
        else Advertisement.Load();
    }

    static void OnShowAdvertisement()
    {
        if (IsTimeForAdvertisement) ShowAdvertisement();
    }

    static void ShowAdvertisement()
    {
        Advertisement!.Show();
        GameEvent.Publish(GameEvent.BEHAVIOUR.ADV_INTERSTITIAL_SHOW, count: 1);
    }
}
