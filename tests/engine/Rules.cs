using System.Collections;
using System.Numerics;
using R3;

namespace Engine.Tests;

/// <summary>The rules across frames that game code relies on, each a short play with the diary it must leave.</summary>
public class Rules
{
    static readonly List<string> Diary = [];

    class Witness : Component
    {
        public string Id = "";
        protected string Me => Id == "" ? Name : Id;
        protected override void Awake() => Diary.Add($"{Me}.awake");
        protected override void OnEnable() => Diary.Add($"{Me}.on");
        protected override void Start() => Diary.Add($"{Me}.start");
        protected override void FixedUpdate() => Diary.Add($"{Me}.fixed");
        protected override void Update() => Diary.Add($"{Me}.frame");
        protected override void LateUpdate() => Diary.Add($"{Me}.late");
        protected override void OnDisable() => Diary.Add($"{Me}.off");
        protected override void OnDestroy() => Diary.Add($"{Me}.gone");
        protected override void OnPause(bool paused) => Diary.Add($"{Me}.paused{paused}");
        void Open(int page) => Diary.Add($"{Me}.open{page}");
    }

    sealed class Walker : Component
    {
        public IEnumerator Walk()
        {
            Diary.Add("a");
            yield return null;
            Diary.Add("b");
            yield return Nothing();
            Diary.Add("c");
            yield return .05f;
            Diary.Add("d");
        }
        static IEnumerator Nothing() { yield break; }
        public IEnumerator Waits(object other)
        {
            yield return other;
            Diary.Add("after");
        }
        public IEnumerator Restarts()
        {
            yield return null;
            StopRoutines();
            StartRoutine(Mark("new"));
            Diary.Add("rest");
            yield return null;
            Diary.Add("never");
        }
        public IEnumerator Mark(string text)
        {
            Diary.Add(text);
            yield return null;
            Diary.Add(text + "2");
        }
        void Again()
        {
            Diary.Add("again");
            if (Diary.Count < 9) CallLater("Again", 0);
        }
        public IEnumerator Fails()
        {
            yield return null;
            throw new InvalidOperationException("on purpose");
        }
    }

