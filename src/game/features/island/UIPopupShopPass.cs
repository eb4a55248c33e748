using Engine;

namespace TOWN;

/// <summary>Sells the pass of the island that is open, and shows what it pays.</summary>
public class UIPopupShopPass : UIPopupEventBase
{
    const int DailySlots = 3;

    public SceneObject main = null!;
    public UIWidgetEventEnd event_end = null!;

    [Runtime] public int event_id = -1;
    [Runtime] public PassPurchaseData? purchase_data;

    bool _ownedShown;

    bool Owned => Shop.pass.HasUpgradeablePass(event_id);

    public override void Open()
    {
        event_id = Calendar.GetUpgradableEventId();
        purchase_data = Tables.pass_packages.Find(row => row.event_id == event_id);
        main.Active = purchase_data != null;
        if (purchase_data == null) return;
        ButtonRefresh();
        if (Calendar.GetEvent(event_id) is not { } run) return;
        run.NoteSeen("open_pass_" + event_id);
        event_end.ShowEnd(run.end);
        RewardRefresh();
    }

    // A purchase that was interrupted may bring the pass at any time.
    protected override void Update()
    {
        if (purchase_data != null && Owned != _ownedShown) ButtonRefresh();
    }

    public bool IsBuyable() => event_id != -1 && event_id == Calendar.GetUpgradableEventId();
    /// <summary>A pass that was reserved for a later event waits.</summary>
    public bool IsActive() => Shop.pass.upgradeable.event_id < Shop.pass.upgradeable.reserve_event_id;
    public bool IsFree() => Calendar.GetEvent(event_id)?.is_free ?? false;
    public static BuildingWorkUpgradableBuilding2? GetBuilding() => BuildingWorkUpgradableBuilding2.Find();

    public void ButtonRefresh()
    {
        bool free = IsFree(), owned = _ownedShown = Owned, reserved = IsActive();
        string price = purchase_data!.StorePrice;
        Widgets.SetActive("btn_buy", !owned && !reserved).SetActive("btn_activate", !owned && reserved).SetActive("wdg_sell", owned)
            .SetText("txt_pass_price", free ? Localization.Get("23 Free") : price).SetText("txt_pass_sale_price", free ? $"[s]{price}[/s]" : "")
            .SetActive("txt_pass_sale_price", free).SetActive("wdg_free", free)
            .SetActive("btn_go", SceneTown.owner && (SceneTown.map_id >= 1 || GetBuilding() != null));
    }

    public void RewardRefresh()
    {
        for (int i = 0; i < DailySlots; i++)
        {
            var daily = purchase_data!.daily_values.ElementAtOrDefault(i);
            Widgets.SetActive($"img_daily_reward_{i}", daily != null);
            if (daily != null)
                Widgets.SetAtlasImage($"img_daily_icon_{i}", AssetHelper.GetResource(daily.id))
                    .SetText($"txt_daily_reward_{i}", Figures.Number(daily.count));
        }
        var totals = IslandStages.Of(event_id).Select(stage => stage.pass_reward).GroupBy(KindOf)
            .ToDictionary(kind => kind.Key, kind => kind.Sum(reward => reward.count));
        foreach (string kind in (string[])["cash", "starfall", "fireworks", "materia", "shard"])
        {
            int total = totals.GetValueOrDefault(kind);
            Widgets.SetActive("img_pass_" + kind, total > 0).SetText("txt_pass_" + kind, $"{total:N0}");
        }
    }

    static string KindOf(Item reward) => (KZMType)reward.id switch
    {
        KZMType.BlueStone => "cash",
        KZMType.DailyCoin => "starfall",
        _ when reward.id.IsIDType(KZMType.Shard) => "shard",
        _ when reward.id.IsIDType(KZMType.Scroll) => "materia",
        _ when GameDatabaseSearch.Material(reward.id) is { } material => material.type switch
        {
            ItemData.TYPE.FIREWORKS => "fireworks",
            ItemData.TYPE.NORMAL => "materia",
            _ => "",
        },
        _ => "",
    };

