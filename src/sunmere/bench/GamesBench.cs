using Engine;
using MiniGame.SideScrolling;
using TOWN;

namespace Sunmere;

/// <summary>The two games that move all the time, played over the full town.</summary>
static class GamesBench
{
    const double Frame = 16.6;

    [Bench("games", WindowMode.Offscreen)]
    static void Run()
    {
        TownBench.Start();
        GameSteps.RepairMine();
        Journey.Seconds(3);

        var mine = SceneTown.Instance.FindBuildingWorkMine()!;
        Bench.Report("games.mine.open", Bench.Time(1, () => mine.OpenPopup()).Median, "ms");
        Journey.Seconds(1);
        Report("games.mine", () =>
        {
            if (!GameSteps.Dig.IsPlay) GameSteps.DigOn();
        });
        Bench.Report("games.mine.depth", GameSteps.Dig.player.highest_record_y, "rows", atLeast: 5);
        UIPopupRoot.Instance.Close();

        UIPopupRoot.Instance.Open("town_minigame_scrolling")!.Get<UIPopupSideScrolling>()!.GameStart();
        Journey.Seconds(4);
        Report("games.swim", () => GameSteps.Steer(SPAWN_OBJECT.ITEM_POINT));
        Bench.Report("games.swim.score", GameSteps.Swim.data.point, "points", atLeast: 100);
    }

    static void Report(string name, Action play)
    {
        var frames = Bench.Time(720, () =>
        {
            play();
            Bench.Frame();
        });
        Bench.Report(name, frames.Median, "ms", atMost: Frame);
        Bench.Report(name + ".slow", frames.Slow, "ms", atMost: Frame);
    }
}