    public static readonly TheoryData<string, string, Action> Plays = new()
    {
        { "hooks come in tree order, starts before the first frame hook",
          "a.awake a.on b.awake b.on | a.start b.start a.frame b.frame a.late b.late | a.fixed b.fixed a.frame b.frame a.late b.late", () =>
          {
              var a = SceneObject.Detached("a"); a.Add<Witness>();
              new SceneObject("b", a).Add<Witness>();
              a.SetParent(null);
              Frame(); Frame();
          } },
        { "an object saved inactive wakes whole when it is opened, before the message that follows; start comes later",
          "p.awake p.on q.awake q.on p.open3 | p.start q.start p.frame q.frame p.late q.late", () =>
          {
              var p = SceneObject.Detached("p"); p.Add<Witness>(); new SceneObject("q", p).Add<Witness>();
              p.Active = false;
              p.SetParent(null);
              p.Active = true; p.Active = true;
              p.Send("Open", 3);
              Frame();
          } },
        { "a disabled component loses its frame hooks only",
          "a.awake a.on a.off a.open1 | ", () =>
          {
              var a = new SceneObject("a"); a.Add<Witness>().Enabled = false;
              a.Send("Open", 1);
              Frame();
          } },
        { "destroying waits for the end of the frame, runs all hooks, then equals null",
          "a.awake a.on | a.start a.frame a.late a.off a.gone True", () =>
          {
              var a = new SceneObject("a"); var w = a.Add<Witness>();
              a.Destroy();
              Frame();
              Diary.Add((a == null && w == null && a is not null).ToString());
          } },
        { "of two wishes to destroy the sooner counts",
          "a.awake a.on | a.start a.frame a.late a.off a.gone", () =>
          {
              var a = new SceneObject("a"); a.Add<Witness>();
              a.Destroy();
              a.Destroy(delay: 9);
              Frame();
          } },
        { "a hook that switches its own object off leaves nothing half awake",
          "x.off? | ", () =>
          {
              var a = SceneObject.Detached("a"); a.Add<Shy>(); new SceneObject("b", a).Add<Witness>();
              a.SetParent(null);
              Frame();
          } },
        { "a routine runs to its first wait at once; a nested one that ends at once costs no frame; seconds are game time",
          "a | b c | | | d", () =>
          {
              var w = new SceneObject("w").Add<Walker>();
              w.StartRoutine("Walk");
              for (int i = 0; i < 4; i++) Frame();
          } },
        { "who waits for a stopped routine never resumes",
          "a | b c | |", () =>
          {
              var w = new SceneObject("w").Add<Walker>();
              var walk = w.StartRoutine(w.Walk())!;
              w.StartRoutine(w.Waits(walk));
              Frame(); Frame();
              walk.Stop();
              Frame();
          } },
        { "stop-all inside a routine ends the caller at its next wait, not what it starts after",
          "| new rest | new2 |", () =>
          {
              var w = new SceneObject("w").Add<Walker>();
              w.StartRoutine(w.Restarts());
              Frame(); Frame(); Frame();
          } },
        { "switching the object off ends its routines, disabling the component does not",
          "m n | m2 |", () =>
          {
              var m = new SceneObject("m").Add<Walker>(); var n = new SceneObject("n").Add<Walker>();
              m.StartRoutine("Mark", "m"); n.StartRoutine("Mark", "n");
              m.Enabled = false; n.Object.Active = false; n.Object.Active = true;
              Frame(); Frame();
          } },
        { "one that throws stops no other", "m | m2 |", () =>
          {
              var w = new SceneObject("w").Add<Walker>();
              w.StartRoutine("Fails"); w.StartRoutine("Mark", "m");
              Frame(); Frame();
              Assert.Equal(1, Log.Errors);
          } },
        { "a wait that throws ends its routine and no other", "m | m2 |", () =>
          {
              var w = new SceneObject("w").Add<Walker>();
              w.StartRoutine("Waits", new Broken()); w.StartRoutine("Mark", "m");
              Frame(); Frame();
              Assert.Equal(1, Log.Errors);
          } },
        { "a delayed call outlasts stop-all; one that asks for itself at once comes once a frame", "| again | again", () =>
          {
              var w = new SceneObject("w").Add<Walker>();
              w.CallLater("Again", 0);
              w.StopRoutines();
              Frame(); Frame();
          } },
        { "a destroyed hook that destroys its object runs once", "gone", () => new SceneObject("a").Add<Thorough>().Object.DestroyNow() },
        { "only a game that was paused resumes, and once", "a.awake a.on a.pausedTrue a.pausedFalse", () =>
          {
              new SceneObject("a").Add<Witness>();
              foreach (bool paused in (bool[])[false, true, true, false, false]) World.Pause(paused);
          } },
        { "in a frame come hooks, routines, streams, tweens, then late hooks",
          "a.awake a.on m | a.start a.frame m2 timer frames tween a.late", () =>
          {
              Tweens.After(0, () => Diary.Add("tween"));
              Observable.NextFrame().Subscribe(_ => Diary.Add("frames"));
              Observable.Timer(TimeSpan.FromMilliseconds(1)).Subscribe(_ => Diary.Add("timer"));
              new SceneObject("a").Add<Witness>().Object.Add<Walker>().StartRoutine("Mark", "m");
              Frame();
          } },
        { "who subscribed first hears first; what a listener publishes is heard whole before the next; latecomers hear nothing old",
          "first1 first2 second2 second1 published", () =>
          {
              Broker.Receive<int>().Subscribe(n => { Diary.Add($"first{n}"); if (n == 1) Broker.Publish(2); });
              Broker.Receive<int>().Subscribe(n => Diary.Add($"second{n}"));
              Broker.Publish(1);
              Broker.Receive<int>().Subscribe(n => Diary.Add("late"));
              Diary.Add("published");
          } },
        { "a listener that throws stays subscribed and silences nobody", "try1 next1 try2 next2", () =>
          {
              Broker.Receive<int>().Subscribe(n => { Diary.Add($"try{n}"); throw new InvalidOperationException("on purpose"); });
              Broker.Receive<int>().Subscribe(n => Diary.Add($"next{n}"));
              Broker.Publish(1); Broker.Publish(2);
              Assert.Equal(2, Log.Errors);
          } },
        { "a subscription outlasts switching its object off, and ends with it, also with one that never woke", "1 2 |", () =>
          {
              var o = new SceneObject("o") { Active = false };
              Broker.Receive<int>().Subscribe(n => Diary.Add($"{n}")).AddTo(o);
              Broker.Publish(1);
              o.Destroy();
              Broker.Publish(2);
              Frame();
              Broker.Publish(3);
          } },
        { "a burst comes as one list after its quiet time", "| | | | 1+2 |", () =>
          {
              Broker.Receive<int>().Bursts(45).Subscribe(all => Diary.Add(string.Join('+', all)));
              Broker.Publish(1); Frame();
              Broker.Publish(2); Frame(); Frame(); Frame(); Frame();
          } },
        { "timers and tweens stand still with the game's time", "| | | | tick tween | | tick", () =>
          {
              Observable.Interval(TimeSpan.FromSeconds(2 * Time.Step)).Subscribe(_ => Diary.Add("tick"));
              Tweens.After(2 * Time.Step, () => Diary.Add("tween"));
              Time.Scale = 0; Frame(); Frame();
              Time.Scale = 1; Frame(); Frame(); Frame(); Frame();
          } },
        { "a tween goes on with an inactive object, ends silently with a destroyed one or a kill, and calls back at once when completed",
          "completed | | inactive |", () =>
          {
              var all = "inactive destroyed killed completed".Split(' ').Select(name => new SceneObject(name)).ToArray();
              foreach (var o in all) o.ScaleTo(2, 2 * Time.Step).OnFinished(() => Diary.Add(o.Name));
              all[0].Active = false; all[1].Destroy(); all[2].KillTweens(); all[3].CompleteTweens();
              Frame(); Frame(); Frame();
          } },
        { "a tree runs its own steps in one tick, those of a body one a tick; 'if' asks once; terminate aborts only at the top",
          "a if b Running | c Running | Running | d Abort | Abort |", () => Ticks(5,
              Say("a"), Do.If(() => Asks("if", true), Say("b"), Say("c"), Do.Terminate(), Do.If(() => false)),
              Say("d"), Do.Terminate(), Say("never")) },
        { "'while' asks in every tick and leaves its body where it stands; a wait counts game time",
          "? x Running | ? Running | ? Running | ? y Running | ? end Success |", () => Ticks(5,
              Do.While(() => Asks("?", Time.Frame < 4), Say("x"), Do.Wait(Time.Step), Say("y"), Say("never")), Say("end")) },
        { "a selector tries one branch a tick and starts over after one that acts", "1 Running | 2 act Running | 1 Running |", () => Ticks(3,
              Do.While(() => true, Do.Selector(Do.If(() => Asks("1", false)), Do.If(() => Asks("2", true), Say("act")), Say("never")))) },
    };

