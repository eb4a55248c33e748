using System.Numerics;
using Engine;
using MiniGame.SideScrolling;
using TOWN;

namespace Sunmere;

/// <summary>The lines of a journey about the mine, the wheels, the slot machines and the swim.</summary>
static class GameSteps
{
    const int MineChapter = 290001;

    static T Popup<T>(string name) where T : Component => UIPopupRoot.Instance.Find(name)!.Get<T>()!;
    public static MineGame Dig => Popup<MineGame>("town_mine");
    public static SideScrollingGame Swim => MinigameManager.Instance.Find<SideScrollingGame>("minigame_ted_swim")!;

    [Step("have the mine repaired")]
    public static void RepairMine()
    {
        if (SceneTown.Instance.FindBuilding(BuildingIds.BlockedMine) is not { } mine) return;
        mine.Init(BuildingIds.Mine, true);
        mine.Save();
    }

    [Step("have _ steps of the mine's chapter")]
    static void TellMineStory(int steps) => USER.User.me.chapter.SetIndex(MineChapter, steps);

    [Step("expect the miner at _")]
    static void MinerAt(Vector2 cell) =>
        Journey.Until(() => !Dig.IsPlay && Dig.player.position == cell, () => $"he is at {Dig.player.position}");

    /// <summary>One stroke or step on the way down, around what cannot be broken.</summary>
    public static void DigOn()
    {
        var (left, right, down) = (Dig.player.arrows[0], Dig.player.arrows[1], Dig.player.arrows[3]);
        var at = Dig.player.position;
        int way = Enumerable.Range(0, Dig.col).Where(Leads).MinBy(x => Math.Abs(x - at.X));
        (down.Active ? down : way < at.X ? left : right).Get<Button>()!.Click.Run();

        bool Leads(int column) => !Dig.GetBlock(new(column, at.Y + 1))!.isInvincibility;
    }

    [Step("dig down to _")]
    static void DigTo(int depth) => Journey.Until(() =>
    {
        if (Dig.IsPlay) return false;
        if (Dig.player.highest_record_y >= depth) return true;
        DigOn();
        return false;
    }, () => $"he is stuck at {Dig.player.position}", seconds: 3 * depth);

    [Step("expect a passable shaft from row _ to _")]
    static void ExpectRows(int first, int last)
    {
        var cells = Dig.map.list;
        if (cells[0].position.Y != first || cells[^1].position.Y != last)
            throw new Refusal($"it goes from {cells[0].position.Y} to {cells[^1].position.Y}");
        if (cells.Find(cell => cell.isInvincibility && (Blocks(cell, -1) || Blocks(cell, 1))) is { } trap)
            throw new Refusal($"unbreakable blocks touch corners at {trap.position}");

        static bool Blocks(MineBlock cell, int side) =>
            Dig.GetBlock(cell.position + new Vector2(side, 1)) is { isInvincibility: true };
    }

    /// <summary>Below the first rows the tables have several for each depth, and chance chooses among them.</summary>
    [Step("let each depth of the mine have its row _")]
    static void RigMine(int row) => GameDatabase.Instance.mineMapTable.ForEach(
        line => line.depth = line.depth.Chunk(MineMapTable.SIZE).ElementAtOrDefault(row - 1)?.ToList() ?? line.depth);

    static string Shaft =>
        string.Concat(Dig.map.list.Select(cell => $"{cell.position}{cell.health}{cell.sight}{cell.item_id}"))
        + Dig.player.position + Dig.work.Fuel;

    [Step("note the shaft")]
    static void NoteShaft() => Preferences.Set("journey.shaft", Shaft);

    [Step("expect the shaft as noted")]
    static void ExpectShaft() => Journey.Until(() => Preferences.Text("journey.shaft") == Shaft, "it is another");

    [Step("open every chest")]
    static void OpenChests()
    {
        var reveal = Popup<UIPopupTreasureCave>("town_cave").cave_reward_popup;
        Journey.Until(() => reveal.IsOpen, "no finds are shown");
        foreach (var chest in reveal.grid.Children.ToList()) Step.Play($"tap {chest.Name}");
    }

    [Step("let the fruit machine win")]
    static void RigMachine() => Popup<UIPopupCloverStore>("town_tip_mini_game").machine.isTutorial = true;

    [Step("let the fruit machine only lose")]
    static void EmptyPayTable() => GameDatabase.Instance.slotmachines.ForEach(line => line.rate = 0);

    [Step("let the fruit machine only win free plays")]
    static void RigFreePlays() => GameDatabase.Instance.slotmachines.ForEach(line => line.rate = line.multiple == 0 ? 100_000 : 0);

    [Step("play for a prize")]
    static void PlayForPrize()
    {
        var machine = Popup<UIPopupCloverStore>("town_tip_mini_game").prize_machine;
        Journey.Until(() =>
        {
            machine.OnPlayCurrency();
            return machine.multiple.Active;
        }, "it never wins", seconds: 60);
    }

    [Step("choose the left one _ times")]
    static void ChooseLeft(int times)
    {
        for (int i = 0; i < times; i++)
        {
            if (Popup<UIPopupTounament>("town_tournament").round_root.Active) Step.Play("tap round");
            Step.Play("tap img_left");
            Journey.Seconds(.5);
        }
    }

    /// <summary>Every slice of the daily wheel, so that a journey knows what it wins.</summary>
    [Step("let the wheel pay _ of _")]
    static void RigWheel(int count, int id)
    {
        foreach (var slice in GameDatabase.Instance.roulettes.SelectMany(row => row.rewards))
        {
            slice.id = id;
            slice.count = count;
        }
    }

