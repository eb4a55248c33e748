using Engine;
using TOWN;
using USER;
using static GameEvent.BEHAVIOUR;

namespace Sunmere;

/// <summary>
/// A burst of events in the full town, with every mission, achievement and bingo block open to count them.
/// </summary>
static class MissionBench
{
    const int Events = 1000, Rounds = 60, WarmUps = 3;

    /// <summary>What a busy town publishes: deeds that are counted, among news that nothing counts.</summary>
    static readonly GameEvent.BEHAVIOUR[] Kinds =
    [
        SERVICE_START, GOOD_OBTAIN_IN_FACTORY, GOOD_OBTAIN_IN_PRODUCT, OBSTACLE_REMOVE, GOLD_OBTAIN,
        NPC_SELECT, SERVICE_SALES, GUEST_SELECT, FACTORY_REGISTER, PRODUCT_REGISTER,
    ];

    [Bench("missions", WindowMode.Blind)]
    static void Run()
    {
        TownBench.Start();
        Journey.Seconds(1);
        User.me.info.Rank = UserHelper.GetRankMax();
        GameEvent.Publish(EXP_UPDATE);
        foreach (var mission in GameDatabase.Instance.missions.Where(row => !MissionHelper.IsBingo(row.id)))
            User.me.mission.Add(mission.id);
        Bench.Report("missions.held", User.me.mission.list.Count, "missions", atLeast: 90);

        // The runtime optimises what has run for a while; a town that is this busy has been played for hours.
        for (int i = 0; i < WarmUps; i++) Bench.Time(Rounds, Burst);
        Bench.Report("missions.burst", Bench.Time(Rounds, Burst).Median, "ms", atMost: 5);
        Bench.Report("missions.counted", User.me.mission.list.Count(item => item.IsComplete()), "missions", atLeast: 5);
    }

    static void Burst()
    {
        Reopen();
        for (int i = 0; i < Events; i++) GameEvent.Publish(Kinds[i % Kinds.Length], 0, 1);
    }

    // What has been reached counts no more, so every burst begins from nothing.
    static void Reopen()
    {
        foreach (var mission in User.me.mission.list) mission.values = [0, 0];
        foreach (var achievement in User.me.achievement.data) achievement.value = 0;
        User.me.daily_mission.Reset();
        foreach (var block in BuildingWorkDaily.bingo_blocks)
        {
            block.current = 0;
            block.state = USER.Mission.BINGO_STATE.UNABLE;
        }
    }
}