    static Do Say(string text) => Do.Call(() => Diary.Add(text));

    static bool Asks(string text, bool answer)
    {
        Diary.Add(text);
        return answer;
    }

    static void Ticks(int count, params Do[] steps)
    {
        var tree = new BehaviourTree(steps);
        for (int i = 0; i < count; i++)
        {
            Diary.Add($"{tree.Tick()}");
            Frame();
        }
    }

    sealed class Shy : Component
    {
        protected override void Awake() { Diary.Add("x.off?"); Object.Active = false; }
        protected override void OnEnable() => Diary.Add("wrong");
    }

    sealed class Thorough : Component
    {
        protected override void OnDestroy()
        {
            Diary.Add("gone");
            if (Diary.Count < 9) Object.DestroyNow();
        }
    }

    sealed class Broken : WaitCondition
    {
        protected override bool KeepWaiting => throw new InvalidOperationException("on purpose");
    }

    static void Frame()
    {
        Diary.Add("|");
        World.Step();
    }

    [Theory, MemberData(nameof(Plays))]
    public void Hold(string rule, string diary, Action play)
    {
        World.Reset();
        Diary.Clear();
        play();
        Assert.True(Words(diary) == Words(string.Join(' ', Diary)), $"{rule}\nwanted {diary}\n   got {string.Join(' ', Diary)}");
        static string Words(string text) => string.Join(' ', text.Split(' ', StringSplitOptions.RemoveEmptyEntries));
    }

