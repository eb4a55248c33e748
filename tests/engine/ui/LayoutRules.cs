using System.Numerics;

namespace Engine.Tests;

/// <summary>Layout rules and texts: each case is a piece of a layout in a parent of 400 x 200, and where its widgets must lie.</summary>
public sealed class LayoutRules : IDisposable
{
    readonly string _content = Resources.Root, _folder = Directory.CreateTempSubdirectory("sunmere").FullName;

    public void Dispose()
    {
        World.Reset();
        Resources.Use(_content);
        Directory.Delete(_folder, recursive: true);
    }

    SceneObject Place(string layout)
    {
        World.Reset();
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(_folder, "content", "layouts")).FullName, "x.xml"),
            $"<layout><node name=\"p\" size=\"400 200\">{layout}</node></layout>");
        Resources.Use(Path.Combine(_folder, "content"));
        var root = new SceneObject("UI");
        root.Add<Canvas>();
        var made = SceneFiles.Place("layouts/x", root)!;
        Assert.Empty(SceneFiles.Faults);
        World.Step();
        return made;
    }

    // "name x,y wxh": the middle, counted from the parent's, upwards.
    static string Places(SceneObject parent) => string.Join(" | ", parent.Children.Where(c => c.Active).Select(c =>
    {
        var widget = c.Get<Widget>()!;
        var middle = widget.Rect.Center + new Vector2(c.Position.X, c.Position.Y);
        return FormattableString.Invariant($"{c.Name} {middle.X:0.#},{middle.Y:0.#} {widget.Width}x{widget.Height}");
    }));

    [Theory]
    [InlineData("<node name='a' size='100 40'/>", "a 0,0 100x40")]
    [InlineData("<node name='a'/>", "a 0,0 400x200")]
    [InlineData("<node name='a' size='100 40' left='10' top='20'/>", "a -140,60 100x40")]
    [InlineData("<node name='a' height='40' left='10' right='30' bottom='0'/>", "a -10,-80 360x40")]
    [InlineData("<node name='a' fill='10 20 30 40'/>", "a 10,10 340x160")]
    [InlineData("<node name='a' size='50% 40' at='top-right' x='-5' y='3'/>", "a 95,83 200x40")]
    [InlineData("<node name='a' size='100 40' pivot='top-left' at='top-left'/>", "a -150,80 100x40")]
    [InlineData("<row name='r' gap='10' pad='5'><node size='50 20'/><node size='30 40'/></row>", "r 0,0 100x50")]
    [InlineData("<node name='r' flow='row' gap='10' width='300' height='40'><node size='50 20'/></node>", "r 0,0 300x40")]
    public void Free_widgets(string layout, string places) => Assert.Equal(places, Places(Place(layout.Replace('\'', '"'))));

    [Theory]
    [InlineData("row", "gap='10'", "<node name='a' size='50 20'/><node name='off' size='99 9' active='false'/><node name='b' size='30 40'/>",
        "a -175,0 50x20 | b -125,0 30x40")]
    [InlineData("row", "justify='between' align='start'", "<node name='a' size='50 20'/><node name='b' size='50 40'/>", "a -175,90 50x20 | b 175,80 50x40")]
    [InlineData("row", "justify='end' align='fill'", "<node name='a' width='50'/>", "a 175,0 50x200")]
    [InlineData("row", "", "<node name='a' size='50 20'/><node name='b' grow='2' height='20'/><node name='c' grow='1' height='20'/>",
        "a -175,0 50x20 | b -33.5,0 233x20 | c 141,0 116x20")]
    [InlineData("column", "gap='4' align='end'", "<node name='a' size='50 20'/><node name='b' size='fill 20'/>", "a 175,90 50x20 | b 0,66 400x20")]
    [InlineData("column", "", "<node name='a' size='50 20'/><node name='free' size='10 10' at='bottom-left'/>", "a 0,90 50x20 | free -195,-95 10x10")]
    [InlineData("grid", "columns='2' cell='100 50' gap='10 20'", "<node name='a'/><node name='b'/><node name='c'/>",
        "a -150,75 100x50 | b -40,75 100x50 | c -150,5 100x50")]
    [InlineData("grid", "cell='150 50' justify='center'", "<node name='a'/><node name='b'/><node name='c'/>",
        "a -75,75 150x50 | b 75,75 150x50 | c -75,25 150x50")]
    public void Flows(string flow, string rules, string children, string places) =>
        Assert.Equal(places, Places(Place($"<{flow} name='r' fill='0' {rules}>{children}</{flow}>".Replace('\'', '"')).Find("r")!));

    [Fact]
    public void What_code_has_placed_stays_wherever_the_window_goes()
    {
        var p = Place("""<node name="a" size="50" right="10" top="0"/><node name="b" size="50" right="10" top="0"/>"""
            + """<row name="r" fill="0"><node name="c" size="50"/></row>""");
        p.Find("a")!.Position += new Vector3(7, 0, 0);
        p.Find("r/c")!.Position += new Vector3(7, 0, 0);
        p.Get<Widget>()!.Width = 600;
        p.Find("b")!.Get<Widget>()!.Width = 60;
        World.Step();
        Assert.Equal("a 172,75 50x50 | b 260,75 60x50 | r 0,0 600x200", Places(p));
        Assert.Equal("c -275,0 50x50", Places(p.Find("r")!));
        // Switched off, a flow leaves its children to code.
        p.Find("r")!.Get<Flow>()!.Enabled = false;
        p.Find("r/c")!.Position = default;
        p.Get<Widget>()!.Width = 500;
        World.Step();
        Assert.Equal("c 0,0 50x50", Places(p.Find("r")!));
    }

    [Fact]
    public void Edges_can_be_tied_to_widgets_anywhere()
    {
        var p = Place("""
            <node name="a" size="50" x="-60"/>
            <node name="far" size="10" x="100" y="50"><node name="b" size="20 30">
              <component class="Anchors"><left target="@a" relative="1" offset="5"/><right target="@p" relative="1" offset="-10"/>
                <top target="@a" relative="0"/></component>
            </node></node>
            """);
        var b = p.Find("far/b")!.Get<Widget>()!;
        var corners = b.WorldCorners.Select(c => p.ToLocal(c)).ToArray();
        Assert.Equal((220, 30, new Vector3(-30, -55, 0)), (b.Width, b.Height, Vector3.Round(corners[0])));
    }

    [Fact]
    public void Texts_measure_right_when_they_are_set()
    {
        Resources.Use(_content);
        var stage = new Stage();
        var label = new SceneObject("label", stage.Root).Add(new Label { Width = 400, Height = 30 });
        label.Text = "Red and blue";
        float plain = label.PrintedSize.X;
        label.Text = "[FF0000]Red[-] and [s]blue[/s]";
        Assert.Equal(plain, label.PrintedSize.X, .01f);
        label.Markup = false;
        Assert.True(label.PrintedSize.X > plain * 1.5f);
        (label.Markup, label.Text) = (true, "a [b] c [");
        Assert.True(label.PrintedSize.X > 4 * label.FontSize / 3, "unknown brackets are letters");

        label.Text = "three";
        int word = (int)label.PrintedSize.X + 1;        // in whichever font this machine has
        (label.Text, label.Fit, label.Size) = ("one two three", Fit.Wrap, new(word, 100));
        Assert.Equal(3, label.Lines);
        (label.Fit, label.Width) = (Fit.Shrink, 2 * word);
        Assert.True(label.Lines == 1 && label.PrintedSize.X <= 2 * word + 1 && label.PrintedFontSize < label.FontSize);
        label.Fit = Fit.Resize;
        int width = label.Width;
        label.Text = "one two three four";
        Assert.True(label.Width > width);
        label.Fit = Fit.Grow;
        label.Width = 60;
        label.Text = "one two three four five";
        Assert.True(label.Width == 60 && label.Height > 3 * label.FontSize);
    }

    [Fact]
    public void Texts_follow_the_language_also_where_nobody_looks()
    {
        Resources.Use(_content);
        var stage = new Stage();
        var hidden = new SceneObject("hidden", stage.Root) { Active = false };
        var label = hidden.Add<Label>();
        hidden.Add<Localize>().Key = "shop.title";
        Assert.Equal("Building shop", label.Text);
        try
        {
            Texts.Language = "Korean";
            Assert.Equal(("건물 상점", "no.such"), (label.Text, Texts.Get("no.such")));
            hidden.Get<Localize>()!.Destroy();
            label.Text = "by code";
        }
        finally { Texts.Language = "English"; }
        Assert.Equal("by code", label.Text);
    }
}
