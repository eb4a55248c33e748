using System.Collections;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

// Playing an offer's advert and paying for it. It runs here and not in the popup that asked, which may be closed
// meanwhile.
public partial class ActionGuestAdvertisment
{
    const float PauseBeforeReward = .3f;

    /// <summary>An advert is on the screen, or its reward about to open.</summary>
    public bool IsWatching { get; private set; }

    /// <summary>The screen from which an advert is watched.</summary>
    /// <param name="Purpose">For the game's log.</param>
    /// <param name="Ended">The offer is gone: paid for, or lost with a skipped advert.</param>
    public sealed record Viewer(object Popup, string Purpose, Action Ended);

    /// <summary>False without an offer, and when no advert is ready; one is asked for then.</summary>
    public bool Watch(ITEM? item, Viewer viewer)
    {
        if (IsWatching) return true;
        if (!IsLoaded())
        {
            if (Placement != null) Placement.Load(false);
            return false;
        }
        if (item == null) return false;
        var reward = item.Reward;
        IsWatching = true;
        BGMManager.Instance.AdStart();
        SoundManager2.Instance.AdStart();
        GameEvent.Publish(AD_SOUND_OFF);
        Placement.onFinished = () => OnAdsFinished(item, reward, viewer);
        Placement.onSkipped = () => OnAdsSkipped(item, viewer);
        Placement.Show();
        return true;
    }

    static void EndAdvert()
    {
        Placement.onFinished = null;
        Placement.onSkipped = null;
        BGMManager.Instance.AdEnd();
        SoundManager2.Instance.AdEnd();
    }

    void OnAdsSkipped(ITEM item, Viewer viewer)
    {
        EndAdvert();
        IsWatching = false;
        Remove(item.guest);
        UpdateCoolTime();
        viewer.Ended();
    }

    void OnAdsFinished(ITEM item, Item reward, Viewer viewer)
    {
        EndAdvert();
        StartRoutine(_ObtainAdvertisementReward(item, reward, viewer));
        LogEventHelper.KPI_WatchAdvertisement();
    }

    IEnumerator _ObtainAdvertisementReward(ITEM item, Item reward, Viewer viewer)
    {
        SceneTownWidget.Instance.Remove(item.slot.Object);
        yield return PauseBeforeReward;
        IsWatching = false;
        Remove(item.guest);
        UpdateWatchCount();
        UpdateCoolTime();
        item.guest.busy = true;
        viewer.Ended();
        UIPopupReward.Popup().SetTitle(Localization.Get("524 Reward")).Add(reward)
            .SetSave(true).SetComplete(Collected).Open(false);

        void Collected()
        {
            LogReward(reward, viewer);
            GuestLines.SaySoon(item.guest, GuestLines.AdThanks);
        }
    }

    static void LogReward(Item reward, Viewer viewer)
    {
        bool isCash = reward.id.IsCurrency(KZMType.BlueStone);
        var log = LogEvent.GetGameLogItem().AddString("type", $"{AssetHelper.GetBehaviour(reward.id, obtain: true)}");
        if (isCash) log.AddString("event", viewer.Purpose);
        log.AddNumber("count", reward.count).AddNumber("total", AssetHelper.GetCount(reward.id))
            .AddID(reward.id).AddClass(viewer.Popup).AddTimeStamp().Send(isCash);
    }
}
