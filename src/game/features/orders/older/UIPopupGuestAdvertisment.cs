using System.Collections;
using Engine;

namespace TOWN;

/// <summary>
/// One guest's offer of a reward for an advert, without the day's list. Declining it uses the round up.
/// </summary>
public class UIPopupGuestAdvertisment : UIPopupOfSelection
{
    const long FreshTicks = 30 * TimeSpan.TicksPerSecond;
    const float LongestLoad = 10;

    ActionGuestAdvertisment.ITEM item = null!;

    static ActionGuestAdvertisment Adverts => ActionGuestAdvertisment.Instance;

    /// <summary>Shows the offer that stands in the town.</summary>
    public void Open()
    {
        if (Adverts.list is [var offer, ..]) Open(offer);
        else Close();
    }

    public void Open(ActionGuestAdvertisment.ITEM offer)
    {
        item = offer;
        OrderPainter.Portrait(Widgets, SceneTown.map_id, offer.guest.ID);
        Widgets.SetAtlasImage("img_reward_icon", AssetHelper.GetResource(offer.Reward.id))
            .SetText("txt_reward_count", Figures.Gain(offer.Reward.count));
        Begin();
    }

    public void OnShow()
    {
        if (!Adverts.Watch(item, new(this, "_ObtainReward", OnClose))) UIToast.Message(Localization.Get("845 Please try again shortly."));
    }

    /// <summary>Shows the advert, after fetching a new one for an offer that has waited.</summary>
    public IEnumerator _Show()
    {
        if (SyncTimeControl.Instance.date_time_now - item.time >= FreshTicks)
        {
            GameSparksItem.NetBlockOn(0, 0);
            RewardAdvertisement.Instance!.Load(true);
            double limit = Time.Now + LongestLoad;
            while (!Adverts.IsLoaded() && Time.Now < limit) yield return null;
            GameSparksItem.NetBlockOff();
        }
        OnShow();
    }

    public void OnCancel()
    {
        if (Adverts.IsWatching) return;
        Adverts.Remove(item.guest);
        Adverts.UpdateWatchCount();
        Adverts.UpdateCoolTime();
        OnClose();
    }

    public override void OnClose()
    {
        if (!Adverts.IsWatching) base.OnClose();
    }
}
