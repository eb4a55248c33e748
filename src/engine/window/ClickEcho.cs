using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// X11 tells of a mouse button twice: for the mouse itself, and for the pointer that it moves. The window manager may hold the pointer's press back
/// until the button is up again, or keep it to move the window. So that press alone counts; of the releases, which may get lost outside the window, both.
/// </summary>
public sealed unsafe class ClickEcho
{
    public const int Press = 4, Release = 5;
    const int GenericEvent = 35;

    static readonly ClickEcho Heard = new();

    int _pointer;

    /// <summary>
    /// Whether this counts. Then it becomes the pointer's own, whatever moves that: SDL lets go only of what the same device has pressed, and takes no
    /// click from a pointer that a pen moves.
    /// </summary>
    /// <param name="kind">Press or release.</param>
    /// <param name="device">The mouse, or the pointer that it moves.</param>
    public bool Counts(int kind, int button, ref int device, ref int mouse)
    {
        if (button is >= 4 and <= 7) return true;       // the wheel, which SDL hears of the mouse alone
        if (device != mouse) _pointer = device;
        else if (kind == Press) return false;
        device = mouse = _pointer;
        return true;
    }

    internal static void Silence() => SDL_SetX11EventHook(&Take, 0);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool Take(nint _, nint told)
    {
        var any = (GenericEventCookie*)told;
        if (any->Type != GenericEvent || any->Kind is not (Press or Release) || any->Data == null) return true;
        var data = any->Data;
        return Heard.Counts(data->Kind, data->Button, ref data->Device, ref data->Mouse);
    }

    // As far as they are read. Type, number, sender and display come first in both.
    [StructLayout(LayoutKind.Explicit)]
    struct GenericEventCookie
    {
        [FieldOffset(0)] public int Type;
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public DeviceEvent* Data;
    }

    [StructLayout(LayoutKind.Explicit)]
    struct DeviceEvent
    {
        [FieldOffset(36)] public int Kind;
        [FieldOffset(48)] public int Device;
        [FieldOffset(52)] public int Mouse;
        [FieldOffset(56)] public int Button;
    }
}
