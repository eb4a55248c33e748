using System.Numerics;
using R3;

namespace Engine.Tests;

/// <summary>What widgets are told when the player uses mouse and fingers on a blind canvas.</summary>
public class PointerEvents
{
    // Each stage has a at -100,0 and b at 100,0, both 100 wide.
    public static readonly TheoryData<string, string, string, Action<Stage>?> Plays = new()
    {
        { "a click", "move -100,0 | tap -100,0", "a.over a.down a.up a.click", null },
        { "pressed and let go beside it: no click, but the release is told", "down -52,0 | up -45,0", "a.over a.down a.out a.up", null },
        { "up to 20 units are a click, more are a drag that ends it", "down -100,0 | move -82,0 | up | down -100,0 | move -70,0 | move -100,0 | up",
            "a.over a.down a.up a.click a.down a.drag a.up a.end", null },
        { "a drop is told to what lies below", "down -100,0 | move -50,0 | move 100,0 | up", "a.over a.down a.out a.drag a.up b.got-a a.end b.over", null },
        { "wholly transparent widgets are not there, nearly transparent ones are", "tap -100,0 | tap 100,0", "b.over b.down b.up b.click",
            s => (s.Root.Find("a")!.Get<Widget>()!.Alpha, s.Root.Find("b")!.Get<Widget>()!.Alpha) = (0, .01f) },
        { "the alpha of what is above counts", "tap 0,200", "", s =>
            {
                var above = s.Put("above", 0, 0, 10);
                s.Put("c", 0, 200, parent: above);
                above.Get<Widget>()!.Alpha = 0;
            } },
        { "a hitArea that is switched off lets the pointer through", "tap -100,0", "low.over low.down low.up low.click", s =>
            {
                s.Put("low", -100, 0).SiblingIndex = 0;
                s.Root.Find("a")!.Get<HitArea>()!.Enabled = false;
            } },
        { "later ones lie in front, unless the depth says otherwise", "tap -100,0", "low.over low.down low.up low.click", s =>
            {
                var low = s.Put("low", -100, 0);
                low.SiblingIndex = 0;
                Widget.AddDepth(low, 1);
            } },
        { "a panel is one unit, whatever depth its widgets have", "tap -100,0", "a.over a.down a.up a.click", s =>
            {
                var panel = new SceneObject("panel", s.Root) { SiblingIndex = 0 };
                panel.Add<Panel>();
                Widget.AddDepth(s.Put("deep", -100, 0, parent: panel), 99);
            } },
        { "what a panel clips away cannot be hit; its region can be moved", "tap 0,200 | tap 0,290", "c.over c.down c.up c.click c.out", s =>
            {
                var panel = new SceneObject("panel", s.Root) { Position = new(0, 200, 0) };
                panel.Add(new Panel { Clip = true, Width = 100, Height = 100 });
                s.Put("c", 0, 50, 200, panel);
                s.Put("d", 0, 80, 20, panel);
            } },
        { "what stands out of a button is pressed for it, what stands out of a window is nobody's", "tap -100,80 | tap 100,0",
            "a.over a.down a.up a.click a.out b.over b.down b.up b.click", s =>
            {
                var window = new SceneObject("window", s.Root) { Position = new(100, 200, 0) };
                window.Add(new Widget { Width = 100, Height = 100 });
                window.Add<HitArea>();
                foreach (var (holder, y) in new[] { (s.Root.Find("a")!, 80), (window, -200) })
                    new SceneObject("part", holder) { Position = new(0, y, 0) }.Add(new Widget { Width = 40, Height = 40, Box = new() { Free = true } });
            } },
        { "nothing is told while all is ignored, and what was held is let go", "down -100,0 | wait 1 | up | tap 100,0", "a.over a.down a.out a.up",
            s => s.Root.Add(new Later { Frame = 2, Act = () => Pointer.IgnoreAll = true }) },
        { "another window takes the focus: no click, also for a release that the system makes up", "down -100,0 | away | up | tap 100,0",
            "a.over a.down a.up a.out b.over b.down b.up b.click", null },
        { "quick clicks at one place are for what the first one has hit, by whatever finger", $"{Again} | touch -100,0 | lift | wait 25 | tap -100,0",
            "a.over a.down a.up a.click a.out new.over new.down new.up new.click", static s => OnFirstClick(s, () => s.Put("new", -100, 0)) },
        { "and only as long as a double click may last", $"{Again} | wait 12 | {Again} | wait 12 | tap -100,0",
            "a.over a.down a.up a.click a.out new.over new.down new.up new.click", static s => OnFirstClick(s, () => s.Put("new", -100, 0)) },
        { "what has come up can be dragged at once, and clicked elsewhere", $"{Again} | down -100,0 | move -60,0 | up | tap -60,0",
            "a.over a.down a.up a.click a.out new.over new.drag new.end new.down new.up new.click",
            static s => OnFirstClick(s, () => s.Put("new", -100, 0)) },
        { "the same thing hears them all, also when it has been made anew", "tap -100,0 | tap -100,0",
            "a.over a.down a.up a.click a.over a.down a.up a.click", static s => OnFirstClick(s, () =>
            {
                s.Root.Find("a")!.Destroy();
                s.Put("a", -100, 0);
            }) },
        { "but not when it stands for something else", "tap -100,0 | tap -100,0", "a.over a.down a.up a.click",
            static s => OnFirstClick(s, () => Pointer.Renew(s.Root)) },
        { "clicks come as a stream, too", "tap -100,0 | tap 100,0", "a.over a.down a.up a.click heard a.out b.over b.down b.up b.click",
            s => s.Root.Find("a")!.Clicks().Subscribe(_ => s.Diary.Add("heard")) },
        { "a finger does not hover", "touch -100,0 | lift", "a.down a.up a.click", null },
        { "a press and a release between two frames are told in turn", "tap -100,0 | wheel 2", "a.over a.down a.up a.click a.wheel2", null },
        { "a widget that appears under a resting mouse is told so", "move 0,200 | wait 2", "c.over", s =>
            s.Root.Add(new Later { Frame = 2, Act = () => s.Put("c", 0, 200) }) },
    };

