using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>
/// X11 tells of a mouse button twice: for the mouse itself, and for the pointer that it moves. A window manager may hold the second back until
/// the button is up again, and then it looks like another click. Both bear the same time.
/// </summary>
public sealed unsafe class ClickEcho
{
    public const int Press = 4, Release = 5;
    const int GenericEvent = 35;

    static readonly ClickEcho Heard = new();

    readonly HashSet<(int Kind, int Mouse, int Button, ulong Time)> _told = [];

    /// <summary>Whether this has been told before.</summary>
    /// <param name="kind">Press or release.</param>
    /// <param name="device">The mouse, or the pointer that it moves.</param>
    public bool Repeats(int kind, int device, int mouse, int button, ulong time)
    {
        if (device != mouse) return _told.Remove((kind, mouse, button, time));
        _told.Add((kind, mouse, button, time));
        return false;
    }

    internal static void Silence() => SDL_SetX11EventHook(&Take, 0);

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static SDLBool Take(nint _, nint told)
    {
        var any = (GenericEventCookie*)told;
        if (any->Type != GenericEvent || any->Kind is not (Press or Release) || any->Data == null) return true;
        var data = any->Data;
        // The click that brings the window forward is heard of the pointer alone.
        if (SDL_GetKeyboardFocus() == null) return true;
        return !Heard.Repeats(data->Kind, data->Device, data->Mouse, data->Button, data->Time);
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
        [FieldOffset(40)] public ulong Time;
        [FieldOffset(48)] public int Device;
        [FieldOffset(52)] public int Mouse;
        [FieldOffset(56)] public int Button;
    }
}
