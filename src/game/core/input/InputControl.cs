using System.Numerics;
using Engine;

/// <summary>The player's touches read as one pointer. With two fingers on the screen nothing is pressed: that is a gesture.</summary>
public static class InputControl
{
    public static Vector3 GetPosition() => new(Input.Touches is [var first, ..] ? first.Position : Input.Mouse, 0);

    public static TouchPhase GetState(int n) => Input.Touches.Count == 1 ? Input.Touches[n].Phase : TouchPhase.Ended;
    public static bool GetButton(int n) => GetState(n) < TouchPhase.Ended;
    public static bool GetButtonDown(int n) => GetState(n) == TouchPhase.Began;

    /// <summary>Whether the pointer is on a button of the window, or on what stands out of it, such as its name below.</summary>
    public static bool IsOn(SceneObject button) => GetPosition() is var at && button.Get<Widget>()!.Canvas!.Hit(new(at.X, at.Y)) == button;

    /// <summary>The finger of a touch, -1 when there is none.</summary>
    public static int GetTouchID(int n) => Input.Touches.Count == 0 ? -1 : Input.Touches[n].Finger;
}
