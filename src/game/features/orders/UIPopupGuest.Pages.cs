using Engine;
using static System.TimeSpan;

namespace TOWN;

// The pages of an advert's offer and of a wait.
public partial class UIPopupGuest
{
    static ActionGuestAdvertisment Adverts => ActionGuestAdvertisment.Instance;
    static long Now => SyncTimeControl.Instance.date_time_now;

    [Record]
    public class ADVERTISEMENT
    {
        public SceneObject main = null!, bonus_item = null!;
        /// <summary>Its children are the slots of the day's rounds.</summary>
        public SceneObject rounds = null!;
        public UIWidgetEventEnd event_end = null!;
        [Runtime] public ActionGuestAdvertisment.ITEM? item;

        long _secondsShown;

        public bool showing_ads => main.Active && Adverts.IsWatching;

        public void Open(ActionGuestAdvertisment.ITEM offer)
        {
            item = offer;
            main.Active = true;
            main.GetWidgetHelper().SetText("txt_desc", GuestLines.Pick(GuestLines.Ad));
            event_end.SetByEndTimeString(false, "", Localization.Get("904 Renews in"));
            _secondsShown = -1;
            Build(offer);
        }

        void Build(ActionGuestAdvertisment.ITEM offer)
        {
            var reward = offer.Reward;
            rounds.Active = !offer.IsBonus;
            bonus_item.Active = offer.IsBonus;
            foreach (var (i, slot) in rounds.Children.Index())
                OrderPainter.Round(slot.GetWidgetHelper(), "", offer.data.list[i], i, offer.data_index);
            OrderPainter.Round(bonus_item.GetWidgetHelper(), "", reward, round: 0, current: -1);
            bonus_item.GetWidgetHelper().SetText("txt_round", "");
            main.GetWidgetHelper()
                .SetAtlasImage("img_reward_icon", AssetHelper.GetResource(reward.id))
                .SetText("txt_reward_count", Figures.Gain(reward.count));
        }

        /// <summary>Counts down to the next day's list.</summary>
        public void Refresh()
        {
            long renewal = (GameSparksContents.Instance.purchase.adv.reset_time / TicksPerDay + 1) * TicksPerDay;
            long left = Math.Max(0, renewal - SyncTimeControl.Calendar.date_time_now);
            if (left / TicksPerSecond == _secondsShown) return;
            _secondsShown = left / TicksPerSecond;
            event_end.SetTime(StringUtility.toTime(left));
        }
    }

    public void ShowOffer(ActionGuestAdvertisment.ITEM? offer)
    {
        Widgets.SetText("txt_title", Localization.Get("order.ad.title"));
        if (offer == null) Close();
        else advertisement.Open(offer);
    }

    public void OnAdsShow()
    {
        if (advertisement.item is not { } offer) return;
        if (!Adverts.Watch(offer, new(this, "게스트 광고 보상", LeaveOffer))) UIToast.Message(Localization.Get("845 Please try again shortly."));
    }

    public void OnAdsCancel()
    {
        if (advertisement.showing_ads || advertisement.item is not { } offer) return;
        Adverts.Remove(offer.guest);
        Adverts.Waste();
        LeaveOffer();
    }

    void LeaveOffer()
    {
        advertisement.item = null;
        if (Object.Active) Close();
        if (guest_list != null) guest_list.list.AdsRefresh();
    }

    /// <summary>
    /// An offer of the day's list waits for the player; a bonus is gone once it has been passed over.
    /// </summary>
    void OnAdsClose()
    {
        if (advertisement.item is not { IsBonus: true } offer) return;
        Adverts.Remove(offer.guest);
        Adverts.UpdateCoolTime(NetEventFirebaseRemoteConfig.AdvertisementGuestExtraWasteTime());
        advertisement.item = null;
        if (guest_list != null) guest_list.list.AdsRefresh();
    }

    public void OnTooltip(SceneObject obj)
    {
        if (advertisement.item is not { } offer) return;
        var reward = obj == advertisement.bonus_item ? offer.Reward : offer.data.list[obj.SiblingIndex];
        OrderPainter.TellName(obj, reward.id);
    }

    [Record]
    public class KICK
    {
        public SceneObject main = null!;
        /// <summary>In ticks of the server's clock.</summary>
        [Runtime] public long end_time;

        Action? onComplete, onClose;
        long _secondsShown;

        public long GetRemain() => end_time - Now;
        public int GetCash() => TimeControl.Instance.toCash(GetRemain());

        /// <param name="complete">The rest of the wait has been paid for.</param>
        /// <param name="close">The wait is over, either way.</param>
        public void Open(long end, Action complete, Action close)
        {
            end_time = end;
            onComplete = complete;
            onClose = close;
            _secondsShown = -1;
            main.Active = true;
            main.GetWidgetHelper().SetText("txt_desc", GuestLines.Pick(GuestLines.Waiting));
        }

        public void Refresh()
        {
            long left = GetRemain();
            if (left < 1) onClose?.Invoke();
            else if (left / TicksPerSecond != _secondsShown)
            {
                _secondsShown = left / TicksPerSecond;
                OrderPainter.Wait(main.GetWidgetHelper(), left);
            }
        }

        public void OnComplete()
        {
            onComplete?.Invoke();
            onClose?.Invoke();
        }
    }

    public void ShowWait(int map, int guest)
    {
        var saved = GuestOrder.Events(map).Find(pending => pending.id == guest);
        Widgets.SetText("txt_title", Localization.Get("order.wait.title"));
        kick.Open(saved == null ? 0 : ActionGuestKick.EndOf(saved), EndWait, Close);

        void EndWait()
        {
            ActionGuestKick.Instance.EndWait(map, guest);
            if (guest_list != null) guest_list.list.Rebuild();
        }
    }

    public void OnKickQuickComplete() =>
        ActionGuestKick.SellRest(kick.end_time, kick.GetCash(), "게스트 대기시간 즉시완료", this, kick.OnComplete);
}
