using System.Collections;
using Engine;
using R3;
using UI;
using USER;
using static GameEvent.BEHAVIOUR;

namespace TOWN;

/// <summary>
/// Turns the events of obtaining and using into changes of the player's own assets, starts their flights to the HUD, and publishes what follows
/// from them. There is one for the whole run, started before whatever counts events, so that the counters see the new state.
/// </summary>
public class GameEventReceive : Component
{
    /// <summary>Flags of a recipe's attribute.</summary>
    const int ATTRIBUTE_RECIPE = 21, ATTRIBUTE_PRODUCT = 22, ATTRIBUTE_INGOT = 26, ATTRIBUTE_FISH = 29;
    const int QuietMilliseconds = 400, HoursBetweenReports = 6;
    const string ReportedValue = "SET_TOWNRANK_VALUE", NextReport = "SET_TOWNRANK_UPDATE_TIME";

    static readonly (KZMType Currency, GameEvent.BEHAVIOUR Obtain, GameEvent.BEHAVIOUR Use)[] PlainCurrencies =
    [
        (KZMType.Gold, GOLD_OBTAIN, GOLD_USE),
        (KZMType.BlueStone, CASH_OBTAIN, CASH_USE),
        (KZMType.Heart, HEART_OBTAIN, HEART_USE),
        (KZMType.Clover, CLOVER_OBTAIN, CLOVER_USE),
        (KZMType.Point, POINT_OBTAIN, POINT_USE),
        (KZMType.DailyCoin, DAILY_COIN_OBTAIN, DAILY_COIN_USE),
        (KZMType.ClubCoin, CLUB_COIN_OBTAIN, CLUB_COIN_USE),
        (KZMType.VipCoin, VIP_COIN_OBTAIN, VIP_COIN_USE),
    ];

    readonly Subject<int> onSendTownExp = new();

