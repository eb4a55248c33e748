namespace Engine.Tests;

public class ClickEchoes
{
    /// <summary>As X11 tells them of a mouse and the pointer that it moves, with its milliseconds.</summary>
    [Theory]
    [InlineData("a window manager holds a short click back", "mouse down 10, mouse up 12, (pointer down 10), (pointer up 12)")]
    [InlineData("a long click", "mouse down 10, (pointer down 10), mouse up 90, (pointer up 90)")]
    [InlineData("a double click, both held back", "mouse down 10, mouse up 40, mouse down 80, (pointer down 10), (pointer up 40), (pointer down 80)")]
    [InlineData("a pointer that no mouse moves", "pointer down 10, pointer up 90")]
    public void A_click_is_heard_once(string what, string told)
    {
        const int Mouse = 4, Pointer = 2;
        var echo = new ClickEcho();
        var heard = told.Split(", ").Select(one =>
        {
            string[] words = one.Trim('(', ')').Split(' ');
            bool repeats = echo.Repeats(words[1] == "down" ? ClickEcho.Press : ClickEcho.Release, words[0] == "mouse" ? Mouse : Pointer, Mouse, 1, ulong.Parse(words[2]));
            return repeats ? $"({string.Join(' ', words)})" : string.Join(' ', words);
        });
        Assert.Equal((what, told), (what, string.Join(", ", heard)));
    }
}
