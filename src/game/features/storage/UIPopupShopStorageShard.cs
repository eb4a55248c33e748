using Engine;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>A kind of shard as it was when a list was made, and what the player can do with it.</summary>
public sealed record ShardCard(BuildingShardData shard_data, BuildingData building, int count, bool isNew)
{
    static GameSparksBuildingShard Service => GameSparksContents.Instance.building_shard;

    public int id => shard_data.id;

    int Owned => Service.GetCount(id);

    public static IEnumerable<ShardCard> All()
    {
        Service.CopyInventory(out var inventory);
        foreach (var shard in inventory)
            if (shard.data is { } kind && GameDatabaseSearch.Building(kind.building) is { } building)
                yield return new(kind, building, shard.count, shard.isNew);
    }

    /// <summary>An entry shows how many buildings the shards would make, unless it is marked as new.</summary>
    public static void ShowPossible(SceneObject entry, bool accent)
    {
        int possible = accent || Service.HasNew() ? 0 : Service.GetTotalNumThatCanBeMade();
        entry.GetWidgetHelper().SetActive("img_possible", possible > 0).SetText("txt_possible", possible);
    }

    /// <summary>Fills the template ShardCard. A shard that is painted has been seen.</summary>
    public void Paint<T>(UIWidgetHelper card, CardList<T> list)
    {
        bool ofEvent = shard_data.event_id >= 1, complete = Owned >= shard_data.count;
        bool locked = UIPopupShopStorage.LockShardItems.Contains(id);
        card.SetBuilding(building).SetActive("img_upgrade", false)
            .SetAtlasImage("img_icon", AssetHelper.GetLastResource(building.id))
            .SetActive("wdg_new_ribbon", ofEvent)
            .SetActive("wdg_special_ribbon", !ofEvent && BuildingHelper.IsSpecial(id))
            .SetText("txt_count", $"{Owned}/{shard_data.count}").SetActive("wdg_max", complete)
            .SetImageFill("img_gauge", complete ? 1 : Owned / (float)shard_data.count)
            .SetActive("img_shard_lock_button_on", locked).SetActive("img_lock_button", !locked)
            .SetActive("img_accent", list.IsAccent(id, Service.IsNew(id)));
        Service.RemoveNew(id);
    }

    /// <summary>Makes a building of every whole set. False when there is none.</summary>
    public bool Combine()
    {
        if (Owned < shard_data.count) UIToast.Message(Localization.Get("1533 Not enough shards."));
        int made = shard_data.count > 0 ? Owned / shard_data.count : 0, spent = made * shard_data.count;
        if (made < 1) return false;
        GameEvent.Use(id, spent);
        GameEvent.Obtain(building.id, made);
        GameEvent.Publish(BUILDING_OBTAIN_FROM_SHARD, building.id, made);
        USER.Archive.Instance.Flush();
        LogEventHelper.Building_ObtainFromShard(UserHelper.GetID(), UserHelper.GetName(),
            building.id, made, AssetHelper.GetCount(building.id), id, spent, Owned);
        UIPopupReward.Popup().SetTitle(Localization.Get("1531 New building")).Add(building.id, made).Open(true, false);
        return true;
    }

    /// <summary>Asks whether it should be kept out of the pot, or be allowed there again.</summary>
    public void AskToLock(Action changed)
    {
        if (UIPopupBase.IsTutorial) return;
        if (Owned < 1 || count < 1)
        {
            UIToast.Message(Localization.Get("1557 Nothing to lock."));
            return;
        }
        var (title, question) = UIPopupShopStorage.LockShardItems.Contains(id) ? ("1562 Unlock", "1558 Allow these shards in the pot?")
            : ("1555 Lock", "1556 Keep these shards out of...");
        UIPopupMessageSystem.Set(Localization.Get(title), null, Localization.Get(question),
            UIPopupMessageSystem.BUTTON_TYPE.CONFIRM_AND_CANCEL, () =>
            {
                UIPopupShopStorage.ToggleShardLock(id);
                changed();
            });
    }
}

/// <summary>The player's shards: to be put together, or kept out of the pot.</summary>
public class UIPopupShopStorageShard : UIStorageList<ShardCard>
{
    public SceneObject shard_shop_button = null!;

    public UIPopupShopStorageShard() => sort = (int)KZMShardStorageSort.LOW_COUNT;

    protected override SortOption[] Orders => SortOption.Shard;
    protected override UISortPopup SortPopup => shop.storage_shard_sort_popup;

    protected override CardList<ShardCard> NewList() => new(grid, search_input, Paint)
    {
        Id = shard => shard.id,
        Name = shard => shard.shard_data.name,
        Value = shard => StorageOrders.GetValue((KZMShardStorageSort)sort, shard.shard_data, shard.count,
            GameSparksContents.Instance.building_shard.IsNew(shard.id)),
        Rule = SearchRule.AsTyped,
        Nothing = "shard.none",
    };

    protected override IEnumerable<ShardCard> Rows(StoreTab tab) =>
        ShardCard.All().Where(shard => tab.Holds(shard.building));

    protected override int TakeFirst()
    {
        int first = UIPopupShopStorage.short_cuts_shard_id;
        UIPopupShopStorage.short_cuts_shard_id = 0;
        return first;
    }

    void Paint(UIWidgetHelper card, ShardCard shard) => shard.Paint(card, list);

    public override bool IsTabAccent() => GameSparksContents.Instance.building_shard.HasNew();

    public override void Build()
    {
        shard_shop_button.Active = EventHelper.CheckShardAble();
        GameEvent.Publish(POPUP_SHARD_OPEN, count: 1);
        base.Build();
    }

    /// <summary>The shard of a card; 0 when there is no such card.</summary>
    public int GetID(int index) => list.datas.ElementAtOrDefault(index)?.id ?? 0;

    public void OnSelectShard(SceneObject card)
    {
        if (!list.ItemOf(card).Combine()) return;
        list.Refresh();
        storage.AccentSetting();
        storage.PossibleSetting();
    }

    public void OnShardLock(SceneObject card) => list.ItemOf(card).AskToLock(list.Refresh);
    public void OnOpenShardShop() => UIPopupEventShop.OpenAt(UIPopupEventShop.TYPE.SHARD);
}