    sealed class Hub : Component
    {
        [Authored] int _size = 1;
        public Witness? Friend;
        public List<Note> Notes = [];
        public Dictionary<int, string> Found = [];
        public Callbacks Click = new();
        public string Heard = "";
        public int Size { get => _size; set => _size = value; }
        [Record] public sealed class Note { public SceneObject? At; public int Count; }
        void Say(long n) => Heard += $"long{n} ";
        void Say(string s) => Heard += $"text{s} ";
        void Go() => Heard += "go ";
        void Turn(bool on) => Heard += $"turn{on} ";
        void Take(Witness w) => Heard += $"take{w.Name} ";
    }

    [Fact]
    public void Messages_choose_their_method()
    {
        World.Reset();
        var o = new SceneObject("o"); var hub = o.Add<Hub>(); o.Add<Witness>();
        foreach (object? argument in new object?[] { 5, 7L, "x" }) o.Send("Say", argument);
        o.Send("Go", 3); o.Send("Turn"); o.Send("Take", o); o.Send("Say", 2.5);
        Assert.False(o.Send("OnClose"));
        Assert.Equal("long5 long7 textx go turnFalse takeo ", hub.Heard);
    }

    [Fact]
    public void Copies_point_into_themselves_and_share_no_state()
    {
        World.Reset();
        var template = SceneObject.Detached("t"); var child = new SceneObject("c", template);
        var hub = template.Add<Hub>();
        var outside = new SceneObject("outside").Add<Witness>();
        (hub.Size, hub.Friend) = (9, child.Add<Witness>());
        hub.Notes.Add(new() { At = child, Count = 4 }); hub.Notes.Add(new() { At = outside.Object });
        hub.Found[1] = "seen";
        hub.Click.Add(new Callback(child, "Open", 2));

        var copy = template.Copy(); var made = copy.Get<Hub>()!;
        Diary.Clear();
        made.Click.Run();

        Assert.Equal((9, 0, 4), (made.Size, made.Found.Count, made.Notes[0].Count));
        Assert.Same(copy.Children[0], made.Notes[0].At);
        Assert.Same(copy.Children[0], made.Friend!.Object);
        Assert.Same(outside.Object, made.Notes[1].At);
        Assert.NotSame(hub.Notes[0], made.Notes[0]);
        Assert.Equal(["c.open2"], Diary);
        Assert.False(template.ActiveInTree);
    }

    [Fact]
    public void Searches_differ_in_what_they_see()
    {
        World.Reset();
        var ui = new SceneObject("UI"); var one = new SceneObject("list", ui); var two = new SceneObject("list", ui);
        var row = new SceneObject("row (1)", two); new SceneObject("hidden", ui).Active = false;
        Assert.Same(row, World.Find("/UI/list/row (1)"));
        Assert.Null(World.Find("UI/hidden"));
        Assert.NotNull(ui.Find("hidden"));
        Assert.Same(one, ui.FindDeep("list"));
        Assert.Null(World.FindNamed("hidden"));
        var next = Scene.Prepare("map"); row.SetScene(next);
        Assert.False(row.ActiveInTree);
        next.Activate();
        Assert.True(row.ActiveInTree);
        next.Unload();
        Assert.True(row == null);
    }

    [Theory]
    [InlineData(0, 90, 0, 1, 0, 0)]         // yaw turns north to east
    [InlineData(90, 0, 0, 0, -1, 0)]        // pitch looks down
    [InlineData(30, 200, 340, 0, 0, 0)]
    public void Angles_read_back_as_set(float x, float y, float z, float fx, float fy, float fz)
    {
        World.Reset();
        var parent = new SceneObject("p") { Position = new(3, 0, 1), Angles = new(0, 40, 0), Scale = new(2) };
        var o = new SceneObject("o") { Angles = new(x, y, z) };
        if (x != 90) Assert.True(Vector3.Distance(new(x, y, z), o.Angles) < .01f, $"{o.Angles}");
        if (fx + fy + fz != 0) Assert.True(Vector3.Distance(new(fx, fy, fz), o.Forward) < 1e-4f, $"{o.Forward}");
        var (at, forward) = (o.WorldPosition, o.Forward);
        o.SetParent(parent, keepWorld: true);
        Assert.True(Vector3.Distance(at, o.WorldPosition) + Vector3.Distance(forward, o.Forward) < 1e-4f);
        o.LookAt(o.WorldPosition + new Vector3(0, 0, -5));
        Assert.True(Vector3.Distance(-Vector3.UnitZ, o.Forward) < 1e-4f);
    }
}
