using System.Net.NetworkInformation;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using System.Text;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>What the game may know of the machine it runs on. Unseen, it finds the same display, language and battery on every one.</summary>
public static unsafe class Device
{
    static bool Hidden => Window.Mode != WindowMode.Shown;

    /// <summary>The same at each start on this machine, and of no use for anything else; "n/a" when the system tells no identity.</summary>
    public static string Id { get; set; } =
        Machine == "" ? "n/a" : Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes("sunmere device " + Machine)))[..32];

    public static string Name => Hidden ? "machine" : Environment.MachineName;
    public static string Model => $"{RuntimeInformation.OSArchitecture} computer with {Cores} cores";
    public static string Type => "Desktop";
    public static string SystemName => RuntimeInformation.OSDescription;
    /// <summary>In megabytes.</summary>
    public static int Memory => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);
    public static int Cores => Environment.ProcessorCount;

    /// <summary>Dots per inch of the player's display; 0 when that is unknown.</summary>
    public static float Dpi => Hidden ? 0 : SDL_GetDisplayContentScale(SDL_GetPrimaryDisplay()) * 96;

    /// <summary>The resolutions that the player's display offers, in its own order.</summary>
    public static List<(int Width, int Height, int Hertz)> DisplayModes
    {
        get
        {
            using var all = Hidden ? null : SDL_GetFullscreenDisplayModes(SDL_GetPrimaryDisplay());
            if (all == null) return [(Screen.Width, Screen.Height, (int)MathF.Round(1 / Time.Step))];
            var modes = new List<(int, int, int)>();
            for (int i = 0; i < all.Count; i++) modes.Add((all[i].w, all[i].h, (int)MathF.Round(all[i].refresh_rate)));
            return modes;
        }
    }

    /// <summary>The player's language as a code: "en", "ko"; Chinese as "zh-CN" or "zh-TW".</summary>
    public static string Language
    {
        get
        {
            using var preferred = Hidden ? null : SDL_GetPreferredLocales();
            if (preferred is not { Count: > 0 }) return "en";
            var (language, country) = (Marshal.PtrToStringUTF8((nint)preferred[0].language) ?? "en", Marshal.PtrToStringUTF8((nint)preferred[0].country));
            return language != "zh" ? language : country is "TW" or "HK" or "MO" ? "zh-TW" : "zh-CN";
        }
    }

    public static bool Online => Hidden || NetworkInterface.GetIsNetworkAvailable();

    /// <summary>What <see cref="OnCarrier"/> answers while no window is shown.</summary>
    public static bool CarrierOfHidden { get; set; }

    /// <summary>Whether the network is reached through a mobile carrier.</summary>
    public static bool OnCarrier => Hidden ? CarrierOfHidden : NetworkInterface.GetAllNetworkInterfaces().Any(static link =>
        link.OperationalStatus == OperationalStatus.Up
        && link.NetworkInterfaceType is NetworkInterfaceType.Wwanpp or NetworkInterfaceType.Wwanpp2);

    /// <summary>The battery's charge from 0 to 1, and whether it is being charged; a machine without one is full.</summary>
    public static (float Level, bool Charging) Battery
    {
        get
        {
            if (Hidden) return (1, false);
            int seconds, percent;
            var state = SDL_GetPowerInfo(&seconds, &percent);
            return (percent < 0 ? 1 : percent / 100f, state == SDL_PowerState.SDL_POWERSTATE_CHARGING);
        }
    }

    /// <summary>The game's version, "a.b.c".</summary>
    public static string Version => typeof(Device).Assembly.GetName().Version!.ToString(3);
    /// <summary>When this program was built, in local time.</summary>
    public static DateTime Built => File.GetLastWriteTime(Environment.GetCommandLineArgs()[0]);
    public static string Package => "sunmere";

    /// <summary>The system's own name for this machine, which must not leave it; "" when there is none.</summary>
    internal static string Machine
    {
        get
        {
            if (OperatingSystem.IsWindows())
                return Microsoft.Win32.Registry.GetValue(@"HKEY_LOCAL_MACHINE\SOFTWARE\Microsoft\Cryptography", "MachineGuid", null) as string ?? "";
            return File.Exists("/etc/machine-id") ? File.ReadAllText("/etc/machine-id").Trim() : "";
        }
    }
}
