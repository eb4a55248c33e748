namespace Engine.Tests;

public class ClickEchoes
{
    /// <summary>As X11 has told them, in milliseconds.</summary>
    [Theory]
    [InlineData("a short click, told twice", "down 0, up 1, (down 2), (up 2), down 300, up 301, (down 304), (up 304)")]
    [InlineData("a double click", "down 0, up 60, down 120, up 180")]
    public void A_click_is_heard_once(string what, string told)
    {
        var echo = new ClickEcho();
        var heard = told.Split(", ").Select(one =>
        {
            string[] words = one.Trim('(', ')').Split(' ');
            return echo.Repeats(0, words[0] == "down", (ulong)int.Parse(words[1]) * 1_000_000 + 1) ? $"({one.Trim('(', ')')})" : one.Trim('(', ')');
        });
        Assert.Equal((what, told), (what, string.Join(", ", heard)));
    }
}
