using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>Whether the graphics card keeps up with the window.</summary>
static unsafe partial class Window
{
    static CardPace _cardPace = new(0);
    /// <summary>Seconds that the last picture kept the processor busy, with the steps before it.</summary>
    static double _worked;

    static bool HasCardToFollow => Mode == WindowMode.Shown && !Gpu.Software;

    static void FollowCard(double passed)
    {
        // The player may be looking at another program that keeps the card busy.
        if (_isAside || Camera.Covered || !Is(SDL_WindowFlags.SDL_WINDOW_INPUT_FOCUS)) _cardPace.Pause();
        else _cardPace.Note(Math.Max(Quality.FrameSeconds, DisplaySeconds), passed, Gpu.PictureSeconds, _worked);
        Quality.RowsOfCard = _cardPace.Rows;
    }

    /// <summary>From one picture of the display to the next; 0 where it does not tell.</summary>
    static double DisplaySeconds
    {
        get
        {
            var mode = SDL_GetCurrentDisplayMode(SDL_GetDisplayForWindow(_window));
            return mode != null && mode->refresh_rate > 0 ? 1 / mode->refresh_rate : 0;
        }
    }

    /// <summary>For how long this thread has kept a processor busy. The clock would count what it has waited for the card, too.</summary>
    public static double ThreadSeconds
    {
        get
        {
            const int thisThread = -2, threadClock = 3, threadClockOfMac = 16;
            if (OperatingSystem.IsWindows()) return GetThreadTimes(thisThread, out _, out _, out long system, out long own) ? (system + own) / 1e7 : 0;
            ReadClock(OperatingSystem.IsMacOS() ? threadClockOfMac : threadClock, out var time);
            return time.Seconds + time.Nanoseconds / 1e9;
        }
    }

    readonly record struct Moment(long Seconds, long Nanoseconds);

    [LibraryImport("libc", EntryPoint = "clock_gettime")]
    private static partial int ReadClock(int clock, out Moment time);

    [LibraryImport("kernel32")]
    [return: MarshalAs(UnmanagedType.Bool)]
    private static partial bool GetThreadTimes(nint thread, out long began, out long ended, out long system, out long own);
}
