using System.Numerics;
using Engine;

/// <summary>A pointing finger inside a popup, for a range of player levels. Above the range it is gone for good.</summary>
public class UINudge : Component
{
    [Record]
    public class LEVEL
    {
        public bool setting;
        public int min, max;

        static int Rank => USER.User.me.info.Rank;

        public bool IsUse() => min <= Rank && Rank <= max;
        public bool IsDelete() => setting && Rank > max;

        public void Setting(int min, int max)
        {
            this.min = min;
            this.max = max;
            setting = true;
        }
    }

    public LEVEL level = new();
    public SceneObject finger = null!;

    protected override void Start()
    {
        if (level.IsDelete()) Object.Destroy();
    }

    /// <param name="dir">The side from which it points: "left", "top", "right" or "bottom".</param>
    public void Show(Vector3 position, string? dir = null)
    {
        Hide();
        if (!level.IsUse()) return;
        Object.Position = position;
        finger.Angles = Vector3.UnitZ * (dir switch { "bottom" => 90, "right" => 180, "top" => 270, _ => 0 });
        finger.Active = true;
    }

    public void Hide()
    {
        finger.Active = false;
        if (level.IsDelete()) Object.Destroy();
    }

    public bool IsShow() => finger.Active;
}