    public void OnBuy()
    {
        if (!IsBuyable() || Owned || Shop.notes_pass || Checkout.IsBusy()) return;
        LatePassRewards.Expect(event_id);
        var package = purchase_data!;
        if (!IsFree()) Checkout.Buy(this, package, OfferCheck.None, null);
        else Shop.SET_PASS_LOG(event_id, package.values, () =>
        {
            PurchaseManager.instance.unpaid.PurchaseData = package;
            PurchaseManager.instance.Pay();
        });
    }

    public void OnActive()
    {
        if (IsBuyable() && !Shop.notes_pass && !Checkout.IsBusy() && IsActive()) Begin(event_id, []);
    }

    /// <summary>The pass is the player's: it works from now on, and pays for the days before. That needs no open page.</summary>
    /// <param name="provided">The goods that came with it. They leave the day's limits alone.</param>
    public static void Begin(int bought, List<Item> provided)
    {
        foreach (var item in provided) USER.User.me.barn2.AddObtainedCount(item.id, -item.count);
        if (Shop.pass.HasUpgradeablePass(bought)) OnBuySuccess(bought);
        else Shop.SET_PASS_LOG(bought, () => OnBuySuccess(bought), () => UIPopupMessageSystem.Set(Localization.Get("451 Notice"), null,
            $"{Localization.Get("448 It could not be completed")}.\n{Localization.Get("store.kept")}", UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL));
    }

    static void OnBuySuccess(int bought)
    {
        LogEventHelper.PurchaseDuckIslandPass(bought);
        bool mailed = LatePassRewards.Settle(bought);
        UIPopupReward.WhenCollected(() =>
        {
            if (!mailed) OnPurchaseMsgOk();
            else UIPopupMessageSystem.Set(Localization.Get("451 Notice"), null, Localization.Get("1621 Earlier pass rewards are in..."),
                UIPopupMessageSystem.BUTTON_TYPE.CONFIRM, OnPurchaseMsgOk);
        });
    }

    static void OnPurchaseMsgOk()
    {
        if (SceneTown.owner && SceneTown.map_id == 0 && UIPopupRoot.Instance.IsOpen("town_event_shop")) OnOpenPassPopup();
    }

    public void OnMove()
    {
        if (!SceneTown.owner) return;
        if (SceneTown.map_id == 0) OnOpenPassPopup();
        else Maps.AskToGo(Maps.Sunmere, EventSquare.Index);
    }

    static void OnOpenPassPopup()
    {
        UIPopupRoot.Instance.Close("town_event_shop");
        if (SceneTown.Instance.FindBuilding(EventSquare.Index) is not { } island) return;
        SceneTown.Instance.camera.MoveTo2(island.Object.WorldPosition, 0);
        SceneTown.Instance.BuildingSelect(island);
    }

    public void OnShowTooltip(SceneObject icon)
    {
        string? title = icon.Name switch
        {
            "img_pass_cash" => AssetHelper.GetName((int)KZMType.BlueStone),
            "img_pass_starfall" => AssetHelper.GetName((int)KZMType.DailyCoin),
            "img_pass_materia" => Localization.Get("1105 Materials"),
            "img_pass_fireworks" => Localization.Get("1635 Fireworks"),
            "img_pass_shard" => Localization.Get("1637 Shards"),
            ['i', 'm', 'g', '_', 'd', 'a', 'i', 'l', 'y', .., var index] =>
                purchase_data?.daily_values.ElementAtOrDefault(index - '0') is { } daily ? AssetHelper.GetName(daily.id) : null,
            _ => Localization.Get("34 Reward"),
        };
        if (title != null) UIWidgetToolTip.Instance.Begin().AddTitleOnCenter(title).End().Show(icon, new(0, 50, 0));
    }
}
