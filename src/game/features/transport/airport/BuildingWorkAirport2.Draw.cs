using USER;

namespace TOWN;

// All six boxes are drawn, so that one which opens later has its order. The goods are known one trip ahead.
public partial class BuildingWorkAirport2
{
    /// <summary>A bit for each trip of the cycle: whether it brings a bonus.</summary>
    const int BONUS_REWARD_RATE_TABLE = 0x1bf7ddfb;

    public override void SelectRecipe()
    {
        if (!SceneTown.owner) return;
        if (OrderDraw.Lesson is { } lesson) Prescribe(lesson);
        else if (OrderDraw.AirportRow is { } row) Draw(row);
    }

    void Prescribe(TownTutorial.AIRPORT lesson)
    {
        foreach (var (box, request, reward) in boxs.Zip(lesson.request, lesson.reward))
        {
            box.recipe.Set(request.id, request.count);
            box.reward.Set(reward.id, reward.count);
        }
        lesson.reserve.CopyTo(reserves);
        delivery_duration = lesson.delivery;
        delivery_time = 0;
        reset_time = SyncTimeControl.Instance.AddMinute(lesson.close);
        User.me.tutorial.Airport++;
    }

    void Draw(AirportData row)
    {
        int level = OrderDraw.SettledLevel;
        // An airport that has had no lesson would send empty boxes, and be paid for them.
        if (reserves[0] == 0 && boxs[0].recipe.id == 0) Reserve(row, level, []);
        foreach (var (box, id) in boxs.Zip(reserves))
        {
            box.recipe.count = 0;
            if (GameDatabaseSearch.Recipe(id) is not { } goods) continue;
            box.recipe.Set(id, OrderDraw.Pieces(OrderDraw.Between(row.status.min, row.status.max), goods.make_cash));
        }
        Reserve(row, level, level >= VarietyLevel ? [.. reserves] : []);

        var rewards = OrderDraw.Rewards(row, boxs.Length);
        foreach (var (box, reward) in boxs.Zip(rewards)) box.reward.Set(reward.id, reward.count);
        DrawBonus();

        int[] minutes = OrderDraw.RankRow.airport_delivery_times;
        delivery_duration = OrderDraw.Between(minutes[0], minutes[1]) * (int)TimeSpan.SecondsPerMinute;
        NoteNewOrder();
    }

    /// <summary>The first box asks for something recent, the others for what the player has long known.</summary>
    void Reserve(AirportData row, int level, HashSet<int> taken)
    {
        var cruise = SceneTown.Instance.FindBuildingWorkCruise();
        bool fishes = SceneTown.Instance.FindBuildingWorkFishing() != null;
        for (int i = 0; i < reserves.Length; i++)
        {
            // Nobody can fetch fish before the fishing port stands.
            var known = OrderDraw.AirFreight(row, level, recent: i == 0)
                .FindAll(goods => OrderDraw.IsOnOpenMap(goods) && (fishes || goods.id / BuildingWorkCruise.Category != BuildingWorkCruise.Fish));
            var fresh = known.Where(goods =>
                Level >= VarietyLevel && cruise != null && !cruise.Contains(goods.id) && !taken.Contains(goods.id));
            if ((OrderDraw.Pick(fresh) ?? OrderDraw.Pick(known)) is not { } drawn) return;
            reserves[i] = drawn.id;
            taken.Add(drawn.id);
        }
    }

    void DrawBonus()
    {
        bonus_reward.Reset();
        if (SceneTownReward.Instance == null) return;
        bonus_reward_index = (bonus_reward_index + 1) % BonusCycle;
        if ((BONUS_REWARD_RATE_TABLE >> bonus_reward_index & 1) == 0) return;
        var settings = TownGlobalSetting.Instance.airport;
        var table = GameSparksContents.Instance.clans.IsJoinClan()
            ? settings.bonus_reward_member_table : settings.bonus_reward_normal_table;
        bonus_reward_item_index = (bonus_reward_item_index + 1) % table.Count;
        bonus_reward.Set(table[bonus_reward_item_index], 1);
    }
}
