using System.Numerics;
using TOWN;
using USER;

namespace Sunmere;

/// <summary>Where something can be lost, and where he would seldom get by himself. The town is at rest, and nothing is open.</summary>
static partial class Fiddler
{
    const int Gardener = 29001, Crop = 33001, Plank = 54003, Scroll = 99001, MostGoals = 20, BingoBlocks = 9;

    /// <summary>Each tells what it has brought about, or nothing if the town has no room for it.</summary>
    static readonly Func<string?>[] Occasions =
    [
        ReachGoal, CollectGoals, PayRepair, CoverRuin, EarnReward, PlantBed, FinishShift, TakeJob, PutAway, Travel,
    ];

    /// <summary>In which a kill takes the most.</summary>
    static readonly Func<string?>[] Triumphs = [ReachLevel, CollectGoals, PayRepair];

    static readonly string[] Boards = ["town_mission_list", "town_attendence_mission"];
    static readonly string[] Prizes = ["btn_obtain", "row_prizes/img_reward", "img_obtain"];

    /// <summary>False if he is busy with something else.</summary>
    static bool TakeOccasion(Func<string?>[] among)
    {
        if (!AtHome || !SceneTown.owner || StorySteps.Leads) return false;
        if (among[Chance.Next(among.Length)]() is { } done) Remember(done);
        Journey.Seconds(.1);
        // Before he spends what it has brought.
        KeepBooks();
        return true;
    }

    static T? AnyOf<T>(IEnumerable<T> among) where T : class => among.ToList() is [_, ..] all ? all[Chance.Next(all.Count)] : null;

    /// <summary>At work, and not behind the marker of a building that waits to be opened.</summary>
    static IEnumerable<T> Works<T>() where T : BuildingWork =>
        SceneTown.Instance.build.GetAllBelow<T>().Where(static work => work.building.goWork == work);

    /// <summary>By a tap, while which nothing is saved.</summary>
    static string? ReachLevel()
    {
        var me = User.me.info;
        Hand.Tap(Anywhere());
        GameEvent.Obtain((int)KZMType.Exp, UserHelper.GetRankData(me.Rank).exp_total - me.Exp);
        return "reach the next level";
    }

    /// <summary>Of his missions, one.</summary>
    static string? ReachGoal()
    {
        if (AnyOf(User.me.mission.list.SelectMany(held => held.GetData()?.subjects ?? [])) is not { } goal) return null;
        GameEvent.Publish(goal.behaviour, goal.target, goal.count);
        return $"reach {goal.behaviour} of {goal.target} {goal.count} times";
    }

    /// <summary>All goals of the day, the week and the bingo board are reached, and he takes what they pay, up to a window that shows it.</summary>
    static string? CollectGoals()
    {
        foreach (var goal in BuildingWorkDaily.bingo_blocks.SelectMany(block => GameDatabaseSearch.Mission(block.id)?.subjects ?? []).ToList())
            GameEvent.Publish(goal.behaviour, goal.target, goal.count);
        foreach (PeriodMission period in (PeriodMission[])[User.me.daily_mission, User.me.weekly_mission])
            foreach (var goal in period.GetData()?.subjects ?? []) GameEvent.Publish(goal.behaviour, goal.target, goal.count);
        string popup = Boards[Chance.Next(Boards.Length)];
        if (!Doors.Open(UIPopupRoot.Instance.Find(popup)!, Chance)) return null;
        if (Chance.Next(2) == 0) TapAll("tab_1");
        for (int taps = 0; taps < MostGoals && _shown == "" && Prizes.Append($"blocks/{taps % BingoBlocks}").Any(prize => TapAll($"{popup}/{prize}")); taps++)
            Tread();
        return $"collect goals in {popup}";
    }

    static string? PayRepair()
    {
        if (AnyOf(Works<BuildingWorkRepair>().Where(ruin => ruin.time == 0 && ruin.Data.level <= UserHelper.GetRank())) is not { } ruin) return null;
        foreach (var need in ruin.Data.materials) AssetHelper.AddCount(need.id, need.count);
        AssetHelper.AddCount((int)ruin.Data.cost.type, ruin.Data.cost.count);
        UIPopupRoot.Instance.Open("town_repair", ruin);
        return TapAll("town_repair/btn_repair") ? $"pay the repair of {ruin.building.Index}" : null;
    }

