using Engine;

/// <summary>Switches the effect of a camera by its key: "bloom" or "blur".</summary>
public class CameraPostProcessing : Component
{
    [Record]
    public class ITEM
    {
        public string key = "";
        public CameraEffect profile;
    }

    public ITEM[] items = [];
    public Camera main = null!;

    /// <summary>An unknown key changes nothing.</summary>
    public void Apply(string key)
    {
        if (Array.Find(items, item => item.key == key) is { } found) main.Effect = found.profile;
    }

    public void Clear() => main.Effect = CameraEffect.None;
    public bool IsApply(string key) => items.Any(item => item.key == key && item.profile == main.Effect);

    /// <summary>Back to what the power level asks for. Without a graphics card bloom costs too much to be on unasked.</summary>
    public void ApplyOption()
    {
        Clear();
        if (!Gpu.Software && USER.Option.Instance.GetCurrentPowerOptions() is { bloom: true, level: > 0 }) Apply("bloom");
    }

    protected override void OnQuit() => Camera.Grey = 0;
}
