using Engine;

namespace Game.Tests;

/// <summary>Templates, pictures and fonts that are asked for by name, from a small content folder.</summary>
public sealed class NamedResources : IDisposable
{
    readonly string _folder = Directory.CreateTempSubdirectory("sunmere").FullName, _content = Resources.Root;

    public NamedResources()
    {
        World.Reset();
        Write("building/hut.xml", "<layout><object name='hut'/></layout>");
        Write("building/box.xml", "<layout><object name='box'/></layout>");
        Write("texture/sun.svg", "<svg xmlns='http://www.w3.org/2000/svg' viewBox='0 0 40 20' width='40' height='20'><rect width='40' height='20'/></svg>");
        Resources.Use(Path.Combine(_folder, "content"));
    }

    void Write(string name, string text)
    {
        var file = Path.Combine(_folder, "content", name);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, text);
    }

    public void Dispose()
    {
        Resources.Use(_content);
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Templates_come_from_where_they_are_found_first()
    {
        var manager = new SceneObject("resources").Add<ResourceManager>();
        string Load(string? name, string other = "none") => manager.LoadFromCacheGameObject(name, other, "building")?.Name ?? "nothing";
        var bundle = new AssetBundle();
        bundle.Add("box.prefab", SceneObject.Detached("box of the download"));
        bundle.Add("hut.prefab", "no template");
        var (before, first) = (Load("box"), SceneObject.Detached("land_work"));
        manager.RegisterBuildingEventBundle(bundle);
        manager.Register("land_work", first);
        manager.Register("land_work", SceneObject.Detached("later"));
        Cases.Hold(
            (before, "box"), (Load("box"), "box of the download"), (Load("hut"), "hut"), (Load("land_work"), "land_work"), (Load("tower", "hut"), "hut"),
            (Load("tower"), "nothing"), (Load(" "), "nothing"), (Load(null), "nothing"));
        Assert.NotSame(manager.LoadGameObject("hut", "building"), manager.LoadGameObject("hut", "building"));
        Assert.Null(manager.LoadFromGamedatabaseBundle<string>("hut.prefab"));
    }

    [Fact]
    public void Pictures_show_at_their_own_size()
    {
        var o = SceneObject.Detached("pool");
        var pool = o.Add<TexturePool>();
        pool.empty_face = new("face", 8, 8);
        o.SetScene(Scene.Active);
        var widget = new SceneObject("tex").Add<Picture>();
        pool.Set(widget, "sun");
        Assert.Equal(("sun", 40, 20), (widget.Texture!.Name, widget.Width, widget.Height));
        pool.Set(widget.Object, "empty_face");
        Assert.Same(pool.empty_face, widget.Texture);
        pool.Set(widget, "moon");
        Assert.Null(widget.Texture);
    }

    [Theory]
    [InlineData("Japan", "first")]
    [InlineData("Korean", "title")]
    public void Fonts_follow_the_language(string language, string wanted)
    {
        Preferences.Set("Language", language);
        var manager = new SceneObject("fonts").Add<FontManager>();
        manager.fonts =
            [.. new[] { "first", "second" }.Select(name => new FontManager.FONT { languages = GameDatabaseLanguage.E_LANGUAGES.LANG_JP, main = name })];
        Assert.Equal(wanted, manager.GetFont().main);
    }
}
