using System.Numerics;

namespace Engine.Tests;

/// <summary>Scene and layout files: what they make, and what they say about mistakes.</summary>
public sealed class Files : IDisposable
{
    readonly string _content = Resources.Root, _folder = Directory.CreateTempSubdirectory("sunmere").FullName;

    public Files()
    {
        World.Reset();
        SceneFiles.FindsUnsetFields = true;
    }

    public void Dispose()
    {
        SceneFiles.FindsUnsetFields = false;
        World.Reset();
        Resources.Use(_content);
        Directory.Delete(_folder, recursive: true);
    }

    void Write(params ReadOnlySpan<(string File, string Text)> files)
    {
        foreach (var (file, text) in files)
        {
            var path = Path.Combine(_folder, "content", file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllText(path, text);
        }
        Resources.Use(Path.Combine(_folder, "content"));
    }

    [Fact]
    public void A_text_key_in_two_files_is_reported()
    {
        Write(("texts/a.tsv", "key\tEnglish\nok\tOK\nno\tNo"), ("texts/b.tsv", "key\tEnglish\n# shared\nno\tNever"));
        Assert.Equal("texts/b.tsv:3: the key 'no' stands in texts/a.tsv:3 already", Assert.Single(Texts.Faults).ToString());
    }

    [Fact]
    public void What_is_laid_over_the_content_is_used_at_once_and_the_rest_stays()
    {
        Write(("icons/coin.svg", "<svg viewBox='0 0 9 9'/>"), ("icons/aliases.tsv", "coin\ticon_coin"), ("frames/sea.svg", "<svg viewBox='0 0 9 9'/>"),
            ("models/hut.model", "box 1,1,1 white"), ("models/palette.txt", "white #ffffff"), ("texts/a.tsv", "key\tEnglish\nok\tOK\nno\tNo\ngo\tGo"),
            ("clips/a.clips", "clip wave 1\n  . y 0:0 1:1\nclip bow 3\n  . y 0:0 3:1"), ("clips/b.clips", "clip wave 4\n  . y 0:0 4:1"),
            ("sounds/a.sfx", "beep tap\n  sine C5 d 100\nhum tap\n  sine C4 d 100"));
        var (hum, beep, hut) = (Sound("hum"), Sound("beep"), Atlas.Main.Find("hut"));
        Assert.Equal((9, 1), (Atlas.Main.Find("icon_coin")!.Size.X, MotionFiles.Clip("wave")!.Length));

        string over = Path.Combine(_folder, "bundle");
        foreach (var (file, text) in new[] { ("icons/aliases.tsv", "coin\ticon_gold"), ("models/hut.model", "ball 1 white"), ("models/palette.txt", "white #fffff"),
            ("texts/a.tsv", "key\tEnglish\nok\tFine\ngo"),
            ("clips/a.clips", "clip wave 2\n  . y 0:0 2:1\nclip bow 3,5\n  . y 0:0 3:1"),
            ("sounds/a.sfx", "beep tap\n  sine C5 d 900\nhum tap\n  sine C4 d 100\nnew tap\n  sine C3 d 100") })
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(over, file))!);
            File.WriteAllText(Path.Combine(over, file), text);
        }
        using var picture = new SkiaSharp.SKBitmap(4, 2);
        foreach (var file in (string[])["icons/coin.png", "ui/sea.png"])
        {
            Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(over, file))!);
            File.WriteAllBytes(Path.Combine(over, file), picture.Encode(SkiaSharp.SKEncodedImageFormat.Png, 100).ToArray());
        }
        Resources.Lay(over);
        Assert.True(Atlas.Main.Has("icon_gold"));
        Assert.Equal((4, 9, 2), (Atlas.Main.Find("icon_coin")!.Size.X, Atlas.Main.Find("sea")!.Size.X, MotionFiles.Clip("wave")!.Length));
        Assert.Equal(3, MotionFiles.Clip("bow")!.Length);        // a slip leaves the game's own
        Assert.Single(MotionFiles.Faults);
        Assert.NotSame(hut, Atlas.Main.Find("hut"));
        Assert.Empty(ModelShape.Find("hut")!.Faults);
        Assert.Equal(("Fine", "No", "Go"), (Texts.Get("ok"), Texts.Get("no"), Texts.Get("go")));
        Assert.Same(hum, Sound("hum"));
        Assert.True(Sound("beep")!.Length > beep!.Length && Sound("new") != null);

        // A virus scanner may still look into what has just been downloaded.
        using var held = File.Open(Path.Combine(over, "icons/aliases.tsv"), FileMode.Open, FileAccess.Read, FileShare.None);
        Resources.Lay(over);
        Assert.True(Atlas.Main.Has("icon_coin"));

        static Sound? Sound(string name) => Resources.Load<Sound>("sounds/" + name);
    }

    public enum Kind { Small, Large }
    [Flags] public enum Marks { None, Red, Green, Blue = 4 }
    [Record] public sealed class Entry { public int Id; public string Icon = ""; public Vector2 At; public SceneObject? Object; }
    public abstract class Base<T> : Component { [Authored] T? _inherited = default; public T? Inherited => _inherited; }

    public sealed class Fields : Base<long>
    {
        public float Speed;
        public int Unset = 7;
        public Kind Kind;
        public Marks Marks;
        public Color Tint;
        public Quaternion Turn;
        public FloatRange Range;
        public Curve? Curve;
        public Gradient? Gradient;
        public uint Mask;
        public int[] Ids = [];
        public SceneObject? Other;
        public Label?[] Labels = [];
        public List<Entry?> Items = [];
        public Entry? Best;
        public Town? Town;
        public Callbacks Done = new();
        public List<string> Heard = [];
        void OnCall(Label one, SceneObject two) => Heard.Add($"{one.Name} {two.Name}");
        void OnCount(int count, string text) => Heard.Add($"{count} {text}");
    }

    public sealed class Needy : Component { public SceneObject Friend = null!; public Label? Maybe; }

    public sealed class Town : Asset { public int Width; public List<Entry> Spots = []; }

    [Fact]
    public void Fields_of_every_kind_references_and_calls()
    {
        Write(("layouts/lib/theme.xml", """
            <layout>
              <tokens fast="12.5" sea="17A5BA"/>
              <template name="Row" word="x"><node name="r"><label name="txt_{word}" text="{word}"/><slot/></node></template>
            </layout>
            """),
            ("System/Map.xml", """<asset class="Files.Town" width="130"><spots><item id="4"/></spots></asset>""".Insert(0, "<layout>") + "</layout>"),
            ("scenes/one.xml", """
            <scene>
              <object name="root" pos="1 2 3" rot="0 90 0" scale="2" layer="Guest" tag="NPC">
                <component class="Engine.Tests.Files.Fields" inherited="5000000000" speed="fast" kind="large" marks="Red Blue" tint="sea" turn="0 90 0"
                  range="1 2.5" curve="0:0 .5:2 1:1" gradient="0:FF0000 1:0000FF" mask="Guest Land" ids="3 4 5" other="@/root/b c (1)"
                  labels="@txt_a, null, @r2/txt_b" town="system\map" done="OnCall(@txt_a, self); OnCount(3, 'x')">
                  <items><item id="1" icon="coin"/><null/><item id="2" at="5 -6" object="@txt_a"/></items><best id="9"/>
                </component>
                <Row name="r1" word="a"/> <Row name="r2" word="b"><part name="txt_b" text="changed"/><sprite name="extra"/></Row>
                <node name="b c (1)"/>
                <node name="n_{i}" repeat="3"/>
              </object>
            </scene>
            """));
        SceneFiles.Place("scenes/one", Scene.Active);
        Assert.Empty(SceneFiles.Faults);
        var root = World.Find("root")!;
        var f = root.Get<Fields>()!;

        Assert.Equal((new Vector3(1, 2, 3), new Vector3(0, 90, 0), Layers.Guest, "NPC"), (root.Position, root.Angles, root.Find("r1")!.Layer, root.Tag));
        Assert.True(f is { Inherited: 5000000000, Speed: 12.5f, Unset: 7, Kind: Kind.Large, Marks: Marks.Red | Marks.Blue });
        Assert.True(f is { Ids: [3, 4, 5], Other.Name: "b c (1)", Best.Id: 9 });
        Assert.Equal((Color.FromBytes(0x17, 0xA5, 0xBA), new FloatRange(1, 2.5f), Layers.Mask("Guest", "Land")), (f.Tint, f.Range, f.Mask));
        Assert.Equal((2f, new Color(.5f, 0, .5f)), (f.Curve!.At(.5f), f.Gradient!.At(.5f)));
        Assert.Equal((130, 4, "Map"), (f.Town!.Width, f.Town.Spots[0].Id, f.Town.Name));
        Assert.True(f.Items is [{ Icon: "coin" }, null, { Id: 2, At.Y: -6, Object.Name: "txt_a" }] && f.Labels is [{ Text: "a" }, null, { Text: "changed" }]);
        Assert.True(root.Find("r2/extra") is not null && root.Find("n_2") is not null);
        f.Done.Run();
        Assert.Equal(["txt_a root", "3 x"], f.Heard);

        var copy = root.Copy();
        var g = copy.Get<Fields>()!;
        g.Done.Run();
        Assert.Same(copy.Find("b c (1)"), g.Other);
        Assert.Same(copy, g.Labels[0]!.Object.Parent!.Parent);
        Assert.NotSame(f.Items[0], g.Items[0]);
        Assert.Equal((2, 2), (f.Heard.Count, g.Heard.Count - f.Heard.Count));
    }

    // A line of a file, and what must be said about it; the rest of the file is built all the same.
    [Theory]
    [InlineData("<lable/>", "root/lable: unknown element <lable> (did you mean 'label'?)")]
    [InlineData("<sprite name=\"x\" image=\"coyn\"/>", "root/x: image: no picture 'coyn' (did you mean 'coin'?)")]
    [InlineData("<node name=\"x\" widht=\"3\"/>", "root/x: no attribute 'widht' here (did you mean 'Width'?)")]
    [InlineData("<node name=\"x\" width=\"wide\"/>", "root/x: width: 'wide' is not a number or token")]
    [InlineData("<node name=\"x\" size=\"\"/>", "root/x: size: '' is not one or two lengths")]
    [InlineData("<label name=\"x\" outline=\"\"/>", "root/x: outline: ")]
    [InlineData("<node name=\"x\" style=\"sfot\"/>", "root/x: no style 'sfot' (did you mean 'soft'?)")]
    [InlineData("<label name=\"x\" key=\"no.such\"/>", "root/x: key: no text with the key 'no.such'")]
    [InlineData("<button name=\"x\" click=\"OnNothing\"/>", "root/x: click: no component upwards has OnNothing for 0 argument(s) of that kind")]
    [InlineData("<component class=\"Fieldz\"/>", "root: no class 'Fieldz' (did you mean 'Fields'?)")]
    [InlineData("<component class=\"Fields\" sped=\"3\"/>", "root: Fields has no field 'sped' (did you mean 'Speed'?)")]
    [InlineData("<component class=\"Needy\"/>", "root: Needy needs Friend=")]
    [InlineData("<component class=\"Fields\" kind=\"huge\"/>", "root: kind: 'huge' is not one of Small, Large")]
    [InlineData("<component class=\"Fields\" other=\"@gone\"/>", "root: other: no object 'gone'")]
    [InlineData("<component class=\"Fields\" labels=\"@root\"/>", "root: labels: '@root' (root) has no Label")]
    [InlineData("<include src=\"layouts/none.xml\"/>", "root: no file 'layouts/none.xml' in content/")]
    [InlineData("<node>", "The 'node' start tag on line 3")]
    public void Mistakes_are_told_with_file_and_line(string line, string fault)
    {
        Write(("layouts/lib/theme.xml", "<layout><style name=\"soft\"/></layout>"), ("icons/coin.svg", "<svg viewBox=\"0 0 9 9\"/>"),
            ("scenes/bad.xml", $"<scene>\n<object name=\"root\">\n{line}\n<object name=\"after\"/>\n</object>\n</scene>"));
        SceneFiles.Place("scenes/bad", Scene.Active);
        var told = Assert.Single(SceneFiles.Faults);
        Assert.StartsWith($"scenes/bad.xml:{(line == "<node>" ? 5 : 3)}: {fault}", told.ToString());
        if (line != "<node>") Assert.NotNull(World.Find("root/after"));
    }

    // Files that are read by other ways than a scene: a popup, an asset, a template.
    [Theory]
    [InlineData("<layout in='popups'>\n<node>\n</layout>", "The 'node' start tag on line 2")]
    [InlineData("\n\n<layout in=popups/>", "'popups' is an unexpected token")]
    [InlineData("<asset class='Town'>\n<spots>\n</asset>", "The 'spots' start tag on line 2")]
    [InlineData("<layout in='popups'><template name='Row'>\n<node>\n<Row/></node></template><Row/></layout>", "template 'Row' uses itself without end")]
    [InlineData("<layout>\n<object>\n<component class='Fields' other='layouts/bad'/></object></layout>", "other: no template 'layouts/bad'")]
    public void A_file_that_cannot_be_built_is_told_with_its_line(string text, string fault)
    {
        Write(("layouts/bad.xml", text), ("layouts/good.xml", "<layout in='popups'><node><node name='inner'/></node></layout>"),
            ("scenes/ui.xml", "<scene><canvas name='UI'><files in='popups'/></canvas></scene>"));
        SceneFiles.Place("scenes/ui", Scene.Active);
        if (text.StartsWith("<asset")) Assert.Null(Resources.Load<Town>("layouts/bad"));
        if (text.StartsWith("<layout>")) Assert.NotNull(Resources.Load<SceneObject>("layouts/bad"));
        Assert.NotNull(World.Find("UI")!.FindDeep("inner"));
        var told = Assert.Single(SceneFiles.Faults);
        Assert.Equal(("layouts/bad.xml", 3), (told.File, told.Line));
        Assert.StartsWith(fault, told.Text);
    }

    [Fact]
    public void A_screen_cannot_replace_another_files_template()
    {
        Write(("layouts/lib/kit.xml", "<layout><template name='Row'><node name='shared'/></template></layout>"),
            ("layouts/first.xml", "<layout><template name='Row'><node name='own'/></template><node/></layout>"),
            ("layouts/second.xml", "<layout><node><Row/></node></layout>"));
        Resources.Load<SceneObject>("layouts/first");
        Assert.NotNull(Resources.Load<SceneObject>("layouts/second")!.FindDeep("shared"));
        Assert.Equal("template 'Row' is already in layouts/lib/kit.xml", Assert.Single(SceneFiles.Faults).Text);
    }

    sealed class Popup : Component
    {
        public static int Woken;
        protected override void Awake() => Woken++;
        void Open(int page) => Woken += page;
    }

    [Fact]
    public void Popups_are_listed_at_once_and_built_when_they_are_opened_or_looked_into()
    {
        Popup.Woken = 0;
        const string text =
            "<layout in=\"popups\"><node active=\"false\"><component class=\"Popup\"/><node name=\"inner\" click=\"@{0}.Open(5)\"/></node></layout>";
        Write(("layouts/a/one.xml", string.Format(text, "two")), ("layouts/b/two.xml", string.Format(text, "one")),
            ("layouts/b/other.xml", "<layout in=\"pages\"><oops/></layout>"),
            ("scenes/ui.xml", "<scene><canvas name=\"UI\"><node name=\"Center\"><files in=\"popups\"/></node></canvas></scene>"));
        SceneFiles.Place("scenes/ui", Scene.Active);
        var center = World.Find("UI/Center")!;
        Assert.Equal("one two", string.Join(' ', center.Children.Select(c => c.Name)));
        center.Broadcast("OnLocalize");
        World.Step();
        Assert.True(center.Children.All(c => c.Unbuilt));

        Assert.NotNull(center.Find("one/inner"));
        Assert.Equal((0, true), (Popup.Woken, center.Children[1].Unbuilt));
        var two = center.Children[1];
        two.Active = true;
        two.Send("Open", 1);
        Assert.Equal((2, new Vector2(1280, 720)), (Popup.Woken, two.Get<Widget>()!.Size));
        two.Find("inner")!.Send("OnClick");
        Assert.Equal(7, Popup.Woken);
        Assert.Empty(SceneFiles.Faults);
    }

    [Fact]
    public void Scenes_wake_when_they_may()
    {
        Popup.Woken = 0;
        Write(("scenes/map.xml", "<scene><object name=\"town\"><component class=\"Popup\"/></object></scene>"));
        var load = SceneLoad.Begin("map");
        load.AllowActivation = false;
        for (int i = 0; i < 5; i++) World.Step();
        Assert.Equal((.9f, 0, 1, false), (load.Progress, Popup.Woken, load.Scene.Roots.Count, World.Find("town") is not null));
        load.AllowActivation = true;
        World.Step();
        Assert.True(load.Done && Popup.Woken == 1 && ReferenceEquals(Scene.Find("map"), load.Scene));
    }
}
