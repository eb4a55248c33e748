namespace Engine.Tests;

public class SmallCards
{
    /// <summary>Milliseconds: the display's beat, from picture to picture, what card and processor take of that in a window of 2160 rows.</summary>
    [Theory]
    [InlineData("a fast card", 16.7, 16.7, 5, 6, 2160)]
    [InlineData("one that runs slowly while it can, and misses a beat now and then", 16.7, 17.5, 14.5, 6, 2160)]
    [InlineData("a slow processor", 16.7, 30, 21, 24, 2160)]
    [InlineData("a slow processor whose card waits for its orders", 16.7, 30, 28, 28, 2160)]
    [InlineData("a display of 30 Hz", 33.3, 33.4, 24, 6, 2160)]
    [InlineData("pictures late for another reason", 16.7, 25, 7, 6, 2160)]
    [InlineData("a small card", 16.7, 28, 28, 8, 1440)]
    [InlineData("a small card that misses every other beat", 16.7, 33.3, 20, 8, 1440)]
    [InlineData("a very small card", 16.7, 70, 70, 20, 1080)]
    public void Only_a_card_that_is_too_slow_draws_fewer_rows(string what, double beat, double passed, double card, double processor, int rows)
    {
        var pace = new CardPace(2160);
        Play(pace, 30, passed, card, processor, beat);
        Assert.True(rows == pace.Rows, $"{what}: {pace.Rows}");
    }

    [Fact]
    public void A_hitch_changes_nothing()
    {
        var pace = new CardPace(2160);
        for (int i = 0; i < 20; i++)
        {
            Play(pace, 3, 16.7, 9, 6);
            pace.Note(1 / 60d, 1.5, card: 1.4, processor: .1);
        }
        Assert.Equal(2160, pace.Rows);
    }

    [Fact]
    public void A_card_that_was_busy_elsewhere_is_soon_given_all_rows_again_and_a_small_one_seldom_asked()
    {
        var pace = new CardPace(2160);
        Play(pace, 20, 40, 40, 8);
        Assert.Equal(1080, pace.Rows);
        Play(pace, 240, 16.7, 9, 8);
        Assert.Equal(2160, pace.Rows);

        Assert.InRange(Play(new(2160), 3600, 28, 28, 8), 2, 12);
    }

    [Fact]
    public void A_window_of_usual_size_keeps_its_rows()
    {
        var pace = new CardPace(1080);
        Play(pace, 60, 40, 40, 8);
        Assert.Equal(1080, pace.Rows);
    }

    // With fewer rows the card takes less, and the pictures come as soon as it allows. Gives back how often the rows have changed.
    static int Play(CardPace pace, double seconds, double passed, double card, double processor, double beat = 16.7)
    {
        int changes = 0;
        for (double played = 0; played < seconds;)
        {
            int rows = pace.Rows;
            double drawn = card * rows * rows / (2160 * 2160), next = rows == 2160 ? passed : Math.Max(beat, drawn);
            pace.Note(beat / 1000, next / 1000, drawn / 1000, processor / 1000);
            played += next / 1000;
            if (pace.Rows != rows) changes++;
        }
        return changes;
    }
}