    const string Again = "tap -100,0 | tap -100,0";

    static void OnFirstClick(Stage stage, Action act) => stage.Root.Find("a")!.Clicks().Take(1).Subscribe(_ => act());

    sealed class Later : Component
    {
        public int Frame;
        public Action Act = static () => { };
        protected override void Update()
        {
            if (Time.Frame == Frame) Act();
        }
    }

    [Theory, MemberData(nameof(Plays))]
    public void Tells(string rule, string script, string diary, Action<Stage>? prepare)
    {
        var stage = new Stage();
        stage.Put("a", -100, 0);
        stage.Put("b", 100, 0);
        prepare?.Invoke(stage);
        stage.Play(script);
        Assert.True(diary == string.Join(' ', stage.Diary), $"{rule}\nwanted {diary}\n   got {string.Join(' ', stage.Diary)}");
    }

    /// <summary>A question comes up under a hand that clicks on. The second click comes while its picture is made, the third after a pause.</summary>
    [Theory]
    [InlineData("one slow picture", .45, Time.Step, .6, false)]
    [InlineData("a very slow one", 4, Time.Step, .6, false)]
    [InlineData("slow ones all along", .2, .2, .6, false)]
    [InlineData("he has paused", .45, Time.Step, .75, true)]
    [InlineData("he has paused, and all are slow", .2, .2, .8, true)]
    public void Who_clicks_on_answers_no_question_unread(string what, double firstPicture, double others, double pause, bool answers)
    {
        var stage = new Stage();
        stage.Put("a", 0, 0);
        OnFirstClick(stage, () =>
        {
            var question = stage.Put("question", 0, 0);
            question.Add<Trigger>();
            question.Add<ReadFirst>();
        });
        stage.Play("tap 0,0");
        Click(firstPicture);
        for (int i = 1; i < Math.Round(pause / others); i++) Window.CatchUp(others);
        Click(others);
        stage.Frames();
        Assert.Equal((what, answers), (what, stage.Diary.Contains("question.click")));

        static void Click(double picture)
        {
            Input.Feed(new(InputKind.Down, Screen.Size / 2));
            Input.Feed(new(InputKind.Up, Screen.Size / 2));
            Window.CatchUp(picture);
        }
    }

    [Fact]
    public void Two_fingers_lifted_together_are_one_click()
    {
        var stage = new Stage();
        stage.Put("buy", 0, 0);
        for (int taps = 1; taps <= 2; taps++)
        {
            foreach (var kind in (InputKind[])[InputKind.TouchDown, InputKind.TouchUp])
            {
                for (int finger = 1; finger <= 2; finger++) Input.Feed(new(kind, Screen.Size / 2, finger));
                stage.Frames();
            }
            Assert.Equal(taps, stage.Diary.Count(heard => heard == "buy.click"));
        }
    }

    sealed class Way : Component
    {
        public readonly List<Vector2> Told = [];
        void OnDrag(Vector2 units) => Told.Add(units);
    }

