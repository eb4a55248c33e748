using Engine;
using R3;
using SkiaSharp;
using TOWN;

namespace Game.Tests;

public sealed class Pictures : IDisposable
{
    readonly Network _network = new(path => path.Contains("gone") ? null : Drawing());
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
        SceneTown.done = true;
        GameDatabase.Instance.profile_photos =
            [new() { id = 0, resource = "blank" }, new() { id = 1, resource = "cat" }, new() { id = 3, type = "facebook", resource = "waiting" }];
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
        (SceneTown.done, USER.Option.Instance.graphic_level) = (false, 1);
    }

    /// <summary>The name of a player's picture; a downloaded one is named after the player.</summary>
    string Show(string player, int photo, string path = "77/picture") => _manager.Get(player, photo, _network.Address + path)?.Name ?? "none";

    [Fact]
    public void A_linked_picture_arrives_later_and_stays_three_days()
    {
        SceneTown.done = false;
        Assert.Equal("waiting", Show("ann", 3));
        for (int n = 0; n < 150; n++) World.Step();
        Assert.Empty(_network.Asked);
        SceneTown.done = true;
        Network.Until(() => Show("ann", 3) == "ann");
        Assert.Equal("ann", string.Join(' ', _told));

        foreach (var (days, requests) in new[] { (2, 1), (3, 2) })
        {
            Begin();
            var later = DateTime.UtcNow.AddDays(days);
            Time.Clock = () => later;
            Network.Until(() => Show("ann", 3) == "ann");
            Assert.Equal(requests, _network.Asked.Count);
        }
    }

    [Fact]
    public void What_cannot_be_had_is_replaced()
    {
        Cases.Hold((Show("bob", 1), "cat"), (Show("eve", 9), "none"), (Show("eve", 9), "default"));
        Show("ann", 3, "gone/x");
        Show("joe", 3, "1/a.gif");
        Network.Until(() => !_manager.downloader.Contains("ann") && _manager.downloader.GetTexture("joe") != null);
        Cases.Hold((Show("ann", 3), "waiting"), (Show("joe", 3), "blank"), (Show("bob", 1), "cat"));

        // Whoever has chosen another photo meanwhile keeps it.
        Show("kim", 3);
        _manager.Set("kim", 1, "");
        Network.Until(() => _manager.downloader.GetTexture("kim") != null);
        Assert.Equal("cat", Show("kim", 1));

        // Another account has another picture.
        _manager.Remove("joe");
        Assert.Equal("waiting", Show("joe", 3, "2/picture"));
        Network.Until(() => Show("joe", 3) == "joe");

        USER.Option.Instance.graphic_level = 0;
        Assert.Equal("default", Show("new", 3));
        Assert.False(_manager.downloader.Contains("new"));
        USER.Option.Instance.graphic_level = 1;
        Assert.Equal("waiting", Show("new", 3));
    }

    [Theory]
    [InlineData("https://graph.facebook.com/77/picture", true, true)]
    [InlineData("https://graph.facebook.com.evil.org/77/picture", true, false)]
    [InlineData("http://graph.facebook.com/77/picture", true, false)]
    [InlineData("https://short", false, false)]
    public void The_key_of_the_app_stays_at_home(string address, bool named, bool keyed)
    {
        Preferences.Set("facebook_app_access_token", "secret");
        ProfileManager.GetFacebookProfilePath(address, out var url, out var local);
        Assert.Equal((named, keyed), (local.StartsWith("fb"), url.EndsWith("access_token=secret")));
        Assert.DoesNotContain('/', local);
    }
}
