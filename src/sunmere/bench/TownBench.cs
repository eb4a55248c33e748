using System.Diagnostics;
using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>
/// The real game, started as a player starts it, in a town of 300 buildings and decorations and a hundred tiles of path, with the HUD,
/// twenty bubbles, thirty guests with their orders and their talk, and all attractions running.
/// </summary>
static class TownBench
{
    const int Bubbles = 20, Guests = 30, CrowdedBuildings = 8, Paths = 100, PalmId = 54001, PathId = 54004;

    static readonly Vector2 Middle = new(60, 42);

    /// <summary>How far the view has been dragged.</summary>
    static float _way;

    [Bench("town", WindowMode.Offscreen)]
    static void Run(Arguments arguments)
    {
        // The first start bakes what the cache lacks; the limits are those of the second.
        switch (arguments["round"])
        {
            case "first": Bench.Report("town.start.first", Start(), "s"); break;
            case "second": Measure(); break;
            default: StartBench.Twice(["town", .. arguments.Options]); break;
        }
    }

    static void Measure()
    {
        Bench.Report("town.start", Start(), "s", atMost: 4.5);
        var town = SceneTown.Instance;
        var buildings = town.build.GetAllBelow<Building>();
        Bench.Report("town.buildings", buildings.Count, "pieces", atLeast: 300);
        TownSteps.LookAt(Middle);
        foreach (var building in buildings.OrderBy(one => Vector3.Distance(one.Object.Position, town.camera.root.Position)).Take(Bubbles))
            SceneTownWidget.Instance.Add("building_reward", building.Object, building.Object);
        for (int i = 0; i < Paths; i++) Put(PathId, town);
        Enliven(town);
        Journey.Seconds(3);

        var rest = Bench.Time(600, Bench.Frame);
        Bench.Report("town.rest", rest.Median, "ms", atMost: 8);
        Bench.Report("town.rest.allocated", rest.Bytes, "bytes", atMost: 1024);
        Hand.Press(FreePlace());
        var moving = Bench.Time(300, Drag);
        Bench.Report("town.moving.way", _way, "tiles", atLeast: 30);
        Bench.Report("town.moving", moving.Median, "ms", atMost: 14);
        Bench.Report("town.moving.slow", moving.Slow, "ms", atMost: 16.6);
        Bench.Report("town.own-share.moving", OwnShare(Drag), "ms", atMost: 2.5);
        Hand.Release();
        Journey.Seconds(2);
        Bench.Report("town.own-share.rest", OwnShare(Bench.Frame), "ms", atMost: 2.5);

        Bench.Report("town.placing", Placing(town).Median - rest.Median, "ms", atMost: 10);
        town.BuildingAdd(PalmId, enter_edit_page: true);
        Bench.Report("town.editing", Bench.Time(150, Bench.Frame).Median, "ms", atMost: 16);
        Bench.Report("town.memory", Environment.WorkingSet / 1e6, "MB", atMost: 800);
    }

    // A frame that is done early waits for the display; one that is late holds up those after it.
    internal static double Start()
    {
        double seconds = (DateTime.Now - Process.GetCurrentProcess().StartTime).TotalSeconds;
        var watch = Stopwatch.StartNew();
        Dice.Seed(1);
        BackendSteps.Connect(seed: 1);
        Step.Play("start player full");
        while (!SceneTown.done || Pointer.IgnoreAll)
        {
            Bench.Frame();
            seconds += Math.Max(watch.Elapsed.TotalSeconds, Time.Step);
            watch.Restart();
            if (seconds > 120) throw new Refusal("The town did not load.");
        }
        return seconds;
    }

    /// <summary>Draws the guests to the buildings in the middle of the picture, as a player's taps would.</summary>
    static void Enliven(SceneTown town)
    {
        var nearest = town.build.GetAllBelow<BuildingWorkServiceBase>()
            .OrderBy(work => Vector3.Distance(work.Object.WorldPosition, town.camera.root.Position)).ToList();
        foreach (var work in nearest.Take(CrowdedBuildings).Reverse()) work.FillGuest();
        foreach (var work in nearest.Where(work => work.action.open != null)) work.action.open!.Execute();
        foreach (var work in nearest.Where(work => !work.HasGuest() && IsAttraction(work)))
            work.Batch(town.guest.Add(default, null, 0).Get<NPCGuest>()!, 0);
        Bench.Report("town.guests", town.guest.Count, "guests", atLeast: Guests);

        static bool IsAttraction(BuildingWork work) =>
            ServiceSeats.Instance!.PlanOf(work.building.data!.resource) is { fittings.Length: > 0 };
    }

    /// <summary>A press on a bubble would be the bubble's, and drag nothing.</summary>
    static Vector2 FreePlace() => Enumerable.Range(0, 60).Select(step => OnCircle(Time.Now * 2 + step / 10f)).First(place =>
    {
        Input.Feed(new(InputKind.Move, place));
        Bench.Frame();
        return !Pointer.Ui.IsOverAny && !Pointer.Town.IsOverAny;
    });

    static Vector2 OnCircle(double angle) => Screen.Size / 2 + new Vector2((float)Math.Sin(angle), (float)Math.Cos(angle)) * Screen.Height * .3f;

    static void Drag()
    {
        var view = SceneTown.Instance.camera.root;
        var before = view.Position;
        Input.Feed(new(InputKind.Move, OnCircle(Time.Now * 2)));
        Bench.Frame();
        _way += Vector3.Distance(before, view.Position);
    }

    /// <summary>All that a frame costs but the drawing of the models: the game's code, the HUD and the bubbles.</summary>
    static double OwnShare(Action frame)
    {
        var clock = new Stopwatch();
        IDrawn[] probes = [new Probe(-.5f, clock.Stop), new Probe(.5f, clock.Start)];
        Array.ForEach(probes, Screen.Add);
        var times = Enumerable.Range(0, 300).Select(_ =>
        {
            clock.Restart();
            frame();
            return clock.Elapsed.TotalMilliseconds;
        }).Order().ToList();
        Array.ForEach(probes, Screen.Remove);
        return times[times.Count / 2];
    }

    /// <summary>Waits for what has been drawn before its depth.</summary>
    sealed record Probe(float Depth, Action Reached) : IDrawn
    {
        public void Draw()
        {
            Gpu.Gl.Finish();
            Reached();
        }
    }

    static Timing Placing(SceneTown town) => Bench.Time(15, () =>
    {
        Put(PalmId, town);
        Bench.Frame();
    });

    static void Put(int id, SceneTown town)
    {
        var made = town.MakeBuilding(-1);
        made.Load(id, -1, town.grid.GetIndex(Middle - town.grid.TransformPoint2), 0);
        town.grid.MoveToVacantTilePos((int)(KZMArea.GRASS | KZMArea.SAND), 0, made);
        made.Init(id, true);
    }
}
