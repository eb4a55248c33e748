using System.Web;
using AzureClient;
using Backend;
using Engine;
using R3;

namespace Sunmere;

/// <summary>Which back end the game talks to: its own on a free port, unless it is given the address of another.</summary>
static class Hosting
{
    const string Database = "backend.db";

    static Listener? _listener;
    static Server? _own;
    static Timer? _copies;
    /// <summary>A town has been built from the file in this run, so it is worth a copy.</summary>
    static bool _proven;

    /// <summary>The address that ./play serve has printed, with its key.</summary>
    public static string? Elsewhere { get; set; }

    public static bool IsShared => !string.IsNullOrEmpty(Elsewhere);

    /// <summary>Null for a game that keeps no files.</summary>
    public static string? DatabaseFile => Storage.Root == "" ? null : Storage.PathOf(Database);

    /// <summary>Returns at once; a back end of the game's own starts beside the game's loading.</summary>
    public static void Connect()
    {
        if (AzureSettings.ApiDomain != "") return;
        AzureSettings.IsShared = IsShared;
        if (!IsShared)
        {
            _listener = new(Own(new(DatabaseFile, Resources.Root)
            {
                Clock = () => Time.UtcNow,
                Lead = () => Time.Lead,
                Reach = SteadyClock.Reach,
                Report = Report,
                HasOneOwner = true,
            }));
            Use(_listener.Address, _listener.Key);
            return;
        }
        if (!Uri.TryCreate(Elsewhere, UriKind.Absolute, out var address)
            || address is not ({ Scheme: "https" } or { Scheme: "http", IsLoopback: true }))
            throw new Refusal($"backend= wants the address that {Words.Typed("serve")} prints. Another machine is reached by https or through a tunnel only.");
        Use(address.GetLeftPart(UriPartial.Path).TrimEnd('/') + "/", HttpUtility.ParseQueryString(address.Query)["code"] ?? "");
    }

    /// <summary>Looks after this back end's file: a copy once a town has been built from it, one every hour, and another at the end.</summary>
    public static Server Own(Server server)
    {
        GameEvent.onPostLoadComplete.Take(1).Subscribe(_ =>
        {
            _proven = true;
            _copies = new(_ => server.KeepCopy(), null, TimeSpan.Zero, SharedBackend.CopyEvery);
        });
        return _own = server;
    }

    /// <summary>Closing the database puts the whole island into its one file.</summary>
    public static void Disconnect()
    {
        _listener?.Dispose();
        _copies?.Dispose();
        if (_proven) _own?.KeepCopy();
        _own?.Dispose();
    }

    public static void Use(string address, string key)
    {
        AzureSettings.ApiDomain = address;
        AzureSettings.ApiKey = key;
        // It is the player's login, so it must be a secret; the machine's identity is none.
        Device.Id = PlatformBase.InstallationId;
    }

    public static void Report(string fault)
    {
        // The last copy is made when no frame is left to take the report.
        if (Window.Closed) Log.Error(fault);
        else World.Post(() => Log.Error(fault));
    }
}
