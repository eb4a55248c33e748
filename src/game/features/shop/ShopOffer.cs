namespace TOWN;

/// <summary>
/// A building as the shop can offer it to the player now. Its card, the sort orders and the answer to a pick all ask
/// this.
/// </summary>
public sealed class ShopOffer
{
    public ShopOffer(BuildingData data) : this(data, BuildingHelper.GetBuildCount(data.id, true)) { }

    public ShopOffer(BuildingData data, int count)
    {
        Data = data;
        Count = count;
        Total = BuildingHelper.GetBuildTotal(UserHelper.GetRank(), UserHelper.GetTownRank(), data.id);
        Last = BuildingHelper.GetBuildTotalLast(data.id);
        if (!Limited) return;
        _given = BuildingHelper.GetGivenCount(data.id);
        Total += _given;
        Last += _given;
    }

    readonly int _given;

    public BuildingData Data { get; }
    /// <summary>The copies that the player owns, standing or stored.</summary>
    public int Count { get; }
    /// <summary>The copies allowed now, and ever. Those that came with the land are allowed besides.</summary>
    public int Total { get; }
    public int Last { get; }

    public bool LevelReached => UserHelper.GetRank() >= Data.level;
    public bool Unlocked => LevelReached && UserHelper.GetTownRank() >= Data.tier;
    public bool Limited => BuildingHelper.hasLimited(Data.id) && Total != BuildingHelper.Unlimited;
    public bool AtLimit => Limited && Count >= Total;
    /// <summary>While no more are allowed, a copy that lies in the storage goes before any that costs cash.</summary>
    public (Shelf Shelf, int Id)? Waiting => Unlocked && AtLimit ? Shelf.Find(BuildingHelper.GetCopyIds(Data)) : null;

    public bool Free => SceneTown.free_object == Data.id;

    /// <summary>Some service buildings can be had beyond their last limit, for cash.</summary>
    public bool BeyondLimit => AtLimit && Count >= Last && Data is BuildingServiceData { limit_buyable: true };

    /// <summary>There is nothing to wait for: all are built, or lie in the storage.</summary>
    public bool Settled => Waiting != null || Unlocked && AtLimit && !BeyondLimit && NextStep == 0;

    string InStorage => Localization.Format("shop.in_storage", BuildingHelper.GetStoredCount(Data));

    /// <summary>The number that the card counts towards; 0 when it only says how many there are.</summary>
    public int ShownLimit => !Limited || BeyondLimit || USER.User.me.service_limit_release.HasId(Data.id) ? 0
        : Data is BuildingServiceData ? Math.Min(Total, BuildingHelper.GetServiceReleaseCount(Data.id))
        : Total;

    public CostData Price => BeyondLimit
        ? new(KZMType.BlueStone, ((BuildingServiceData)Data).limit_cash)
        : BuildingHelper.GetBuildCost(Data.id, Count) ?? Data.cost;

    /// <summary>
    /// The level of a workshop, else the town rank, at which one more is allowed; 0 when there is none.
    /// </summary>
    public int NextStep => Next?.rank ?? 0;

    BuildingCountData.ITEM? Next => BuildingHelper.GetBuildingCount(Data.id)?.list.Find(step => step.count + _given > Count);

    /// <summary>Why it cannot be had at any price; null when it can.</summary>
    public string? Refusal =>
        !Data.IsAreaInstallable() ? Localization.Get("1538 Not possible in this area.")
        : !LevelReached ? Localization.Format("shop.needs_level", Data.level)
        : !Unlocked ? Localization.Format("shop.needs_rank", Data.tier)
        : Waiting != null ? InStorage
        : !AtLimit || BeyondLimit ? null
        : NextStep == 0 ? Localization.Get("287 Build limit reached.")
        : Localization.Format(
            Data is BuildingProductData ? "shop.limit_until_level" : "shop.limit_until_rank", NextStep);

    /// <summary>The same in a word or two, for the card.</summary>
    public string? Obstacle =>
        !LevelReached ? Figures.Level(Data.level)
        : !Unlocked ? Localization.Format("hud.town_rank", Data.tier)
        : Waiting != null ? InStorage
        : !AtLimit || BeyondLimit ? null
        : NextStep == 0 ? Localization.Get("shop.all_built")
        : Localization.Format(Data is BuildingProductData ? "shop.more_at_level" : "shop.more_at_rank", NextStep);

    /// <summary>The town rank that is all that is missing; 0 when it is something else.</summary>
    public int MissingTownRank =>
        !LevelReached ? 0
        : !Unlocked ? Data.tier
        : AtLimit && !BeyondLimit && Data is not BuildingProductData ? NextStep
        : 0;

    /// <summary>Cash allows now what a later town rank would.</summary>
    public bool CanRaiseLimit => Unlocked && AtLimit && Waiting == null && NextStep > 0 && Data is BuildingServiceData { limit_cash: > 0 };

    void OfferToRaiseLimit(int price) => UIPopupMessageCurrencySystem.Set(Localization.Get("shop.raise_limit"), Data.resource,
        Localization.Format("shop.raise_limit.ask", NextStep, Next!.count + _given), new(KZMType.BlueStone, price), () =>
    {
        if (!AssetHelper.CheckCurrency(KZMType.BlueStone, price)) return;
        Cash.Spend(price, "건물 설치 제한 해제", Data.id, this);
        USER.User.me.build_limit.SetCount(Data.id, NextStep * BuildingHelper.LimitRaise);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUY_BUILD_INSTALL_LIMIT, Data.id, 1);
        UIToast.Message(Localization.Get("shop.raise_limit.done"));
    });

    /// <summary>Puts the building into the player's hand, or tells him why not. Placing it pays for it.</summary>
    public bool Pick()
    {
        if (CanRaiseLimit && Data.IsAreaInstallable())
        {
            OfferToRaiseLimit(((BuildingServiceData)Data).limit_cash);
            return false;
        }
        if (Refusal is { } refusal)
        {
            UIToast.Message(refusal);
            if (Unlocked && AtLimit && Data is not BuildingServiceData)
                GameEvent.Publish(GameEvent.BEHAVIOUR.GUIDE_BUILDING);
            return false;
        }
        UIPageStore.isStorage = false;
        GameEvent.Publish(GameEvent.BEHAVIOUR.POPUP_BUILDING_ITEM_SELECT, Data.id, 1);
        SceneTown.Instance.BuildingAdd(Data.id, false);
        return true;
    }

    /// <summary>How many workshops the player could build now without cash.</summary>
    public static int PossibleProducts() => UIPopupShopBuildingShopProduct.Workshops.Select(data => new ShopOffer(data))
        .Where(offer => offer.Unlocked && offer.Limited && offer.Price.type != KZMType.BlueStone)
        .Sum(offer => Math.Max(0, offer.Total - offer.Count));
}
