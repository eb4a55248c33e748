/*
 * Checks countdowns and a row-reusing list on the widgets of one popup, by stepping the game world
 * frame by frame. xUnit builds a new instance for each test, so the constructor resets the world
 * and opens the popup first, and Dispose resets the world again. The tests change widgets through
 * the helper or a TypedList, let frames pass with Wait, then read back what the widgets hold.
 */
using Engine;

namespace Game.Tests;

/// <summary>The kit of widgets, in the layout that shows them all.</summary>
public sealed class WidgetKit : IDisposable
{
    readonly UIWidgetHelper _widgets;

    public WidgetKit()
    {
        World.Reset();
        Layouts.Open();
        World.Step();
        _widgets = UIPopupRoot.Activate<UIPopup>("kit_sampler")!.Object.GetWidgetHelper();
        _widgets.SetActive("wdg_letters", true);
        World.Step();
    }

    public void Dispose() => World.Reset();

    ReuseGrid Grid => _widgets.Get<ReuseGrid>("grid_letters");

    static void Line(UIWidgetHelper row, int number) => row.SetText("txt_line", number);

    static void Wait()
    {
        for (int frame = 0; frame < 3; frame++) World.Step();
    }

    [Fact]
    public void A_countdown_stays_within_its_length_and_ends_once()
    {
        const long End = 1_800_000_000;
        int ended = 0;
        _widgets.SetCountdown("slider_time", Deadline.EpochSeconds(End, TimeSpan.FromMinutes(10)), () => ended++,
            UICountdown.Watch);

        // With 300 of 600 seconds left the bar is at .5; a day left is capped to ten minutes and
        // 0.
        Assert.Equal(("00:05:00", .5f, 0), At(secondsBefore: 300));
        Assert.Equal(("00:10:00", 0, 0), At(secondsBefore: 86_400));
        // A part of a second rounds up, so zero shows only once time has run out.
        Assert.Equal("00:00:01", At(secondsBefore: .2).Text);
        Assert.Equal(("00:00:00", 1, 1), At(secondsBefore: -5));

        (string Text, float Bar, int Ended) At(double secondsBefore)
        {
            // The cast comes after the multiplication, so .2 seconds survives as 200 milliseconds.
            SyncTimeControl.Instance.SetTime((long)((End - secondsBefore) * 1000));
            Wait();
            var bar = _widgets.Get<Slider>("slider_time");
            return (bar.Object.GetBelow<Label>()!.Text, bar.Value, ended);
        }
    }

    [Fact]
    public void A_row_that_is_used_again_forgets_its_countdown()
    {
        bool ended = false;
        _widgets.SetCountdown("txt_value", Deadline.EpochSeconds(0, null), () => ended = true);
        // Plain text must cancel the countdown, or later frames could overwrite it or run the
        // callback.
        _widgets.SetText("txt_value", "Sold");
        Wait();
        Assert.Equal(("Sold", false), (_widgets.GetText("txt_value")!.Text, ended));
    }

    [Fact]
    public void A_list_asks_once_for_more_when_its_end_is_seen()
    {
        int asked = 0;
        var list = new TypedList<int>(Grid, Line);
        list.Show(Enumerable.Range(0, 50), () => asked++);
        Wait();
        Assert.Equal(0, asked);

        var last = list.ScrollTo(number => number == 49)!;
        list.Refresh();
        Wait();
        Assert.Equal(1, asked);

        list.Append([50, 51]);
        // ItemOf also accepts a child of a row, and appending leaves that row's item unchanged.
        Assert.Equal((52, 49), (Grid.Count, list.ItemOf(last.Children[0])));
    }

    [Fact]
    public void Rows_of_different_heights_follow_each_other_after_a_search()
    {
        // Heights cycle through 60, 80, 100 and 120.
        var list = new TypedList<int>(Grid, Line) { Height = number => 60 + number % 4 * 20, SearchText = n => $"{n}" };
        list.Show(Enumerable.Range(0, 1000));
        list.Search("77");
        Assert.Equal(775, list.ItemOf(list.ScrollTo(number => number == 775)!));
        Wait();

        var rows = Grid.Live.OrderBy(live => live.Key).Select(live => live.Value.Get<Widget>()!).ToList();
        // At least three rows guarantee that the next check compares two pairs or more.
        Assert.InRange(rows.Count, 3, 6);
        // Y grows upwards from row centres, so neighbours lie 6 units apart, bottom edge to top
        // edge.
        Assert.All(rows.Zip(rows.Skip(1)), pair => Assert.Equal(6, Edge(pair.First, -1) - Edge(pair.Second, 1), .01f));

        static float Edge(Widget row, int side) => row.Object.Position.Y + side * row.Height / 2f;
    }
}
