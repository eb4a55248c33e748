using System.Numerics;
using Engine;

/// <summary>
/// Catches the second half of a double click whose first has closed a window, so that it opens nothing behind it.
/// For that moment it lies under the pointer.
/// </summary>
public class UIClickGuard : Component
{
    const float DoubleClickSeconds = .4f;

    public SceneObject shield = null!;

    double _until;

    public static UIClickGuard Instance { get; private set; } = null!;

    protected override void Awake() => Instance = this;

    public void WindowClosed()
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
