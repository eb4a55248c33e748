using Engine;

namespace Sunmere;

static class InterfaceBench
{
    const int Rows = 10_000;

    /// <summary>The HUD under a popup full of rows: still, then scrolling fast.</summary>
    [Bench("ui", WindowMode.Offscreen)]
    static void Run()
    {
        FullTown.ShowHud();
        var list = OpenLongList();
        for (int i = 0; i < 60; i++) Bench.Frame();

        var still = Bench.Time(300, Bench.Frame);
        Bench.Report("ui.still", still.Median, "ms", atMost: 3);
        Bench.Report("ui.still.allocated", still.Bytes, "bytes", atMost: 0);

        var scrolling = Bench.Time(300, () =>
        {
            list.Scroll.MoveRelative(new(0, 23));
            Bench.Frame();
        });
        Bench.Report("ui.scrolling", scrolling.Median, "ms", atMost: 4);
        Bench.Report("ui.scrolling.slow", scrolling.Slow, "ms");
        Bench.Report("ui.scrolling.cells", list.Live.Count, "objects", atMost: 10);
    }

    [Step("open a long list")]
    static ReuseGrid OpenLongList()
    {
        var popup = SceneFiles.Place("layouts/bench/long_list", UIPopupRoot.Instance.layers[0])!;
        var grid = popup.GetBelow<UIReuseGrid>(inactive: true)!;
        string[] faces = ["p_mia", "p_ben", "p_leo", "p_sara", "p_otto", "p_yuna"];
        popup.Active = true;
        grid.update_item = (row, item) => row.GetWidgetHelper().SetAtlasImage("img_photo", faces[item.Index % faces.Length])
            .SetText("txt_name", "Guest ", item.Index + 1).SetText("txt_level", item.Index % 60 + 1);
        grid.ChangeItem([.. Enumerable.Range(0, Rows).Select(_ => new ReuseGridData())]);
        grid.InitData();
        return grid.Get<ReuseGrid>()!;
    }
}
