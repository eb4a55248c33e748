using System.Diagnostics;
using Engine;
using TOWN;

namespace Sunmere;

static class StorageBench
{
    const int Kinds = 2000, FirstId = 20_054_000, KindsPerBlock = 1000, Block = 10_000_000;

    /// <summary>A storage of 2,000 different buildings: opening it, and scrolling fast.</summary>
    [Bench("storage", WindowMode.Offscreen)]
    static void Run()
    {
        var shop = ScreenShot.Show("town_shop:menu")!.Get<UIPopupShop>()!;
        Fill();
        for (int i = 0; i < 60; i++) Bench.Frame();

        long began = Stopwatch.GetTimestamp();
        shop.GoStorage();
        Bench.Frame();
        Bench.Report("storage.open", Stopwatch.GetElapsedTime(began).TotalMilliseconds, "ms", atMost: 50);

        var panel = (UIPopupShopStorageBuilding)shop.storage_panel.current_panel!;
        Bench.Report("storage.cards", panel.list.datas.Count, "cards", atLeast: Kinds);
        var scrolling = Bench.Time(600, () =>
        {
            panel.grid.Scroll.MoveRelative(new(0, 23));
            Bench.Frame();
        });
        Bench.Report("storage.scrolling", scrolling.Median, "ms", atMost: 4);
        Bench.Report("storage.scrolling.slow", scrolling.Slow, "ms");
    }

    // The game has fewer kinds, so its decorations are repeated under ids that follow all others.
    static void Fill()
    {
        var tables = GameDatabase.Instance;
        for (int i = 0; i < Kinds; i++)
        {
            var like = tables.building_decos[i % tables.building_decos.Count];
            int id = FirstId + i / KindsPerBlock * Block + i % KindsPerBlock;
            tables.buildings.Add(new BuildingDecoData
            {
                id = id,
                name = $"{like.name} {i}",
                resource = like.resource,
                grade = like.grade,
                level = like.level,
                category = like.category,
                sub_category = like.sub_category,
                x = like.x,
                y = like.y,
                town_exp = like.town_exp,
                map = like.map,
            });
            USER.User.me.building.AddCount(id, 1 + i % 7);
        }
    }
}
