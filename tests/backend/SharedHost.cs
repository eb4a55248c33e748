using System.Diagnostics;
using System.Runtime.InteropServices;
using System.Text.RegularExpressions;
using Sunmere;

namespace Backend.Tests;

/// <summary>./play serve and the file of its islands.</summary>
public sealed partial class SharedHost : Host
{
    static readonly string Program =
        AppContext.BaseDirectory.Replace(Path.Combine("tests", "backend"), Path.Combine("src", "sunmere")) + "sunmere.dll";

    readonly HttpClient _client = new();

    string Home => Path.GetDirectoryName(Database)!;

    /// <summary>What it says instead of starting.</summary>
    string Refusal()
    {
        using var process = Process.Start(new ProcessStartInfo("dotnet", [Program, "serve", "port=0", $"home={Home}"]) { RedirectStandardError = true })!;
        string said = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.Equal(1, process.ExitCode);
        return said;
    }

    /// <param name="output">Where it writes what it has to say.</param>
    Process Serve(string output, int port = 0, string options = "") => Process.Start("sh",
        ["-c", $"trap '' XFSZ; exec dotnet '{Program}' serve port={port} 'home={Home}' {options} > '{output}' 2>&1"]);

    /// <summary>Whatever it says, it has to be there soon.</summary>
    static T Await<T>(Func<T?> look) where T : class
    {
        for (int tries = 0; tries < 600; tries++, Thread.Sleep(50)) if (look() is { } found) return found;
        throw new TimeoutException();
    }

    Func<string, string, string> Line(string address, string key) => WirePlayer.Over(_client, address, key);

    [GeneratedRegex(@"backend=(.*)\?code=(\w+)'")]
    private static partial Regex Address { get; }

    static void End(Process process)
    {
        Assert.Equal(0, Signal(process.Id, Terminate));
        Assert.True(process.WaitForExit(TimeSpan.FromSeconds(10)));
        Assert.Equal(0, process.ExitCode);
        process.Dispose();
    }

    const int Terminate = 15, FileSize = 1;

    [LibraryImport("libc", EntryPoint = "kill")]
    private static partial int Signal(int process, int signal);

    [LibraryImport("libc", EntryPoint = "prlimit")]
    private static partial int Limit(int process, int resource, ReadOnlySpan<ulong> nowAndMost, nint old);

    static void SetRoom(Process process, ulong bytes) => Assert.Equal(0, Limit(process.Id, FileSize, [bytes, ulong.MaxValue], 0));

    [Fact]
    public void It_says_what_is_wrong_with_its_file_and_goes_on_with_the_copy_when_told_to()
    {
        var player = Player();
        player.Save(WirePlayer.Whole("USER_Barn", new { n = 7 }));
        Server.KeepCopy();
        Server.Dispose();
        byte[] sound = File.ReadAllBytes(Database);
        void Query(string sql)
        {
            using var store = Store.AsItIs(Database);
            store.Run(sql);
        }

        (Action Spoil, string Cause)[] cases =
        [
            (() => File.SetAttributes(Database, FileAttributes.ReadOnly), "may not be written to"),
            (() => Query("PRAGMA user_version = 99"), "newer version"),
            (() => File.WriteAllBytes(Database, []), "is missing or empty. The same command with --copy at its end goes on"),
            (() => File.WriteAllBytes(Database, sound[..(sound.Length / 2)]), "is damaged"),
        ];
        foreach (var (spoil, cause) in cases)
        {
            File.WriteAllBytes(Database, sound);
            spoil();
            Assert.Contains(cause, Refusal());
            File.SetAttributes(Database, FileAttributes.Normal);
        }

        if (OperatingSystem.IsWindows()) return;        // it has neither the shell nor the signal
        string output = PathOf("output.txt");
        var host = Serve(output, options: "--copy");
        var said = Await(() => File.Exists(output) && Address.Match(File.ReadAllText(output)) is { Success: true } line ? line.Groups : null);
        player.Post = Line(said[1].Value, said[2].Value);
        Assert.Equal(7, (int)player.SignIn().Part("USER_Barn")["n"]!);
        End(host);
    }

