namespace Engine.Tests;

public class ClickEchoes
{
    /// <summary>As X11 tells them of a mouse and the pointer that it moves, and what SDL makes of those that count.</summary>
    [Theory]
    [InlineData("a long click", "mouse down, pointer down, mouse up, pointer up", "down up")]
    [InlineData("a window manager holds a short click back", "mouse down, mouse up, pointer down, pointer up", "down up")]
    [InlineData("a double click, held back", "mouse down, mouse up, mouse down, pointer down, pointer up, mouse up, pointer down, pointer up", "down up down up")]
    [InlineData("a window manager moves the window", "mouse down, mouse up", "")]
    [InlineData("let go outside the window that the press brought forward", "mouse down, pointer down, mouse up", "down up")]
    [InlineData("a pointer that no mouse moves", "pointer down, pointer up", "down up")]
    public void A_click_is_heard_once(string what, string told, string heard)
    {
        const int Mouse = 4, Pointer = 2;
        var echo = new ClickEcho();
        List<string> clicks = [];
        foreach (string one in told.Split(", "))
        {
            string change = one.Split(' ')[1];
            int device = one.StartsWith("mouse") ? Mouse : Pointer, mouse = Mouse;
            bool counts = echo.Counts(change == "down" ? ClickEcho.Press : ClickEcho.Release, 1, ref device, ref mouse);
            // A button that is up already does not go up.
            if (counts && change != (clicks.LastOrDefault() ?? "up")) clicks.Add(change);
        }
        Assert.Equal((what, heard), (what, string.Join(' ', clicks)));
    }

    [Fact]
    public void The_wheel_is_the_mouses_own()
    {
        int device = 4, mouse = 4;
        Assert.True(new ClickEcho().Counts(ClickEcho.Press, 4, ref device, ref mouse));
        Assert.Equal((4, 4), (device, mouse));
    }
}
