using System.Numerics;
using Engine;
using R3;
using TOWN;

namespace Game.Tests;

/// <summary>The shared dialogs and lists, in the game's own layouts.</summary>
public sealed class Dialogs : IDisposable
{
    readonly List<string> _diary = [];

    public Dialogs()
    {
        World.Reset();
        Layouts.Open();
        UIPopupBase.RestorePage = false;        // the HUD wants a town
        Wait(.1f);
    }

    public void Dispose() => World.Reset();

    Action Note(string what) => () => _diary.Add(what);
    string Diary => string.Join(' ', _diary);

    static void Wait(float seconds)
    {
        for (; seconds > 0; seconds -= Time.Step) World.Step();
    }

    [Fact]
    public void The_barn_sells_a_missing_material_at_the_price_of_its_own_row()
    {
        var page = UIPopupRoot.Activate<UIPopupSushiStorage>("town_storage")!.upgrade;
        int needed = AssetHelper.GetCount(40001) + 3;
        page.Open(new BuildingWorkBarn(), new() { material = [new() { id = 40001, count = needed, cost = 7 }] });
        Assert.Equal("21", page.main.GetBelow<UIMaterialSlot>()!.Object.FindDeep("txt_price")!.Get<Label>()!.Text);
    }

    [Theory]
    [InlineData("OnOk OnOk", "ok cancel")]
    [InlineData("Esc OnOk", "cancel")]
    public void A_message_is_answered_once(string pressed, string heard)
    {
        var dialog = UIPopupMessageSystem.Set("", "", "", 1, Note("ok"), Note("cancel"))!;
        foreach (var button in pressed.Split(' ')) dialog.Send(button);
        Assert.Equal((heard, false), (Diary, dialog.Active));
    }

    [Fact]
    public void A_toast_stands_under_an_open_window()
    {
        var dialog = UIPopupMessageSystem.Set("", "", "", 1, Note("ok"), Note("cancel"))!;
        UIToast.Message("Not now.");
        Wait(.5f);
        var (toast, window) = (UIToast.Instance.Object.GetBelow<UIToastItem>()!.board!, dialog.GetBelow<UIPopupWindow>()!.Get<Widget>()!);
        Assert.InRange(window.WorldCorners[0].Y - toast.WorldCorners[1].Y, 0, (toast.WorldCorners[1].Y - toast.WorldCorners[0].Y) / 2);
    }

    [Fact]
    public void A_toast_stays_until_it_can_be_read_or_the_player_goes_on()
    {
        UIToast.Message("The harbour master has written to the ferry line.");
        Wait(3);
        Assert.NotNull(UIToast.Instance.Object.GetBelow<UIToastItem>());
        Input.Feed(new(InputKind.Down, new(5, 5)));
        Wait(.1f);
        Assert.Null(UIToast.Instance.Object.GetBelow<UIToastItem>());
    }

    [Fact]
    public void An_answer_may_ask_the_next_question()
    {
        var cost = new CostData { type = KZMType.Gold, count = 5 };
        var dialog = UIPopupMessageCurrencySystem.Set("", "", "", cost, () => UIPopupMessageCurrencySystem.Set("", "", "", cost, Note("second")))!;
        dialog.Send("OnOk");
        Assert.True(dialog.Active);
        dialog.Send("OnOk");
        dialog.Send("OnOk");
        Assert.Equal("second", Diary);
    }

    [Theory]
    [InlineData("collected", false, "7 done")]
    [InlineData("collected", true, "done")]
    [InlineData("swept away", false, "7 done")]
    [InlineData("replaced", false, "7 done")]
    public void Rewards_are_booked_once_and_before_they_are_shown(string how, bool onlyShown, string heard)
    {
        using var listening = GameEvent.Receive(GameEvent.BEHAVIOUR.GOLD_OBTAIN).Subscribe(obtained => _diary.Add($"{obtained.count}"));
        var dialog = UIPopupReward.Popup().Add(KZMType.Gold, 7).SetComplete(Note("done")).Open(onlyShown, true);
        Assert.Equal(onlyShown ? "" : "7", Diary);
        dialog.OnReward();      // too early to count
        Wait(2);
        Assert.DoesNotContain("done", _diary);
        if (how == "collected") dialog.OnReward();
        else if (how == "replaced") UIPopupReward.Popup().Open(true);
        else UIPopupRoot.Instance.Close();
        Wait(2);
        Assert.Equal((heard, how == "replaced"), (Diary, dialog.Object.Active));
    }

