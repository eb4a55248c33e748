using AzureClient;
using Engine;
using static GameSparksPurchase;

namespace TOWN;

/// <summary>The season shop: shards of the running themes, each card for a few purchases.</summary>
public class UIPopupStoreSeasonMyShop : UIPopupCashCardShop
{
    /// <summary>A shard costs this part of its building.</summary>
    const int ShardsOfPrice = 10;

    /// <summary>A new list for cash, and for an advertisement.</summary>
    public SceneObject[] refresh_buttons = [];

    /// <summary>An advertisement has been watched, and the back end has not taken the list that it pays for.</summary>
    bool _isOwed;

    protected override UIPopupEventShop.TYPE Tab => UIPopupEventShop.TYPE.SEASON_MYSHOP;
    protected override MYSHOP Record => Shop.season_my_shop;
    protected override bool NeedsNewList => Record.ShardIsTimeout() || HasUnknownCard;
    protected override string TimeLeft => Record.RemainShardTimeToString();
    protected override string PurchaseLog => "시즌카드상점 구매";

    static TownGlobalSetting.MY_SHARD_SHOP Setting => TownGlobalSetting.Instance.my_shard_shop;
    int RedrawCost => Setting.refresh_base_cost + Setting.refresh_increase_cost * Record.shard_refresh_count;

    protected override void NoteSeen() => Preferences.Set(SeasonShopSeen, Record.EndShardTime());

    protected override void Send(AZRequestData value, Action? stored = null, Action? refused = null, int price = 0, int bought = 0) =>
        Shop.SET_SEASON_MYSHOP_LOG(value, stored, refused, price, bought);

    static List<BuildingData> OnSaleNow()
    {
        Calendar.SetActive(SyncTimeControl.Calendar.DateTimeUtc, UserHelper.GetRank());
        return Candidates(Calendar.GetActiveEventIds()).FindAll(SellsAsShard);
    }

    /// <summary>Otherwise a new list has the same cards, and is sold for the shards that it brings.</summary>
    bool HasOtherCards => OnSaleNow().Count > items.Length;

    List<MYSHOP.ITEM> DrawList() => Draw(OnSaleNow()).ConvertAll(building => new MYSHOP.ITEM
    {
        id = BuildingHelper.GetBuildingToShard(building.id),
        price = Math.Max(1, building.my_shop_cash / ShardsOfPrice),
        reset = Dice.Range(Setting.purchase_min, Setting.purchase_max + 1),
    });

    /// <summary>What the treasure cave gives is to be found only there.</summary>
    public static bool SellsAsShard(BuildingData building) =>
        GameDatabaseSearch.BuildingShard(BuildingHelper.GetBuildingToShard(building.id)) is { } shard
        && !Tables.treasure_cave_rewards.Exists(reward => reward.reward_id == shard.id);

    AZRequestData Stock(List<MYSHOP.ITEM> slots, int redraws) => new AZRequestData()
        .AddNumber("time", Record.time).AddNumber("shard_refresh_count", redraws)
        .AddNumber("shard_adv_cool_time", Record.shard_adv_cool_time).AddObjectList("list", slots.ConvertAll(FaceUp));

    protected override void Generate()
    {
        Record.shard_refresh_count = 0;
        Record.list = DrawList();
        if (Record.list.Count > 0) SendNewList(NewList("reset", Stock(Record.list, redraws: 0)));
    }

    void Redraw(int redraws, int cost = 0, Action? stored = null)
    {
        const int Draws = 20;
        var slots = DrawList();
        // The same three are no new cards.
        for (int draw = 1; draw < Draws && HasOtherCards && slots.TrueForAll(slot => Record.list.Exists(old => old.id == slot.id)); draw++)
            slots = DrawList();
        // A card that comes again keeps the shards that were left of it.
        foreach (var slot in slots) slot.reset += Record.list.Find(old => old.id == slot.id)?.reset ?? 0;
        if (slots.Count == 0) Apologise();
        else Send(NewList("reset_by_cash", Stock(slots, redraws)), () =>
        {
            stored?.Invoke();
            Reveal();
        }, Apologise, cost);
    }

    public override void Refresh()
    {
        refresh_buttons[0].GetWidgetHelper().SetText("txt_price", Figures.Number(RedrawCost))
            .SetText("txt_label", Localization.Get(HasOtherCards ? "cards.redraw" : "cards.restock"));
        SetRefreshButton();
        base.Refresh();
    }

    void SetRefreshButton() => refresh_buttons[1].Active = _isOwed || RewardAdvertisement.CheckExtraShardReward();

    public void OnListRefresh()
    {
        int cost = RedrawCost;
        int redraws = Math.Min(Record.shard_refresh_count + 1, Setting.refresh_increase_count_max);
        if (HasOtherCards) Cash.AskToRenew(cost, UnlessOver(Pay));
        else Cash.AskToRestock(cost, UnlessOver(Pay));

        void Pay() => Redraw(redraws, cost, () =>
        {
            Cash.Spend(cost, "시즌카드상점 리셋", this);
            Cash.ShowSpent(cost, refresh_buttons[0]);
        });
    }

    public void OnRefreshAfterAdv()
    {
        var redeem = UnlessOver(() =>
        {
            _isOwed = true;
            Redraw(Record.shard_refresh_count, stored: () => _isOwed = false);
        });
        if (_isOwed) redeem();
        else RewardAdvertisement.ShowExtraShardReward(redeem, SetRefreshButton);
    }

    public void OnAdsShowDisableMessage() => UIToast.Message(Localization.Get("1582 No postcard just now."));

    protected override MYSHOP.ITEM Successor(MYSHOP.ITEM bought) =>
        new(Wire(bought)) { reset = Math.Max(0, bought.reset - 1), sold_out = bought.reset <= 1 };

    protected override void ShowBought(int index) => FillData(index);

    protected override void FillData(UIWidgetHelper card, int index)
    {
        base.FillData(card, index);
        var slot = Record.list[index];
        card.SetText("txt_rank", BuildingOf(slot.id).level)
            .SetText("txt_buy_count", $"{Localization.Get("1880 Shards left")}: {slot.reset}");
        ShowShards(card, slot.id);
    }
}
