using System.Text;

namespace Engine.Tests;

/// <summary>What the player's machine keeps between two starts.</summary>
public sealed class Keeping : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName;

    public Keeping()
    {
        World.Reset();
        Storage.Use(Path.Combine(_folder, "player"));
    }

    public void Dispose()
    {
        Storage.Use("");
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void PreferencesOutliveARestart()
    {
        Preferences.SetText("Language", "Français");
        Preferences.SetInt("step", -3);
        Preferences.SetFloat("volume", .5f);
        Preferences.SetText("gone", "x");
        Preferences.Delete("gone");
        World.Reset();
        Assert.Equal(("Français", -3, .5f, false), (Preferences.GetText("Language"), Preferences.GetInt("step"), Preferences.GetFloat("volume"), Preferences.Has("gone")));
        Assert.Equal((7, 2f, "none"), (Preferences.GetInt("Language", 7), Preferences.GetFloat("other", 2), Preferences.GetText("gone", "none")));
    }

    [Fact]
    public void ChangesReachTheDiskWhileTheGameRuns()
    {
        Preferences.SetInt("step", 1);
        World.Step();
        Assert.Null(Storage.Read("preferences.json"));
        World.Step(realSeconds: 1);
        Assert.Contains("step", Encoding.UTF8.GetString(Storage.Read("preferences.json")!));
    }

    [Fact]
    public void ADamagedFileIsReportedAndReplaced()
    {
        Storage.Write("preferences.json", "{\"Lang"u8);
        Assert.Equal("English", Preferences.GetText("Language", "English"));
        Assert.Equal(1, Log.Errors);
        Preferences.SetText("Language", "Korean");
        World.Reset();
        Assert.Equal("Korean", Preferences.GetText("Language"));
    }

    [Fact]
    public void FilesStayInTheirFolderAndGrowOld()
    {
        Storage.Write("../outside.txt", "x"u8);
        Assert.Empty(Directory.GetFiles(_folder));
        Storage.Write("save/a.jpg", "x"u8);
        var start = Time.UtcNow;
        Time.Clock = () => start.AddDays(2);
        Assert.Equal("x"u8, Storage.Read("save/a.jpg", TimeSpan.FromDays(3))!);
        Time.Clock = () => start.AddDays(4);
        Assert.Null(Storage.Read("save/a.jpg", TimeSpan.FromDays(3)));
        Assert.NotNull(Storage.Read("save/a.jpg"));
    }
}