    [Fact]
    public void However_often_a_mouse_reports_a_drag_is_told_once_a_frame()
    {
        var stage = new Stage();
        var way = stage.Put("a", 0, 0).Add<Way>();
        stage.Play("down 0,0 | move 30,0");
        for (int x = 31; x <= 50; x++) Input.Feed(new(InputKind.Move, new(640 + x, 360)));
        stage.Play("up 50,0");
        Assert.Equal([new(30, 0), new(20, 0)], way.Told);
    }

    [Fact]
    public void A_key_that_is_down_when_the_focus_comes_is_no_press()
    {
        var stage = new Stage();
        List<bool> down = [];
        foreach (var kind in new[] { InputKind.KeyHeld, InputKind.KeyDown, InputKind.KeyUp, InputKind.KeyDown })
        {
            Input.Feed(new(kind, Code: (int)Key.Enter));
            stage.Frames();
            down.Add(Input.WentDown(Key.Enter) || Input.WentUp(Key.Enter));
        }
        Assert.Equal([false, false, false, true], down);
    }

    [Fact]
    public void Rays_find_the_widgets_of_their_layers_that_the_pointer_would_find()
    {
        var stage = new Stage();
        foreach (var name in new[] { "low", "off", "unseen", "other", "top" }) stage.Put(name, 0, 0).Layer = name == "other" ? 9 : 8;
        stage.Root.Find("off")!.Get<HitArea>()!.Enabled = false;
        stage.Root.Find("unseen")!.Get<Widget>()!.Alpha = 0;
        stage.Root.Find("top")!.Get<HitArea>()!.Size = new(20);

        string Found(float x, uint layers)
        {
            List<SceneObject> all = [];
            stage.Canvas.HitAll(new(640 + x, 360), all, layers);
            Assert.Same(all.FirstOrDefault(), stage.Canvas.Hit(new(640 + x, 360), layers));
            return string.Join(' ', all.Select(hit => hit.Name));
        }
        Assert.Equal(["top other low", "top low", "other", "low", ""],
            [Found(0, ~0u), Found(0, 1 << 8), Found(0, 1 << 9), Found(30, 1 << 8), Found(60, ~0u)]);
    }

    [Fact]
    public void The_town_asks_whose_the_pointer_is()
    {
        var stage = new Stage();
        stage.Put("a", -100, 0);
        SceneObject? clicked = null;
        Pointer.Ui.Clicked += o => clicked = o;
        stage.Play("touch -100,0");
        Assert.True(Pointer.Ui.IsOver(1) && Pointer.OverUi && !Pointer.Ui.IsOver(0));
        stage.Play("lift");
        Assert.True(Pointer.Ui.IsOver(1), "still asked in the frame of the release");
        Assert.Equal((Time.Frame, "a"), (Pointer.Ui.ClickFrame, clicked?.Name));
        stage.Frames();
        Assert.False(Pointer.OverUi);
    }

    [Fact]
    public void Bubbles_in_the_town_get_what_the_window_leaves()
    {
        var stage = new Stage();
        var eye = new SceneObject("camera") { Position = new(0, 40, -40), Angles = new(45, 0, 0) };
        eye.Add<Camera>();
        var town = new SceneObject("bubbles") { Layer = Layers.WorldUi };
        town.Add<WorldCanvas>();
        var first = stage.Put("first", 0, 0, 60, town);
        var second = stage.Put("second", 0, 0, 60, town);
        foreach (var bubble in new[] { first, second }) (bubble.Scale, bubble.Angles) = (new(.02f), eye.Angles);
        (first.Position, second.Position) = (new(3, 0, 0), new(3.5f, 0, 0));
        Widget.AddDepth(first, 50);

        var at = eye.Get<Camera>()!.ToScreen(new(3.4f, 0, 0));
        stage.Play($"tap {at.X - 640},{at.Y - 360}");
        Assert.Equal("second.over second.down second.up second.click", string.Join(' ', stage.Diary));
        Assert.True(Pointer.Town.IsOver(0) && !Pointer.OverUi);

        uint shown = eye.Get<Camera>()!.Mask;
        eye.Get<Camera>()!.Mask = 0;
        Assert.Null(town.Get<WorldCanvas>()!.Hit(new(at.X, at.Y)));
        eye.Get<Camera>()!.Mask = shown;

        stage.Diary.Clear();
        stage.Put("hud", at.X - 640, at.Y - 360);
        stage.Play("wait 25 | tap");
        Assert.Equal("hud.over second.out hud.down hud.up hud.click", string.Join(' ', stage.Diary));
    }
}