    [Fact]
    public void Banners_that_waited_pass_a_hold()
    {
        var banners = UIPanelNotification.Instance;
        banners.RegisterSuccess("first");
        banners.RegisterSuccess("second");
        banners.Stop();
        banners.RegisterSuccess("held");
        Watch();
        Assert.Equal("first second", Diary);
        banners.StopRelease();
        banners.Next();
        Watch();
        Assert.Equal("first second held", Diary);

        void Watch()
        {
            for (int second = 0; second < 12; second++, Wait(1))
                if (banners.Object.GetAllBelow<Label>().Find(label => label.Name == "txt_name") is { } shown) _diary.AddOnce(shown.Text);
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_list_shows_the_entries_in_view(bool sideways)
    {
        var view = new SceneObject("view", UIPosition.Instance.pivot);
        view.Add(new Panel { Size = new(500), Clip = true });
        view.Add(new ScrollView { Horizontal = sideways, Vertical = !sideways });
        var list = new SceneObject("list", view) { Position = new(0, 250, 0) };
        list.Add(new ReuseGrid { Template = new("cell", list), Cell = new(100), Columns = 2 });
        var grid = list.Add<UIReuseGrid>();
        grid.ChangeItem([.. Enumerable.Range(0, 10_000).Select(_ => new ReuseGridData())]);

        grid.SetPostion(5000);
        var cell = grid.GetCellObject(5000)!;
        var seenAt = view.Parent!.ToLocal(cell.WorldPosition);
        Assert.True(Vector3.Distance(sideways ? new(-200, 50, 0) : new(-50, 200, 0), seenAt) < 1, $"{seenAt}");
        Assert.Equal(Enumerable.Range(5000, 12), grid.CellListData.Select(shown => shown.Index));

        grid.UpdateAllCellData();       // must not swap the row under a finger
        Assert.Same(cell, grid.GetCellObject(5000));
        grid.SetPosition(Vector2.Lerp(grid.GetCenterPosition(0), grid.GetCenterPosition(9999), .5f));
        Assert.InRange(grid.CellListData.Average(shown => shown.Index), 4998, 5002);
        grid.DataList.RemoveRange(3, 9997);
        grid.UpdateAllCellData();
        Assert.Equal([0, 1, 2], grid.CellListData.Select(shown => shown.Index));

        var clicked = new List<int>();
        foreach (var shown in grid.CellListData) shown.Object.Add<Trigger>().Click.Add(() => clicked.Add(shown.Index));
        grid.SendMessageFromCellList("OnClick", 1);
        grid.SendMessageFromCellList("OnClick", 3);
        Assert.Equal([1], clicked);
    }

    [Fact]
    public void Widgets_are_found_by_name()
    {
        var row = new SceneObject("@row");
        Label Put(string name, SceneObject parent) => new SceneObject(name, parent).Add<Label>();
        Label foreign = Put("txt_count", new("@inner", row)), first = Put("txt_count", new("plain", row));
        Label second = Put("txt_count", row), need = Put("txt_2", row);

        row.GetWidgetHelper().Optional.SetText("txt_absent", "x");
        Assert.Equal(0, Log.Errors);
        row.GetWidgetHelper().SetText("txt_absent", "x").SetImageGray("txt_count", true);
        Assert.Equal(2, Log.Errors);

        row.GetWidgetHelper().SetText("txt_count", 1200).SetText("txt_", 2, 3, 5);
        Assert.Equal(["", "1200", "", "[FF4800]3[-]/5"], new[] { foreign, first, second, need }.Select(label => label.Text));
        new UIPanelHelper(row).SetText("txt_count", 1200);
        Assert.Equal("1,200", first.Text);
    }
}
