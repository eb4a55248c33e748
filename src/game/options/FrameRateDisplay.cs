using Engine;

/// <summary>Tells a developer once a second how fast the game runs, and how much memory its objects take.</summary>
public class FrameRateDisplay : Component
{
    public Label label = null!;

    double seconds;
    int frames;

    protected override void Update()
    {
        frames++;
        seconds += Time.RealDelta;
        if (seconds < 1) return;
        label.Text = $"{frames / seconds:0} fps   {seconds * 1000 / frames:0.0} ms   "
            + $"{GC.GetTotalMemory(false) >> 20} MB";
        seconds = frames = 0;
    }
}
