using System.Numerics;
using Engine;

/// <summary>
/// Catches the second half of a double click whose first has opened or closed a window, paid for something or brought another button
/// under the pointer. For that moment it lies there itself.
/// </summary>
public class UIClickGuard : Component
{
    public const float DoubleClickSeconds = .4f;

    public SceneObject shield = null!;

    double _until;

    public static UIClickGuard Instance { get; private set; } = null!;

    protected override void Awake() => Instance = this;

    /// <summary>Does nothing unless it is a click that is being handled.</summary>
    public void Cover()
    {
        if (Pointer.Ui.ClickFrame != Time.Frame) return;
        _until = Time.RealNow + DoubleClickSeconds;
        shield.Position = UITools.GetPosition(new Vector3(Input.Mouse, 0));
        shield.Active = true;
    }

    protected override void Update()
    {
        if (Time.RealNow >= _until) shield.Active = false;
    }
}