    [Fact]
    public void Another_file_that_has_come_in_its_place_is_not_mixed_with_it()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "There nobody can replace a file that is open.");
        var player = Player();
        string? Save(int n) => player.Error("USER_SET", WirePlayer.Batch(WirePlayer.Whole("USER_Barn", new { n, data = new string('x', 9999 * n) })));
        Save(7);
        Server.KeepCopy();
        Assert.Null(Save(1));
        File.WriteAllText(PathOf("backend.damaged-1.db-wal"), "what was left of another one");
        File.Move(new DatabaseFile(Database).Copy.Path, Database, overwrite: true);
        Assert.Equal("denied", Save(2));
        Server.KeepCopy();
        Restart();
        Assert.Equal(7, (int)player.SignIn().Part("USER_Barn")["n"]!);
        using (var aside = Store.AsItIs(PathOf("backend.damaged-2.db")))
            Assert.StartsWith("{\"n\":1,", aside.Text("SELECT data FROM part WHERE key = 'USER_Barn'"));

        // It may also come after the end. Until then the copy holds all that the deleted one did.
        Server.KeepCopy();
        string copy = new DatabaseFile(Database).Copy.Path, other = PathOf("other.db");
        File.Copy(copy, other);
        Assert.Null(Save(1));
        File.Delete(Database);
        Server.Dispose();
        using (var kept = Store.AsItIs(copy)) Assert.StartsWith("{\"n\":1,", kept.Text("SELECT data FROM part WHERE key = 'USER_Barn'"));
        File.Move(other, Database);
        Restart();
        Assert.Equal(7, (int)player.SignIn().Part("USER_Barn")["n"]!);
        Reports.Clear();
    }

    [Fact]
    public async Task A_copy_is_made_although_a_virus_scanner_looks_at_the_new_file()
    {
        Player();
        var copy = new FileInfo(new DatabaseFile(Database).Copy.Path);
        var made = new ManualResetEventSlim();
        var scanner = Task.Run(() =>
        {
            while (!made.IsSet)
            {
                if (new FileInfo(copy.FullName + ".new") is not { Exists: true, Length: > 0 } file) continue;
                try
                {
                    using var held = file.Open(FileMode.Open, FileAccess.Read, FileShare.None);
                    Thread.Sleep(300);
                    return;
                }
                catch (IOException) { }     // it is still being written, or in its place already
            }
        });
        Server.KeepCopy();
        made.Set();
        await scanner;
        Assert.True(copy.Exists);
    }

    [Fact]
    public async Task It_can_be_closed_while_a_copy_is_due()
    {
        for (int times = 0; times < 10; times++)
        {
            Player();
            var copies = Enumerable.Range(0, 4).Select(_ => Task.Run(Server.KeepCopy)).ToArray();
            Server.Dispose();
            await Task.WhenAll(copies);
            Restart();
        }
    }

    [Fact]
    public void While_its_file_is_gone_it_stores_nothing_though_a_copy_was_due()
    {
        Assert.SkipWhen(OperatingSystem.IsWindows(), "There nobody can take away a file that is open.");
        var player = Player();
        string? Save() => player.Error("USER_SET", WirePlayer.Batch(WirePlayer.Whole("USER_Barn", new { n = 7 })));
        File.Move(Database, PathOf("taken.db"));
        Server.KeepCopy();
        Assert.Equal("failed", Save());
        File.Move(PathOf("taken.db"), Database);
        Assert.Null(Save());
        Reports.Clear();
    }

    /// <summary>Its output and its notes go to a full device, and soon its database may not grow either.</summary>
    [Fact]
    public void On_a_full_disk_it_refuses_what_it_cannot_keep_and_goes_on_when_there_is_room()
    {
        Assert.SkipUnless(OperatingSystem.IsLinux(), "There is no full device.");
        const string Full = "/dev/full";
        Server.Dispose();
        File.CreateSymbolicLink(PathOf("preferences.json.new"), Full);
        int port = FreePort.Find();
        var host = Serve(Full, port);
        string key = Await(() => File.Exists(PathOf("backend.key")) ? File.ReadAllText(PathOf("backend.key")) : null);
        var player = new WirePlayer("Mia", Line($"http://127.0.0.1:{port}/fn/", key));
        Await(() =>
        {
            try { return player.SignIn(); }
            catch (HttpRequestException) { return null; }       // not there yet
        });

        string? Save(int n) => player.Error("USER_SET", WirePlayer.Batch(WirePlayer.Whole("USER_Barn", new { n, data = new string('x', 100_000) })));
        Assert.Null(Save(1));
        SetRoom(host, 50_000);
        Assert.Equal("failed", Save(2));
        Assert.Null(player.Error("TIME_SYNC"));
        SetRoom(host, ulong.MaxValue);
        Assert.Equal(1, (int)player.Part("USER_Barn")["n"]!);
        Assert.Null(Save(3));
        End(host);
    }
}
