using System.Collections;
using AzureClient;
using Engine;
using TOWN;

// Earlier forms of the visit, from before the second map. Each shows the main map.
public partial class GameSparksVisit
{
    const float LongestAdvertLoad = .5f;
    const int UsualVisitReward = 10006;

    static readonly List<string> keys = ["USER_Town", "USER_Land", "USER_Work", "USER_NPC", "USER_Guest"];
    static readonly List<string> keys2 = ["USER_Land"];

    static LogEventRequest OlderRequest(string eventKey, string visit_id, List<string> parts) => new LogEventRequest()
        .SetEventKey(eventKey).SetEventAttribute("_auth_token", visit_id).SetEventAttribute("_key", Keys(parts));

    /// <summary>The town alone.</summary>
    public void VISIT_TOWN2(string visit_id, bool isVisitToLikeRanking)
    {
        if (Refuses(alreadyThere: visit_id == data.id)) return;
        UIPageFriend.Instance.quick.IsVisitToLikeRanking = isVisitToLikeRanking;
        Ask(OlderRequest("VISIT_TOWN_2", visit_id, keys), state, null, reply =>
        {
            ReadTown(reply);
            OnVisit();
        });
    }

    /// <summary>The town and a friend's public stall.</summary>
    public void VISIT_TOWN3(string visit_id, Action? onTimeout, bool isVisitToLikeRanking, STATE state)
    {
        if (!MayLeave(alreadyThere: visit_id == data.id)) return;
        UIPageFriend.Instance.quick.IsVisitToLikeRanking = isVisitToLikeRanking;
        var request = OlderRequest("VISIT_TOWN_3", visit_id, keys)
            .SetEventAttribute("_load_market", IsPlayingFriend(visit_id) ? 1 : 0);
        Ask(request, state, onTimeout, reply =>
        {
            ReadTown(reply);
            ShowStalls(reply.GetGSData("market")?.GetGSData("data"), privateStall: null);
            OnVisit();
        });
    }

    public void VISIT_TOWN4(string visit_id, Action? onTimeout, bool isVisitToLikeRanking, bool isVisitToClan,
        STATE state)
    {
        if (!MayLeave(alreadyThere: visit_id == data.id)) return;
        UIPageFriend.Instance.quick.ComeFrom(isVisitToLikeRanking, isVisitToClan);
        Ask(WithStallsAndCenter(OlderRequest("VISIT_TOWN_4", visit_id, keys2), visit_id), state, onTimeout, Arrive);
    }

    /// <summary>The grades without the day's score.</summary>
    public void VISIT_LOAD_LIKE(Action? @event = null) => LoadLike(
        new LogEventRequest().SetEventKey("VISIT_LOAD_LIKE").SetEventAttribute("ID", data.id), leavesTrace: state != STATE.PROMOTION, _ => @event?.Invoke());

    /// <summary>Shows an advertisement before the town instead of after it.</summary>
    public IEnumerator OnVisit4()
    {
        if (Advertisement != null && InterstitialAdvertisement.next_ad_time < SyncTimeControl.Instance.Epoch)
        {
            if (!Advertisement.IsLoaded()) yield return AwaitAdvertisement();
            ShowAdvertisement();
            yield return null;
        }
        OnVisit();
    }

    static IEnumerator AwaitAdvertisement()
    {
        Advertisement!.Load();
        GameSparksItem.NetBlockOn(0, 0);
        for (float waited = 0; waited < LongestAdvertLoad && !Advertisement.IsLoaded(); waited += Time.Step)
            yield return null;
        GameSparksItem.NetBlockOff();
    }

    /// <summary>Every so many visits, tells of the reward that the operator has set.</summary>
    public void ShowAdvertsementInfoPopup()
    {
        var visit = new AZRequestData(NetEventFirebaseRemoteConfig.GetValue("advertisement")).GetGSData("visit");
        var reward = visit?.GetGSData("reward");
        if (!visit.GetBooleanOrDefault("enable", true) || !reward.GetBooleanOrDefault("enable")) return;
        var record = Services.purchase.adv;
        bool due = record.visit_count < 1;
        record.visit_count = due ? reward.GetIntOrDefault("step") : record.visit_count - 1;
        Services.purchase.SET_ADVERTISEMENT();
        if (!due || UIPopupEventNotice.Popup() is not { } notice) return;
        notice.SetItem(reward.GetIntOrDefault("item", UsualVisitReward), reward.GetIntOrDefault("count", 1));
        notice.Open();
    }
}
