using System.Runtime.InteropServices;

namespace Sunmere;

/// <summary>
/// Windows opens a console for a program that was started by a click. Beside a game it is an empty black window, and whoever closes that ends
/// the game.
/// </summary>
static partial class OwnConsole
{
    const int Input = -10, Output = -11, Error = -12;

    /// <summary>Closes it, unless somebody has typed the command there.</summary>
    public static unsafe void Close()
    {
        int process;
        if (!OperatingSystem.IsWindows() || GetConsoleProcessList(&process, 1) != 1) return;
        FreeConsole();
        // Windows may give their numbers to files that are opened later, and what is said to nobody would end up in these.
        foreach (int stream in (ReadOnlySpan<int>)[Input, Output, Error]) SetStdHandle(stream, 0);
    }

    /// <summary>How many processes use this one's console, be there room for all of them or not.</summary>
    [LibraryImport("kernel32")]
    private static unsafe partial int GetConsoleProcessList(int* processes, int room);

    [LibraryImport("kernel32")]
    private static partial int FreeConsole();

    [LibraryImport("kernel32")]
    private static partial int SetStdHandle(int stream, nint handle);
}
