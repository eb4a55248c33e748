using Engine;

namespace TOWN;

/// <summary>Packages that can each be bought once in a calendar month.</summary>
public class UIPopupMonthlyEvent : UIPopupEventBase
{
    /// <summary>The first tick of the next month.</summary>
    public static long EndOfMonth
    {
        get
        {
            var now = new DateTime(SyncTimeControl.Calendar.date_time_now);
            return new DateTime(now.Year, now.Month, 1).AddMonths(1).Ticks;
        }
    }

    public override void Open()
    {
        ViewSetting();
        Preferences.Set("open_monthly_event_package", EndOfMonth);
    }

    /// <summary>The month's packages of gold stand in a window of their own, beside these.</summary>
    public void OnWithGold() => UIPopupRoot.Instance.Open("town_month_package");

    public override void ViewSetting() => Widgets.ShowOffers(Tables.cash_packages, OnBuyPackage, Shop.GetPurchasable);

    public void OnBuyPackage(SceneObject card) =>
        Checkout.Buy(this, Tables.cash_packages.OfCard(card), OfferCheck.Monthly, ViewSetting, Checkout.LogPackage);
}

/// <summary>Packages that can each be bought once from Saturday to Friday.</summary>
public class UIPopupWeeklyEvent : UIPopupEventBase
{
    public override void Open()
    {
        ViewSetting();
        Preferences.Set("open_weekly_event_package", PackageRules.EndOfWeek(SyncTimeControl.Calendar.date_time_now));
    }

    public override void ViewSetting() => Widgets.ShowOffers(Tables.weekly_packages, OnBuyPackage, Shop.CheckWeeklyItem);

    public void OnBuyPackage(SceneObject card) =>
        Checkout.Buy(this, Tables.weekly_packages.OfCard(card), OfferCheck.Weekly, ViewSetting, Checkout.LogPackage);
}

/// <summary>The week of a young resort: a gift on each day, and packages that are sold once.</summary>
public class UIPopupSpecialEvent : UIPopupEventBase
{
    public override void Open()
    {
        Preferences.Set("check_special_package", 1);
        ViewSetting();
    }

    static bool IsGift(int id) => PackageRules.KindOf(id) == PackageKind.DailyGift;

    /// <summary>A gift has one value for each weekday, Sunday's first.</summary>
    static Item GiftOfToday(PurchaseData gift) =>
        gift.values.GetElementOrLast((int)new DateTime(SyncTimeControl.Calendar.date_time_now).DayOfWeek);

    static PurchaseData AsOfToday(PurchaseData package) =>
        IsGift(package.id) ? package.WithGoods([GiftOfToday(package)]) : package;

    static bool IsOpen(int id) => IsGift(id) ? Shop.GetDailyPurchasable(id) : Shop.CheckOnlyOneAble(id);
    public static bool HasGift => Tables.special_packages.Exists(package => IsGift(package.id) && package.values.Count > 0 && IsOpen(package.id));

    // A host's table may name a gift that holds nothing.
    public override void ViewSetting() => Widgets.ShowOffers(
        Tables.special_packages.Where(package => package.values.Count > 0).Select(AsOfToday), OnCard, IsOpen, Paint);

    static void Paint(UIWidgetHelper card, PurchaseData package)
    {
        // The other cards begin as copies of the gift's.
        if (!IsGift(package.id)) card.SetText("txt_sell", Localization.Get("228 Purchased"));
        else card.SetText("txt_price", Localization.Get("offers.free"))
            .SetTaken("txt_sell", EventHelper.special.GetEndTime() - TimeControl.HOUR_9);
    }

    void OnCard(SceneObject card)
    {
        if (IsGift(StringUtility.GetID(card.Name))) OnFree(card);
        else OnBuyPackage(card);
    }

    public void OnBuyPackage(SceneObject card) =>
        Checkout.Buy(this, Tables.special_packages.OfCard(card), OfferCheck.OnlyOne, ViewSetting, Checkout.LogPackage);

    public void OnFree(SceneObject card)
    {
        if (Tables.special_packages.OfCard(card) is not { } gift) UIToast.Message(Localization.Get("437 This offer is not available."));
        else OfferCards.TakeGift(gift.id, GiftOfToday(gift), card, ViewSetting);
    }
}

/// <summary>
/// The packages of the resort's birthday, each open once the one before it is bought, and a daily gift.
/// </summary>
public class UIPopupAnniversaryEvent : UIPopupEventBase
{
    /// <summary>The day's gift.</summary>
    public int free_id, free_count;
    /// <summary>Names the goods of one card.</summary>
    public SceneObject info = null!;

    Item free_item => new(free_id, free_count);

