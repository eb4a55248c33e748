using System.Collections;
using Engine;
using USER;

namespace TOWN;

// Each served order is a sale. At the goal of its step a reward is drawn, and nothing counts until that is collected.
public partial class BuildingWorkServiceBuilding
{
    const string SalesKey = "close_sales", RewardsKey = "close_rewards";
    const float BarSeconds = .2f, BarPause = .1f, BarLingers = 1;

    [Runtime] public int sales;
    /// <summary>What the last goal has earned, until it is collected.</summary>
    [Runtime] public List<Item> sale_rewards = [];

    public bool HasReward() => state == STATE.OPEN && sale_rewards.Count > 0;
    public int GetFullCloseSalesGoal() => upgrade_data?.sale_count ?? int.MaxValue;

    public override void Sales(int amount)
    {
        int goal = GetFullCloseSalesGoal();
        if (!SceneTown.owner || sale_rewards.Count > 0 && sales >= goal) return;
        sales += amount;
        if (sales >= goal) AddCloseRewards(DrawGoalRewards(upgrade_data!));
        Save(false);
        StopRoutines();
        StartRoutine(ShowSale(goal));
    }

    /// <summary>A sale of a building on the other map, of which only the record is at hand.</summary>
    public static void CountSaleInRecord(int id, long index)
    {
        var step = GameDatabase.Instance.building_service_upgrades.Find(row => row.id == id);
        if (step == null) return;
        // One that has been built and never been used has nothing to remember yet.
        User.me.work.Add(index);
        var record = User.me.work.Get(index)!;
        if (!string.IsNullOrEmpty(record.GetString(RewardsKey))) return;
        int sales = (record.GetInt(SalesKey) ?? 0) + 1;
        record.AddNumber(SalesKey, sales);
        if (sales >= step.sale_count) record.AddString(RewardsKey, GuestOrder.Write(DrawGoalRewards(step)));
        Archive.Instance.WorkUpdate(index);
    }

    /// <summary>Whether a building on the other map serves guests, and is not being upgraded.</summary>
    public static bool IsOpenInRecord(long index) => (STATE)(User.me.work.Get(index)?.GetInt("state") ?? 0) is STATE.CLOSE or STATE.OPEN;

    /// <summary>What a step pays at its goal: all its rewards, and each bonus by its chance.</summary>
    static IEnumerable<Item> DrawCloseRewards(BuildingServiceUpgradeData step) =>
        step.rewards.Concat(step.bonus_rewards.Where(bonus => bonus.v3 >= Dice.Range(0, 100)))
            .Select(reward => new Item(reward.v0, Dice.Range(reward.v1, reward.v2 + 1)));

    /// <summary>The same with what running events add.</summary>
    static List<Item> DrawGoalRewards(BuildingServiceUpgradeData step)
    {
        var rewards = DrawCloseRewards(step).ToList();
        var events = SceneTownReward.Instance;
        if (events != null) rewards.AddRange(events.ServiceComplete(step.sale_count, Dice.Range(0, 100)));
        return Item.Merge(rewards);
    }

    void AddCloseRewards(IEnumerable<Item> rewards) => sale_rewards = Item.Merge([.. sale_rewards, .. rewards]);

    public void AddCloseReward(int id, int count) => AddCloseRewards([new(id, count)]);

    IEnumerator ShowSale(int goal)
    {
        if (SceneTownWidget.Instance.Add("building_sales", Object, mark) is not NPCServiceSales gauge) yield break;
        if (sales < goal)
        {
            float before = (sales - 1f) / goal, next = (float)sales / goal;
            gauge.bar.Amount = gauge.bar_ghost.Amount = before;
            yield return Fill(gauge.bar_ghost, before, next);
            yield return BarPause;
            yield return Fill(gauge.bar, before, next);
            yield return BarLingers;
        }
        UpdateWidget();
    }

    static IEnumerator Fill(Sprite bar, float from, float to) =>
        UI.Progress.Over(BarSeconds, share => bar.Amount = float.Lerp(from, to, share));

    void CollectRewards()
    {
        int cash = sale_rewards.Where(reward => reward.id.IsCurrency(KZMType.BlueStone)).Sum(reward => reward.count);
        HandOut(Data.name);
        if (cash > 0) Cash.Gain(cash, "손님 주문 보상", this).Send(immediate: true);
        SetState(STATE.OPEN);
        UpdateWidget();
        Save(true);
        GameEvent.Publish(GameEvent.BEHAVIOUR.BUILDING_SERVICE_REWARD, building.ID, 1);
        SceneTown.BuildingLandUnselect();
    }

    /// <summary>Pays at once what the remaining sales of this step would, a draw for every so many of them.</summary>
    public void QuickUpgradeReady()
    {
        if (upgrade_data == null) return;
        int done = Math.Max(0, sales) / Data.quality;
        sales = GetFullCloseSalesGoal();
        sale_rewards = [];
        for (int draw = done; draw < sales / Data.quality; draw++) AddCloseRewards(DrawCloseRewards(upgrade_data));
        HandOut(Localization.Get("service.upgrade_reward"));
        upgrade_free_pass = true;
        Save(true);
    }

    void HandOut(string title)
    {
        var rewards = sale_rewards;
        sale_rewards = [];
        foreach (var reward in rewards) GameEvent.Obtain(reward.id, reward.count);
        UIPopupReward.Popup().SetTitle(title).AddList(rewards).Open(true);
    }
}
