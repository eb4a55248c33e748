using System.Numerics;
using Engine;
using TOWN;

/// <summary>
/// A finger that points at a popup's button while the player is new to it, and is gone for good afterwards.
/// </summary>
public class UINudge : Component
{
    public SceneObject finger = null!;
    public readonly LEVEL level = new();

    /// <summary>The player levels at which it shows.</summary>
    public class LEVEL
    {
        public bool setting;
        public int min, max;

        public bool IsUse() => UserHelper.GetRank() >= min && !IsDelete();
        public bool IsDelete() => setting && UserHelper.GetRank() > max;

        public void Setting(int min, int max)
        {
            this.min = min;
            this.max = max;
            setting = true;
        }
    }

    protected override void Start()
    {
        if (level.IsDelete()) Object.Destroy();
    }

    public bool IsShow() => finger.Active;

    /// <param name="dir">The side from which it points: "left", "top", "right" or "bottom".</param>
    public void Show(Vector3 position, string? dir)
    {
        Hide();
        if (!level.IsUse()) return;
        Object.Position = position;
        float angle = dir switch { "top" => 270, "right" => 180, "bottom" => 90, _ => 0 };
        finger.Rotation = Turn.FromAngles(new(0, 0, angle));
        finger.Active = true;
    }

    public void Hide()
    {
        if (level.IsDelete()) Object.Destroy();
        else finger.Active = false;
    }
}

/// <summary>A popup's hold on its finger, which may be gone.</summary>
/// <param name="levels">Picks the popup's range of levels.</param>
public class UINudgeHint(Func<TownNudge, TownNudge.DISTINCT> levels)
{
    /// <summary>Seconds after opening: the window has grown to its place by then.</summary>
    public const float Delay = .2f;

    public UINudge? main;

    public bool IsShow() => main == null || main.IsShow();

    public void Hide()
    {
        LevelSetting();
        if (main != null) main.Hide();
    }

    public void Show(SceneObject target, string dir = "bottom")
    {
        LevelSetting();
        if (main != null) main.Show(main.Object.Parent!.ToLocal(target.WorldPosition) + BesideItsWords(target), dir);
    }

    // A wide button may have another one below, and the hand must not lie on what either says.
    static Vector3 BesideItsWords(SceneObject target)
    {
        const float NearItsEnd = .41f;
        return target.Get<Widget>() is { } button && button.Width > 2 * button.Height ? Vector3.UnitX * (button.Width * NearItsEnd) : default;
    }

    void LevelSetting()
    {
        if (main == null || main.level.setting || TownNudge.Instance is not { } settings) return;
        if (levels(settings).level is [var min, var max, ..]) main.level.Setting(min, max);
    }
}
