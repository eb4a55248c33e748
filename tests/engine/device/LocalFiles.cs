namespace Engine.Tests;

/// <summary>What is kept on this machine, and survives its failures.</summary>
public class LocalFiles : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName;

    public LocalFiles()
    {
        World.Reset();
        Storage.Root = _folder;
    }

    public void Dispose()
    {
        Storage.Steps = null;
        Storage.Root = "";
        Directory.Delete(_folder, true);
        GC.SuppressFinalize(this);
    }

    sealed class PowerCut : Exception;

    [Fact]
    public void After_a_failure_at_any_step_the_old_or_the_new_content_is_there()
    {
        byte[] before = [1, 2, 3], after = [.. Enumerable.Range(0, 99999).Select(i => (byte)i)];
        var steps = new List<string>();
        Storage.Steps = steps.Add;
        Storage.Save("deep/file", before);
        Assert.True(steps.Count > 4);
        for (int fails = 0; fails < steps.Count; fails++)
        {
            Storage.Steps = null;
            Storage.Save("deep/file", before);
            int step = 0;
            Storage.Steps = _ => { if (step++ == fails) throw new PowerCut(); };
            Assert.Throws<PowerCut>(() => Storage.Save("deep/file", after));
            Assert.Equal(fails < steps.Count - 1 ? before : after, Storage.Load("deep/file"));
        }
        Storage.Steps = null;
        Storage.Save("deep/file", after);
        Assert.Equal(after, Storage.Load("deep/file"));
        Assert.Single(Directory.GetFiles(_folder, "*", SearchOption.AllDirectories));
        if (!OperatingSystem.IsWindows())
            Assert.Equal(UnixFileMode.UserRead | UnixFileMode.UserWrite, File.GetUnixFileMode(Storage.PathOf("deep/file")));
    }

    [Fact]
    public void What_does_not_fit_onto_the_disk_leaves_nothing_there()
    {
        Storage.Steps = step => { if (step == "flush") throw new IOException("No space left on device"); };
        Assert.Throws<IOException>(() => Storage.Save("picture", new byte[99999]));
        Assert.Empty(Directory.GetFiles(_folder));
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Old_files_can_be_left_alone(bool inMemory)
    {
        var now = new DateTime(2030, 1, 1, 0, 0, 0, DateTimeKind.Utc);
        Time.Clock = () => now;
        if (inMemory) Storage.Root = "";
        Storage.Save("picture", [1]);
        now += TimeSpan.FromDays(2);
        Assert.NotNull(Storage.Load("picture", notOlderThan: TimeSpan.FromDays(3)));
        Assert.Null(Storage.Load("picture", notOlderThan: TimeSpan.FromDays(1)));
        Storage.Delete("picture");
        Assert.Null(Storage.Load("picture"));
    }

    [Theory]
    [InlineData("save/profile/1 a.jpg", true)]
    [InlineData("/save/x", true)]
    [InlineData("../x", false)]
    [InlineData(@"a\..\..\x", false)]
    [InlineData("a//b", false)]
    [InlineData("nul.txt", false)]
    [InlineData("C:x", false)]
    [InlineData("", false)]
    public void Names_stay_in_the_folder(string name, bool safe)
    {
        if (safe) Assert.StartsWith(_folder + Path.DirectorySeparatorChar, Storage.PathOf(name));
        else Assert.Throws<ArgumentException>(() => Storage.PathOf(name));
    }

    [Fact]
    public void Preferences_come_back_as_they_were_set()
    {
        Preferences.Set("text", "zwei\n\t\"三\"");
        Preferences.Set("int", int.MinValue);
        Preferences.Set("float", .1f);
        Preferences.Set("long", long.MaxValue);
        Preferences.Set("gone", 1);
        Preferences.Delete("gone");
        World.Pause(true);
        Preferences.Set("late", 7);
        for (int frame = 0; frame < 70; frame++) World.Step();
        string Kept() => System.Text.Encoding.UTF8.GetString(Storage.Load("preferences.json")!);
        for (int wait = 0; wait < 500 && !Kept().Contains("late"); wait++) Thread.Sleep(10);
        Assert.Contains("late", Kept());
        Preferences.Set("late", 8);
        World.Quit();
        World.Reset();
        Assert.Equal(("zwei\n\t\"三\"", int.MinValue, .1f, long.MaxValue, 8),
            (Preferences.Text("text"), Preferences.Int("int"), Preferences.Float("float"), Preferences.Long("long"), Preferences.Int("late")));
        Assert.Equal((false, "none", 5), (Preferences.Has("gone"), Preferences.Text("int", "none"), Preferences.Int("text", 5)));
        Preferences.DeleteAll();
        Preferences.Flush();
        World.Reset();
        Assert.False(Preferences.Has("text"));
    }

    [Fact]
    public void A_file_that_another_program_holds_for_a_moment_is_waited_for()
    {
        Preferences.Set("text", "kept");
        World.Reset();
        var scanner = new FileStream(Storage.PathOf("preferences.json"), FileMode.Open, FileAccess.Read, FileShare.None);
        Task.Delay(200).ContinueWith(_ => scanner.Dispose(), TaskScheduler.Default);
        Assert.Equal("kept", Preferences.Text("text"));
        World.Reset();
        using (new FileStream(Storage.PathOf("preferences.json"), FileMode.Open, FileAccess.Read, FileShare.None))
        {
            Assert.False(Preferences.Has("text"));
            Assert.Throws<IOException>(Preferences.Load);
        }
        Preferences.Load();
        Assert.Equal("kept", Preferences.Text("text"));

        int refusals = 2;       // as Windows does, where a held file cannot be replaced
        Storage.Steps = step => { if (step == "rename" && refusals-- > 0) throw new UnauthorizedAccessException(); };
        Preferences.Set("text", "changed");
        World.Reset();
        Assert.Equal("changed", Preferences.Text("text"));

        refusals = 2;
        Storage.Steps = step => { if (step == "delete" && refusals-- > 0) throw new IOException(); };
        Storage.Delete("preferences.json");
        Assert.Null(Storage.Load("preferences.json"));
    }

    [Fact]
    public void Secrets_are_not_readable_in_their_file()
    {
        Secrets.Set("token", "open sesame");
        World.Reset();
        Assert.Equal("open sesame", Secrets.Get("token"));
        var file = Storage.Load("secrets")!;
        Assert.DoesNotContain("sesame", System.Text.Encoding.Latin1.GetString(file));
        file[^1] ^= 1;
        Storage.Save("secrets", file);
        World.Reset();
        Assert.Equal("", Secrets.Get("token"));
    }
}