    protected override void Start()
    {
        GameEvent.Receive().Subscribe(Apply).AddTo(this);
        GameEvent.onPostLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => TownExpChanged()).AddTo(this);
        GameEvent.Receive(STORAGE_UPDATE, STORAGE_UPDATE_2).Bursts(QuietMilliseconds)
            .Subscribe(burst => GameEvent.onStorageUpdate.OnNext(burst[^1])).AddTo(this);
        onSendTownExp.Where(_ => SceneTown.owner).Bursts(QuietMilliseconds).Subscribe(_ => SendTownExp()).AddTo(this);
    }

    void Apply(GameEvent e)
    {
        switch (e.behaviour)
        {
            case GOODS_OBTAIN: ObtainGoods(e); break;
            case GOODS_USE: UseGoods(e); break;
            case BELL_OBTAIN: ObtainBells(e); break;
            case BELL_USE: WithMine(mine => mine.Use(e.count)); break;
            case EXP_OBTAIN: ObtainExp(e); break;
            case TOWN_EXP_OBTAIN: ObtainTownExp(e); break;
            case TOWN_EXP_LOSS: LoseTownExp(e); break;
            case BUILD_OBTAIN: ObtainBuilding(e); break;
            case BUILDING_SHARD_OBTAIN: ObtainShards(e); break;
            case BUILDING_SHARD_USE: UseShards(e); break;
            case BUFF_TICKET_OBTAIN: ObtainTickets(e); break;
            case BUFF_TICKET_USE: AssetHelper.AddCount(e.id, -e.count); break;
            case SCROLL_OBTAIN: ObtainScrolls(e); break;
            case BUILDING_COMPLETE: Celebrate(e.id); break;
            case SWITCH_USER: UIWidgetBuilding.ForgetUnseen(); break;
            default: ApplyPlainCurrency(e); break;
        }
    }

    static void ApplyPlainCurrency(GameEvent e)
    {
        foreach (var (currency, obtain, use) in PlainCurrencies)
        {
            if (e.behaviour == obtain) Earn(currency, e);
            else if (e.behaviour == use) AddAtOnce(currency, -e.count);
        }
    }

    // The HUD's counter rises when the flight lands.
    static void Earn(KZMType currency, GameEvent e)
    {
        AssetHelper.AddCount(currency, e.count);
        FlyCurrency(currency, e);
    }

    static void AddAtOnce(KZMType currency, int count)
    {
        AssetHelper.AddCount(currency, count);
        Show((int)currency, count);
    }

    static void Show(int currency, int count)
    {
        if (SceneTownCurrency.Instance != null) SceneTownCurrency.Instance.Add(currency, count);
    }

    static void FlyCurrency(KZMType currency, GameEvent e) => EarnManager.Create(currency, e.count, 0, e.position, e.space);
    static void FlyReward(GameEvent e) =>
        BaseObjectMovement.rewardCreate((KZMType)IDHelper.GetType(e.id), e.count, e.id, e.position, e.space);

    static void ObtainTickets(GameEvent e)
    {
        AssetHelper.AddCount(e.id, e.count);
        FlyReward(e);
    }

    static void ObtainGoods(GameEvent e)
    {
        AssetHelper.AddCount(e.id, e.count);
        if (GameDatabaseSearch.Item(e.id) is { } item)
        {
            FlyReward(e);
            if (KindObtained(item) is { } kind) GameEvent.Publish(kind, e.id, e.count);
        }
        GameEvent.Publish(GOODS_COUNT, e.id, AssetHelper.GetCount(e.id));
    }

    /// <summary>What else is told when a player gets such a thing.</summary>
    public static GameEvent.BEHAVIOUR? KindObtained(ItemData item) => ((KZMType)IDHelper.GetType(item.id), item) switch
    {
        (KZMType.Recipe or KZMType.Crop, RecipeData { attribute: var flags }) =>
            flags.Contains(ATTRIBUTE_FISH) && (flags.Contains(ATTRIBUTE_RECIPE) || flags.Contains(ATTRIBUTE_PRODUCT)) ? FISH_OBTAIN
            : flags.Contains(ATTRIBUTE_RECIPE) ? RECIPE_OBTAIN
            : flags.Contains(ATTRIBUTE_PRODUCT) || flags.Contains(ATTRIBUTE_INGOT) ? PRODUCT_OBTAIN : null,
        (KZMType.Material, { type: ItemData.TYPE.FIREWORKS }) => FIREWORKS_OBTAIN,
        (KZMType.Material, { type: ItemData.TYPE.NORMAL }) => MATERIAL_OBTAIN,
        _ => null,
    };

    static void UseGoods(GameEvent e)
    {
        AssetHelper.AddCount(e.id, -e.count);
        GameEvent.Publish(STORAGE_UPDATE);
        GameEvent.Publish(GOODS_COUNT, e.id, AssetHelper.GetCount(e.id));
    }

    // Bells are the mine's fuel: what it has recharged by itself is booked first.
    static void ObtainBells(GameEvent e)
    {
        if (e.count < 1) return;
        if (!WithMine(mine => mine.Flush())) BuildingWorkMine.FlushInRecord();
        Earn(KZMType.Bell, e);
    }

    /// <returns>False when the player's mine is not at hand: he is on the other map, or a guest in somebody's town.</returns>
    static bool WithMine(Action<BuildingWorkMine> change)
    {
        if (SceneTown.Instance == null || !SceneTown.owner || SceneTown.Instance.FindBuildingWorkMine() is not { } mine) return false;
        change(mine);
        mine.Save(false);
        return true;
    }

    void ObtainExp(GameEvent e)
    {
        int before = UserHelper.GetRank();
        AddAtOnce(KZMType.Exp, e.count);
        FlyCurrency(KZMType.Exp, e);
        int reached = UserHelper.GetRank();
        if (reached <= before) return;
        GameEvent.Publish(RANK_UP, reached);
        for (int level = before + 1; level <= reached; level++) RankUpReward(level);
        // The level's page holds the usual saves back. What has brought the level is still being booked.
        if (Archive.Instance != null) Archive.Instance.Flush();
        LogEvent.Send("RankUp");
        LogEventHelper.KPI_Rankup(reached);
    }

    /// <summary>Grants the rewards of a player level, without events or flights.</summary>
    public void RankUpReward(int level)
    {
        if (SceneTownCurrency.Instance != null) SceneTownCurrency.Instance.Unshown.Add(level);
        foreach (var reward in UserHelper.GetRankRewards(level))
        {
            AssetHelper.AddCount(reward.id, reward.count);
            if (reward.id.Is(KZMType.Building)) UIWidgetBuilding.AccentStorages.AddOnce(reward.id);
            if (!reward.id.IsCurrency(KZMType.BlueStone)) continue;
            Cash.Gain(reward.count, "레벨업 보상", this).AddID(level).Send(immediate: true);
        }
    }

    void ObtainTownExp(GameEvent e)
    {
        AddAtOnce(KZMType.TownExp, e.count);
        FlyCurrency(KZMType.TownExp, e);
        RaiseTownRank();
        TownExpChanged();
    }

    /// <summary>Gives the town the rank that its points have reached. A rank once reached is kept.</summary>
    public static void RaiseTownRank()
    {
        if (GameDatabase.Instance.deco_scores.FindLast(row => row.exp <= UserHelper.GetTownExp()) is not { } reached
            || UserHelper.GetTownRank() >= reached.rank) return;
        UserHelper.SetTownRank(reached.rank);
        GameEvent.Publish(TOWNRANK_UP, reached.rank, 1);
        GameEvent.Publish(TOWNRANK_UPDATE, count: 1);
        GameEvent.Publish(RESORT_RANK, 0, reached.rank);
        LogEvent.Send("TownRankUp");
    }

    void LoseTownExp(GameEvent e)
    {
        AddAtOnce(KZMType.TownExp, -e.count);
        TownExpChanged();
    }

    void TownExpChanged()
    {
        onSendTownExp.OnNext(0);
        StopRoutine(nameof(SetEventDecoScore));
        StartRoutine(nameof(SetEventDecoScore));
    }

    public IEnumerator SetEventDecoScore()
    {
        yield return 1f;
        GameEvent.Publish(EVENT_DECO_SCORE, count: 1);
    }

    /// <summary>Tells the ranking a changed town experience; it looks only once in some hours.</summary>
    public void SendTownExp()
    {
        if (SyncTimeControl.Instance.date_time_now < Preferences.Long(NextReport)) return;
        Preferences.Set(NextReport, SyncTimeControl.Instance.AddHour(HoursBetweenReports));
        if (Preferences.Int(ReportedValue) == UserHelper.GetTownExp()) return;
        Preferences.Set(ReportedValue, UserHelper.GetTownExp());
        GameSparksContents.Instance.ranking.SET_TOWNRANK2(SceneTown.map_id);
    }

    static void ObtainBuilding(GameEvent e)
    {
        BaseObjectMovement.BARN_ANIM_USE = false;
        AssetHelper.AddCount(e.id, e.count);
        FlyReward(e);
        GameSparksContents.Instance.item_book.Obtain(e.id, true);
    }

    static void ObtainShards(GameEvent e)
    {
        AssetHelper.AddCount(e.id, e.count);
        BaseObjectMovement.BARN_ANIM_USE = false;
        FlyReward(e);
        LogEventHelper.BuildingShard_Obtain(UserHelper.GetID(), UserHelper.GetName(), e.id, e.count, AssetHelper.GetCount(e.id));
    }

    static void UseShards(GameEvent e)
    {
        AssetHelper.AddCount(e.id, -e.count);
        LogEventHelper.BuildingShard_Use(UserHelper.GetID(), UserHelper.GetName(), e.id, e.count, AssetHelper.GetCount(e.id));
    }

    static void ObtainScrolls(GameEvent e)
    {
        AssetHelper.AddCount(e.id, e.count);
        BaseObjectMovement.Reset(0);
        FlyReward(e);
    }

    // Only the first copy of a feature or production building is worth a celebration, and it interrupts no other popup.
    static void Celebrate(int id)
    {
        if (GameDatabaseSearch.Building(id) is not { category: 0 or 1 } || SceneTown.Instance == null) return;
        if (BuildingHelper.GetBuildCount(id, include_install: true) > 1) return;
        if (UIPopupRoot.Instance == null || UIPopupRoot.Instance.Find("town_building_celebration") is not { } popup) return;
        if (popup.Active) popup.Send("AddWait", id);
        else if (!UIPopupRoot.Instance.IsOpen()) UIPopupRoot.Instance.Open(popup.Name, id);
    }
}
