using System.Numerics;

namespace Engine.Tests;

public sealed class Animators : IDisposable
{
    const string Clips = """
        clip low 1 loop
          ARM y 0:1
          NOBODY y 0:5
        clip high 2 loop
          ARM y 0:3
          event .5 Heard 7
        clip open 1
          ARM x 0:0 1:2
          ARM scale 0:1 1:2
        """;

    const string Definition = """
        clips test
        state move blend speed 0:low 2:high
          to open Open fade=.5
        state open
          to high
          behaviour Engine.Tests.Animators+Bell ring=ding
        any
          to move speed>5
        """;

    sealed class Bell : StateBehaviour
    {
        public string ring = "";
        protected override void OnEnter(Animator animator) => animator.Object.Tag += $"+{ring}";
        protected override void OnExit(Animator animator) => animator.Object.Tag += $"-{ring}";
    }

    sealed class Ear : Component
    {
        void Heard(int n) => Object.Tag += n;
    }

    readonly string _before = Resources.Root;
    readonly DirectoryInfo _root = Directory.CreateTempSubdirectory("motion");
    readonly SceneObject _figure, _arm;

    public Animators()
    {
        World.Reset();
        File.WriteAllText(Path.Combine(_root.CreateSubdirectory("clips").FullName, "test.clips"), Clips);
        File.WriteAllText(Path.Combine(_root.CreateSubdirectory("animators").FullName, "test.animator"), Definition);
        Resources.Use(_root.FullName);
        _figure = new SceneObject("figure").Add<Ear>().Object;
        _arm = new("ARM", new("BODY", _figure)) { Position = new(0, 10, 0) };
    }

    public void Dispose()
    {
        Resources.Use(_before);
        _root.Delete(recursive: true);
    }

    static void Run(float seconds)
    {
        for (int i = 0; i < seconds * 60; i++) World.Step();
    }

    [Fact]
    public void An_animator_blends_fades_and_follows_its_ways()
    {
        var animator = _figure.Add(new Animator { Definition = "test" });
        animator.SetFloat("speed", 1);
        animator.Play("nothing of the kind");
        animator.Advance(0);
        Assert.Equal((12, "move", 1.5f), (_arm.Position.Y, animator.State.Name, animator.State.Length));

        animator.SetTrigger("Open");
        Run(.25f);
        Assert.Equal(11, _arm.Position.Y, .01f);
        Assert.Equal(("move", "+ding"), (animator.State.Name, _figure.Tag));
        Run(.5f);
        Assert.True(animator.State.Is(Animator.Hash("Base Layer.open")));

        Run(3);
        Assert.Equal((new Vector3(0, 13, 0), Vector3.One, "+ding-ding77"), (_arm.Position, _arm.Scale, _figure.Tag));
        animator.SetFloat("speed", 6);
        Run(1);
        Assert.Equal("move", animator.State.Name);
        Assert.Equal(.5f, animator.State.NormalizedTime, .01f);
        Assert.Equal(0, Log.Errors);
    }

    [Fact]
    public void A_player_ends_goes_on_with_its_queue_and_finds_new_joints()
    {
        var player = _figure.Add(new ClipPlayer { Clip = "open" });
        Run(1.1f);
        Assert.Equal((false, new Vector3(-2, 10, 0)), (player.Playing, _arm.Position));
        player.Play("open");
        player.Queue("low");
        Run(.5f);
        Assert.Equal((true, false), (player.IsPlaying("open"), player.IsPlaying("low")));
        Run(.6f);
        Assert.Equal(new(0, 11, 0), _arm.Position);

        var other = new SceneObject("ARM", _arm.Parent);
        _arm.DestroyNow();
        Run(.1f);
        Assert.Equal(1, other.Position.Y);

        // A town may be open for weeks.
        player["low"]!.Time = 1_000_000;
        Run(.5f);
        Assert.Equal(1_000_000.5, player["low"]!.Time, .01);
    }

    [Fact]
    public void A_slip_is_told_with_its_line()
    {
        File.AppendAllText(Path.Combine(_root.FullName, "clips/test.clips"), "\n  ARM wobble 0:1");
        File.AppendAllText(Path.Combine(_root.FullName, "animators/test.animator"), "\n  to nowhere");
        Assert.Equal([("test.clips", 10), ("test.animator", 9)], MotionFiles.Faults.Select(fault => (Path.GetFileName(fault.File), fault.Line)));
    }

    [Fact]
    public void A_timeline_shows_any_moment_and_keeps_its_last()
    {
        var timeline = _figure.Add(new Timeline { Clip = "open" });
        timeline.Time = .5f;
        Run(1);
        Assert.Equal(1.5f, _arm.Scale.X, .001f);

        timeline.Play();
        Assert.Equal(1, _arm.Scale.X);
        Run(2);
        Assert.False(timeline.Playing);
        Assert.Equal(2, _arm.Scale.X);
    }
}