    /// <summary>Every chest, and there is none as a bonus.</summary>
    [Step("let the cave's chests hold _ of _")]
    static void RigCave(int count, int id)
    {
        GameDatabase.Instance.treasure_cave_rewards_bonus.Clear();
        foreach (var row in GameDatabase.Instance.treasure_cave_rewards)
        {
            row.reward_id = id;
            row.shard_count = row.special_count = [count, count];
        }
    }

    [Step("let the tip boxes hold _ of _")]
    static void RigTipBoxes(int count, int id)
    {
        foreach (var content in GameDatabase.Instance.gachas.SelectMany(box => box.materials))
        {
            content.item = id;
            content.count = count;
        }
    }

    /// <summary>Beside the coins. Chance may else give what has just been used up.</summary>
    [Step("let the alchemy tent add _ of _")]
    static void RigTent(int count, int id)
    {
        foreach (var prize in GameDatabase.Instance.alchemy_rewards.SelectMany(row => row.rewards).SelectMany(group => group.list))
        {
            prize.id = id;
            prize.count = count;
        }
    }

    static BuildingWorkRandomBox Waterfall => SceneTown.Instance.build.GetBelow<BuildingWorkRandomBox>()!;

    /// <summary>They come in this order, whichever cards are picked.</summary>
    [Step("let the waterfall's first box begin with _ and then _ of _")]
    static void RigWaterfall(int first, int second, int id)
    {
        Waterfall.reward_list[1][0] = new(id, first, 1);
        Waterfall.reward_list[1][1] = new(id, second, 1);
    }

    [Step("fill the waterfall's first box the older way")]
    static void FillFromItemBoxes()
    {
        var popup = Popup<UIPopupRandomBox>("town_random_box");
        popup.MakeRewardList(1);
        popup.OpenBox();
        var prizes = Waterfall.reward_list[1];
        if (prizes.Count != BuildingWorkRandomBox.RowOf(0).count) throw new Refusal($"it holds {prizes.Count}");
        if (prizes.Find(prize => !GameDatabase.Instance.item_boxs.Exists(row => row.item_id == prize.id)) is { } odd)
            throw new Refusal($"{odd.id} is in no item box");
    }

    [Step("expect no running buff on the wheel")]
    static void ExpectFreshWheel()
    {
        var offered = USER.User.me.buff.wheel.items;
        if (offered.Count == 0) throw new Refusal("the wheel is empty");
        if (BuffHelper.GetActivedBuffList().Find(buff => offered.Contains(buff.id)) is { } running)
            throw new Refusal($"it offers {running.id}");
    }

    [Step("have _ spins made")]
    static void HaveSpun(int count) => SceneTown.Instance.FindBuildingWorkRoulette()!.count = count;

    [Step("expect the wheel on a running buff")]
    static void ExpectWheelTrue()
    {
        var wheel = Popup<UIPopupRoulette2>("town_roulette_buff");
        Journey.Until(() => !wheel.led.Active, "it still turns");
        var top = wheel.root.Children.MaxBy(slot => slot.Up.Y)!.GetWidgetHelper();
        var won = BuffHelper.GetActivedBuffList()[^1].Data!;
        if (top.GetSprite("img_icon")!.Image != won.resource || top.GetText("txt_effect")!.Text != $"{won.value}%")
            throw new Refusal($"the pointer is not on {won.name}");
    }

    /// <summary>Holds and lets go so as to meet the next thing of a kind.</summary>
    public static void Steer(SPAWN_OBJECT kind)
    {
        const float LookAhead = .35f;
        var ted = Swim.player.Object.Position;
        var next = Swim.pool.pooling_objects.Find(one => one.id == kind)!.activing_object
            .Where(thing => thing.Object.Position.X > ted.X).MinBy(thing => thing.Object.Position.X);
        bool dive = ted.Y + Swim.data.speed.Y * LookAhead > (next != null ? next.Object.Position.Y : 0);
        if (dive != Input.ButtonHeld(0)) Input.Feed(new(dive ? InputKind.Down : InputKind.Up, Screen.Size / 2));
    }

    [Step("swim into _ of _")]
    static void SwimInto(int count, string kind)
    {
        var wanted = Enum.Parse<SPAWN_OBJECT>(kind);
        Journey.Until(() =>
        {
            Steer(wanted);
            return Swim.data.object_collistion_count.GetValueOrDefault(wanted) >= count;
        }, "he has missed them", seconds: 30);
        if (Input.ButtonHeld(0)) Hand.Release();
    }

    [Step("swim until the air is gone")]
    static void SwimOut() => Journey.Until(() => Swim.data.end, "he swims on", seconds: 60);

    [Step("expect the result to count the missions")]
    static void ExpectTotal()
    {
        var run = Swim.data;
        if (!run.missions.Exists(mission => mission.isCompleted)) throw new Refusal("no mission was done");
        int total = run.point + run.missions.Where(one => one.isCompleted).Sum(one => one.reward);
        Step.Play($"expect text result/txt_score \"{total:N0}\"");
    }

    [Step("let the swim ask for _")]
    static void SwimTasks(string ids) =>
        GameDatabase.Instance.minigame_sidescrolling_mission.RemoveAll(row => !ids.Split(' ').Contains($"{row.id}"));

    [Step("expect the town's clock running")]
    static void ClockRuns() =>
        Journey.Until(() => SceneTownTimeOfDay.Instance.run && !Camera.Covered, "it stands, or the town is not drawn");
}