    static string? CoverRuin()
    {
        if (AnyOf(Works<BuildingWork>().Select(work => work.building).OfType<Building>().Where(piece => piece.data is BuildingSystemData)) is not { } ruin)
            return null;
        FeatureSteps.HaveBuilding(Plank, ruin.tilePos + SceneTown.Instance.grid.TransformPoint2);
        GameEvent.Publish(GameEvent.BEHAVIOUR.DECO_SCORE_CALC);
        return $"lay a floor under {ruin.Index}";
    }

    static string? EarnReward()
    {
        if (AnyOf(Works<BuildingWorkServiceBuilding>().Where(work => work is { state: BuildingWorkServiceBuilding.STATE.OPEN, upgrade_data: not null }))
            is not { } service) return null;
        var storage = GameSparksContents.Instance.clans.box_storage;
        if (storage.boxs.Count < storage.capacity / 2 && Chance.Next(2) == 0) service.AddCloseReward(Scroll, 1);
        else service.AddCloseReward((int)KZMType.Gold, 1 + Chance.Next(50));
        service.Save(true);
        service.UpdateWidget();
        return $"earn a reward over {service.building.Index}";
    }

    static string? PlantBed()
    {
        if (AnyOf(Works<BuildingWorkGarden>()) is not { } bed || User.me.work.Get(bed.building.Index)?.GetInt("crop") > 0) return null;
        bed.Load(UserHelper.data_creator.AddInstance().AddNumber("crop", Crop).AddNumber("time", TimeControl.Now + TimeSpan.TicksPerHour));
        bed.Save(true);
        return $"plant bed {bed.building.Index}";
    }

    static string? FinishShift()
    {
        var staff = User.me.staff;
        if (SceneTown.Instance.FindBuilding(BuildingIds.StaffHouse) is not { goWork: { } house }) return null;
        if (staff.slot[0] == 0)
        {
            if (staff.GetSlotIndex(Gardener) >= 0) return null;
            if (staff.Find(Gardener) == null) staff.Add(Gardener);
            staff.SetSlot(0, Gardener);
            SceneTownStaff.Instance.Add(Gardener);
        }
        staff.Find(staff.slot[0])!.time_stamp = SyncTimeControl.Instance.date_time_now - TimeSpan.TicksPerDay;
        KeepBooks();
        UIPopupRoot.Instance.Open("town_staff", house);
        return TapAll("wdg_playing", "btn_release") ? "send somebody home" : "finish a shift";
    }

    /// <summary>After a reminder, and mostly of a kind that he has begun.</summary>
    static string? TakeJob()
    {
        const int RandomMission = 11;
        var all = GameDatabase.Instance.random_missions;
        var known = all.Where(jobs => jobs.values.Any(job => User.me.mission.GetValue(job, 0) > 0));
        if ((Chance.Next(3) > 0 ? AnyOf(known) : AnyOf(all)) is not { } jobs) return null;
        ActionTownNudge.Instance.onNudgeTutorialBegin.OnNext(new() { tutorial = [RandomMission, jobs.id] });
        Journey.Seconds(.1);
        if (User.me.mission.list.FindLast(held => jobs.values.Contains(held.id))?.GetData() is { subjects: [var goal, ..] })
            GameEvent.Publish(goal.behaviour, goal.target, 1 + Chance.Next(goal.count));
        return $"take a job of {jobs.id}";
    }

    static string? PutAway()
    {
        if (AnyOf(Works<BuildingWork>().Where(work => work is BuildingWorkServiceBuilding { sale_rewards.Count: > 0 } or BuildingWorkGarden)) is not { } work) return null;
        var place = work.building.Object.WorldPosition;
        TownSteps.LookAt(new(place.X, place.Z));
        Hand.Press(SceneTown.Instance.camera.Value.ToScreen(place).AsVector2());
        Journey.Seconds(.8);
        Hand.Release();
        return TapAll("btn_store", "message/btn_ok") ? $"put {work.building.Index} away" : null;
    }

    static string? Travel()
    {
        if (!User.me.map_state.IsOpen(1)) return null;
        Step.Play($"travel to map {1 - SceneTown.map_id}");
        AwaitGame();
        return "travel to the other map";
    }

    /// <summary>One after the other, as far as they come within reach.</summary>
    static bool TapAll(params string[] names)
    {
        foreach (string name in names)
        {
            Journey.Seconds(.5);
            if (Sight.Reach(new(name, false)) is not { } at) return name != names[0];
            Hand.Tap(at);
        }
        Journey.Seconds(.2);
        return true;
    }
}
