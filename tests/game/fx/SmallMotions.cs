using System.Numerics;
using Engine;

namespace Game.Tests;

public class SmallMotions
{
    public SmallMotions() => World.Reset();

    static void Run(float seconds)
    {
        for (int i = 0; i < MathF.Round(seconds * 60); i++) World.Step();
    }

    static SceneObject At(float x, float z = 0) => new("point") { Position = new(x, 0, z) };

    static BezierPath Line(float from, float to) => At(0).Add(new BezierPath
    {
        point_00 = At(from),
        point_01 = At(float.Lerp(from, to, 1 / 3f)),
        point_02 = At(float.Lerp(from, to, 2 / 3f)),
        point_03 = At(to),
    });

    [Fact]
    public void A_follower_takes_its_curves_in_turn_and_looks_ahead()
    {
        var boat = At(0).Add(new BezierFollower { paths = [Line(0, 6), Line(6, 12)] });
        boat.mode = BezierFollower.MODE.POSITION_AND_DIRECTION;
        Run(3);
        Assert.Equal(9, boat.Object.Position.X, .2f);
        Assert.Equal(1, boat.Object.Forward.X, .01f);
        Run(2);
        Assert.Equal(3, boat.Object.Position.X, .2f);
    }

    [Fact]
    public void A_boat_leaves_foam_only_while_it_sails_ahead()
    {
        var boat = At(0).Add(new Wake()).Object;
        bool Sail(float speed)
        {
            for (int i = 0; i < 600; i++)
            {
                boat.Position += Vector3.UnitZ * speed / 60;
                World.Step();
            }
            return boat.Get<FlatMesh>()!.Enabled;
        }
        Assert.Equal([true, false, true, false], [Sail(1), Sail(0), Sail(1), Sail(-1)]);
    }

    [Fact]
    public void A_page_opens_part_by_part_and_closes_before_the_next_opens()
    {
        List<string> heard = [];
        PageAnimation Page(string name)
        {
            var page = new SceneObject(name).Add(new PageAnimation
            {
                clips = [.. Enumerable.Range(0, 3).Select(_ => new PageAnimation.CLIP { obj = At(0), end = 10 })],
            });
            page.openStart = () => heard.Add("+" + name);
            page.closeComplete = () => heard.Add("-" + name);
            return page;
        }
        var manager = At(0).Add(new PageAnimationManager { pages = [Page("a"), Page("b")] });
        IEnumerable<float> Parts() => manager.pages[0].clips.Select(clip => MathF.Round(clip.obj!.Position.X / 10));

        Run(.15f);
        Assert.Equal([1, 1, 0], Parts());
        Run(.5f);
        manager.Play("B");
        Run(.15f);
        Assert.Equal([1, 1, 0], Parts());
        Run(1);
        manager.ChangePage("b", "a");
        Run(1);
        Assert.Equal(["+a", "-a", "+b", "-b", "+a"], heard);
    }

    [Theory]
    [InlineData(TweenerBase.PlayStyle.Once, 1)]
    [InlineData(TweenerBase.PlayStyle.Loop, .25f)]
    [InlineData(TweenerBase.PlayStyle.Pingpong, .75f)]
    public void A_tweener_waits_its_delay_and_ends_by_its_style(TweenerBase.PlayStyle style, float scale)
    {
        var grown = At(0).Add(new VexaGUITweenScale { style = style, from = Vector3.Zero, startDelay = .5f }).Object;
        Run(1.75f);
        Assert.Equal(scale, grown.Scale.X, .06f);
    }

    [Fact]
    public void A_row_is_aligned_without_its_invisible_parts()
    {
        var row = At(0).Add(new UIContentAlignment { space = 10 });
        foreach (var (width, alpha) in new[] { (100, 1), (50, 1), (70, 0), (100, 1) })
            new SceneObject("part", row.Object).Add(new Widget { Width = width, Alpha = alpha });
        row.Reposition();
        Assert.Equal([-85, 0, 0, 85], row.Object.Children.Select(part => part.Position.X));
    }

    [Theory]
    [InlineData(0, 0, 25)]
    [InlineData(-200, -50, 25)]
    [InlineData(-340, -85, 15)]
    [InlineData(40, 0, 15)]
    public void A_thumb_follows_its_list_and_shortens_past_the_ends(float offset, float y, int length)
    {
        var bar = At(0).Add(new UICustomScrollBar
        {
            scroll_panel = At(0).Add(new Panel { ClipOffset = new(0, offset) }),
            main = At(0).Add<Widget>(),
            background = At(0).Add(new Sprite { Height = 100 }),
            foreground = At(0).Add<Sprite>(),
            FullSize = 400,
        });
        bar.BarUpdate();
        Assert.Equal(y, bar.foreground.Object.Position.Y, .01f);
        Assert.Equal(length, bar.foreground.Height);
    }

    [Fact]
    public void A_fade_takes_panels_before_widgets_and_a_light_goes_out_at_black()
    {
        var widget = At(0).Add<Widget>();
        var panel = new SceneObject("panel", widget.Object).Add<Panel>();
        var light = At(0).Add<Light>();
        TweensAlpha.Begin(widget.Object, 0, 1, .25f);
        Assert.Equal((1, .25f), (widget.Alpha, panel.Alpha));
        TweensColor.Begin(light.Object, 1, Color.White, new(.005f, .002f, .002f));
        Run(.5f);
        Assert.True(light.Enabled);
        Run(1);
        Assert.False(light.Enabled);
    }

    [Fact]
    public void What_plays_goes_on_unless_it_is_restarted()
    {
        var figure = At(0).Add<ClipPlayer>();
        figure.Clip = "walk";
        Assert.True(figure.IsTerminate("walk"));
        figure.PlayOnce("walk");
        Run(.2f);
        figure.PlayOnce("walk");
        figure.Restart("no such clip");
        Assert.Equal(.2f, figure["walk"]!.Time, .02f);
        figure.Restart();
        Assert.Equal((0, false), (figure["walk"]!.Time, figure.IsTerminate("walk")));

        var sparks = Particles.Make("sparkle");
        foreach (bool play in (bool[])[true, true, false]) sparks.Control(play);
        Run(3);
        Assert.False(sparks.Playing);
        sparks.Object.RestartParticle();
        Assert.True(sparks.Playing);
    }

    [Theory]
    [InlineData(2.5f, 1.5f, 2)]
    [InlineData(6, 3, 4)]
    public void A_fast_body_is_slowed_down(float most, float x, float z)
    {
        var body = At(0).Add(new Rigidbody { Velocity = new(3, 0, 4) });
        body.SetMaxVelocity(most);
        Assert.Equal(new(x, 0, z), body.Velocity);
    }
}
