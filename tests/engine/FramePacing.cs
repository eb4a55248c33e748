namespace Engine.Tests;

public class FramePacing
{
    [Theory]
    [InlineData(.0165, 1.667)]      // a little faster than a step: never more than one
    [InlineData(.029, 2.9)]
    [InlineData(1 / 30d, 3.333)]
    [InlineData(2, 8.333)]          // hitches: five steps each
    public void A_hundred_pictures_are_worth_their_time(double secondsEach, float played)
    {
        World.Reset();
        Window.Closed = false;
        for (int i = 0; i < 100; i++) Window.CatchUp(secondsEach);

        Assert.Equal(played, Time.Now, tolerance: 2 * Time.Step);
        Assert.Equal(100 * secondsEach, Time.RealNow, tolerance: .001);
    }
}
