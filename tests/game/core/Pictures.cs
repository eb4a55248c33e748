using Engine;
using R3;
using SkiaSharp;
using TOWN;

namespace Game.Tests;

/// <summary>Profile pictures, with a network that answers by address.</summary>
public sealed class Pictures : IDisposable
{
    const string Home = "https://graph.facebook.com/77/picture";
    readonly Network _network = new(address => address.AbsolutePath.Contains("gone") ? null : Drawing());
    readonly List<string> _told = [];
    readonly IDisposable _ear;
    ProfileManager _manager = null!;

    public Pictures()
    {
        _ear = GameEvent.onProfileManagerUpdate.Subscribe(_told.Add);
        Begin();
    }

    static byte[] Drawing()
    {
        using var bitmap = new SKBitmap(3, 2);
        return bitmap.Encode(SKEncodedImageFormat.Png, 90).ToArray();
    }

    void Begin()
    {
        World.Reset();
        World.OwnThread();
        SceneTown.done = true;
        GameDatabase.Instance.profile_photos = [new() { id = 0, resource = "blank" }, new() { id = 1, resource = "cat" }, new() { id = 3, type = "facebook", resource = "waiting" }];
        var o = new SceneObject("pictures");
        _manager = o.Add<ProfileManager>();
        _manager.natives = [.. new[] { "blank", "cat", "waiting" }.Select(name => new Texture(name, 8, 8))];
        _manager.@default = new("default", 8, 8);
        _manager.downloader = o.Add<ProfileDownloader>();
    }

    public void Dispose()
    {
        _ear.Dispose();
        _network.Dispose();
        SynchronizationContext.SetSynchronizationContext(null);
        (SceneTown.done, USER.Option.Instance.graphic_level) = (false, 1);
    }

    /// <summary>The name of a player's picture; a downloaded one is named after the player.</summary>
    string Show(string player, int photo, string address = Home) => _manager.Get(player, photo, address)?.Name ?? "none";

    static void Wait()
    {
        for (int n = 0; n < 180; n++) World.Step();
    }

    [Fact]
    public void ALinkedPictureArrivesLaterAndStaysThreeDays()
    {
        Assert.Equal("waiting", Show("ann", 3));
        SceneTown.done = false;
        Wait();
        Assert.Empty(_network.Asked);
        SceneTown.done = true;
        Wait();
        Assert.Equal(("ann", 1, "ann"), (Show("ann", 3), _network.Asked.Count, string.Join(' ', _told)));

        foreach (var (days, requests) in new[] { (2, 1), (3, 2) })
        {
            Begin();
            var later = DateTime.UtcNow.AddDays(days);
            Time.Clock = () => later;
            Show("ann", 3);
            Wait();
            Assert.Equal(("ann", requests), (Show("ann", 3), _network.Asked.Count));
        }
    }

    [Fact]
    public void WhatCannotBeHadIsReplaced()
    {
        Cases.Hold((Show("bob", 1), "cat"), (Show("eve", 9), "none"), (Show("eve", 9), "default"));
        Show("ann", 3, "https://graph.facebook.com/gone/x");
        Show("joe", 3, "https://graph.facebook.com/1/a.gif");
        Show("sam", 3, "ftp://elsewhere/2/x");
        Wait();
        Cases.Hold((Show("ann", 3), "waiting"), (Show("joe", 3), "blank"), (Show("sam", 3), "waiting"), (Show("bob", 1), "cat"));
        Assert.Equal(2, _network.Asked.Count);

        // Whoever has chosen another photo meanwhile keeps it.
        Show("kim", 3);
        _manager.Set("kim", 1, "");
        Wait();
        Assert.Equal("cat", Show("kim", 1));

        USER.Option.Instance.graphic_level = 0;
        int before = _network.Asked.Count;
        Assert.Equal("default", Show("new", 3));
        Wait();
        Assert.Equal(before, _network.Asked.Count);
    }

    [Theory]
    [InlineData(Home, true, true)]
    [InlineData("https://graph.facebook.com.evil.org/77/picture", true, false)]
    [InlineData("http://graph.facebook.com/77/picture", true, false)]
    [InlineData("https://short", false, false)]
    public void TheKeyOfTheAppStaysAtHome(string address, bool named, bool keyed)
    {
        Preferences.SetText("facebook_app_access_token", "secret");
        ProfileManager.GetFacebookProfilePath(address, out var url, out var local);
        Assert.Equal((named, keyed), (local.StartsWith("fb"), url.EndsWith("access_token=secret")));
        Assert.DoesNotContain('/', local);
    }
}