    static EventManager.ANNIVERSARY_PACKAGE Sale => Calendar.anniversary_package;
    /// <summary>The day's gift is noted under the first package's id.</summary>
    static int GiftId => Sale.ids.FirstOrDefault();
    public static bool HasGift => Shop.GetDailyPurchasable(GiftId);

    public override void Open()
    {
        Sale.NoteSeen("check_anniversary_package");
        OffInfo();
        ViewSetting();
    }

    public override void ViewSetting()
    {
        var packages = Sale.ids.Select(id => Tables.anniversary_packages.Find(row => row.id == id))
            .OfType<PurchaseData>();
        Widgets.ShowOffers(packages, OnBuyPackage, Shop.CheckOnlyOneAble, Paint);
        bool waiting = HasGift;
        Widgets.SetItem("wdg_gift", free_item).SetActive("btn_free", waiting).SetActive("txt_gift_taken", !waiting)
            .SetTaken("txt_gift_taken", TimeControl.toDateTime(Sale.end));
    }

    void Paint(UIWidgetHelper card, PurchaseData package)
    {
        int index = Sale.ids.IndexOf(package.id);
        bool locked = index > 0 && Shop.CheckOnlyOneAble(Sale.ids[index - 1]);
        card.SetText("txt_name", Localization.Format("196 Package {0}", index + 1))
            .SetBonus(Sale.dsicounts.ElementAtOrDefault(index))
            .SetActive("wdg_prev", locked).SetListener("btn_info", () => OnInfo(card.Object));
        if (locked) card.SetActive("btn_buy", false);
    }

    public void OnBuyPackage(SceneObject card) =>
        Checkout.Buy(
            this, Tables.anniversary_packages.OfCard(card), OfferCheck.OnlyOne, ViewSetting, Checkout.LogPackage);

    public void OnFree(SceneObject button) => OfferCards.TakeGift(GiftId, free_item, button, ViewSetting);

    public void OnInfo(SceneObject card)
    {
        if (Tables.anniversary_packages.OfCard(card) is not { } package) return;
        info.Active = true;
        Widgets.SetText("txt_detail", package.Title).Get<UIRepeater>("grid_detail")
            .Show(package.values, (line, item) => line.SetItem(item.id, item.count));
    }

    public void OffInfo() => info.Active = false;
}

/// <summary>A sale whose words, looks and goods all come from the operator.</summary>
public class UIPopupEventRemotePackage : UIPopupEventBase
{
    const string Patterns = "ui/pattern/";
    const int PatternCount = 4;

    public Picture back = null!;
    public ScrollView scroll = null!;
    public SceneObject npc_pivot = null!;
    public UIWidgetEventEnd event_end = null!;

    int id;
    SceneObject? npc;

    EventManager.REMOTE_EVENT? @event => Calendar.remote_events.Find(sale => sale.id == id);

    public UIPopupEventRemotePackage SetID(int id)
    {
        this.id = id;
        return this;
    }

    public override void Open()
    {
        Refresh();
        Widgets.Get<Flow>("grid_offers").LayoutNow();
        scroll.ResetPosition();
        if (@event != null) back.Texture = LoadPattern(@event.background_image);
    }

    public static Texture? LoadPattern(string path) =>
        (AnniversaryIcon.IsBareName(path) ? Resources.Load<Texture>(Patterns + path) : null)
        ?? Resources.Load<Texture>($"{Patterns}event_shop_pattern{Dice.Range(1, PatternCount + 1)}");

    public void Refresh()
    {
        if (@event is not { } sale) return;
        Widgets.SetText("txt_heading", sale.titles.GetValueOrDefault(Texts.Language))
            .SetText("txt_message", sale.messages.GetValueOrDefault(Texts.Language));
        ShowHost(sale.npc_portrait);
        Widgets.ShowOffers(sale.bundles.Select(Packages.Of), OnBuyPackage, Shop.CheckOnlyOneAble,
            (card, package) => card.SetBonus(sale.bundles.Find(bundle => bundle.id == package.id)!.discount));
        event_end.ShowEnd(sale.end);
    }

    void ShowHost(string name)
    {
        if (npc != null) npc.DestroyNow();
        if (AnniversaryIcon.IsBareName(name)
            && Resources.Load<SceneObject>("npc/portrait/portrait_" + name) is { } portrait)
            npc = CommonUtility.Instantiate(portrait, npc_pivot, default);
    }

    public void OnBuyPackage(SceneObject card)
    {
        Tables.remote_packages.Clear();
        if (@event?.bundles.ConvertAll(Packages.Of).OfCard(card) is { } package)
            Tables.remote_packages.Add(package);
        Checkout.Buy(this, Tables.remote_packages.FirstOrDefault(), OfferCheck.OnlyOne, Refresh);
    }
}
