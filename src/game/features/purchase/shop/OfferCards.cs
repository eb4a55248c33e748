using Engine;

namespace TOWN;

/// <summary>Fills the templates of layouts/lib/offers.xml.</summary>
public static class OfferCards
{
    extension(UIWidgetHelper widgets)
    {
        /// <summary>One card of "grid_offers" for each package. A card is named by its package's id.</summary>
        /// <param name="isOpen">Whether a package can be bought; always, without it.</param>
        /// <param name="more">Paints what else the card of this screen has.</param>
        public void ShowOffers(
            IEnumerable<PurchaseData> packages, Action<SceneObject> buy, Func<int, bool>? isOpen = null,
            Action<UIWidgetHelper, PurchaseData>? more = null) =>
            widgets.Get<UIRepeater>("grid_offers").Show(packages, (card, package) =>
            {
                card.Object.Name = $"{package.id}";
                card.SetText("txt_name", package.Title).SetAtlasImage("img_package", package.resource)
                    .SetRewards("wdg_rewards", package.values).SetTill(package, isOpen?.Invoke(package.id) ?? true)
                    .SetListener("btn_buy", () => buy(card.Object)).SetListener("wdg_sell", () => buy(card.Object));
                more?.Invoke(card, package);
            });

        /// <summary>The template Till: the store's price, or the mark of what has been bought.</summary>
        public UIWidgetHelper SetTill(PurchaseData package, bool open) =>
            widgets.SetText("txt_price", package.StorePrice).SetActive("btn_buy", open).SetActive("wdg_sell", !open);

        /// <summary>Today's gift has been taken: tells when there is another.</summary>
        /// <param name="end">The UTC tick with which these gifts end.</param>
        public UIWidgetHelper SetTaken(string label, long end)
        {
            bool isLast = end - SyncTimeControl.Calendar.DateTimeUtc <= TimeControl.LeftOfDay;
            return isLast ? widgets.SetText(label, Localization.Get("offers.taken")) : widgets.SetCountdown(label, Deadline.EndOfDay,
                wording: left => $"{Localization.Get("904 Renews in")}\n{UICountdown.TwoUnits(left)}");
        }

        /// <summary>The tag of a card that says how much more it holds than is usual.</summary>
        public UIWidgetHelper SetBonus(int percent) =>
            widgets.SetActive("wdg_sale", percent > 0).SetText("txt_sale", $"+{percent}%");
    }

    extension(UIWidgetEventEnd chip)
    {
        /// <param name="end">In UTC ticks; what has never begun has ended.</param>
        public void ShowEnd(long end) => chip.CountDown(SyncTimeControl.MomentOf(end + TimeControl.HOUR_9));

        /// <summary>Counts down to a tick of the server's clock.</summary>
        public void CountDown(long end, Action? onEnd = null)
        {
            chip.SetByEndTimeString(false, "", Localization.Get("903 Ends in"));
            chip.Object.GetWidgetHelper().SetCountdown("txt_time", Deadline.ServerTicks(end, null), onEnd);
        }
    }

    /// <summary>The package whose id is the card's name.</summary>
    public static T? OfCard<T>(this List<T> packages, SceneObject card) where T : PurchaseData =>
        packages.Find(package => package.id == StringUtility.GetID(card.Name));

    /// <summary>Gives a gift once a day, after the back end has noted the day.</summary>
    public static void TakeGift(int id, Item gift, SceneObject button, Action taken)
    {
        var shop = GameSparksContents.Instance.purchase;
        if (!shop.GetDailyPurchasable(id)) return;
        var from = UIPosition.Instance.GetLocalPosition(button);
        shop.SET_PURCHASE_LOG(id, gift, now =>
        {
            if (now) GameEvent.Obtain(gift.id, gift.count, from);
            else UIToast.Message(Localization.Get("attendance.later"));
            if (button != null) taken();
        });
    }
}
