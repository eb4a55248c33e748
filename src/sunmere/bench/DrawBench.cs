using System.Diagnostics;
using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>An island of 130 x 130 tiles with three terraces, 300 buildings and decorations, 30 walking guests, and wild land around them.</summary>
sealed class FullTown
{
    const int Size = 130, Things = 300, Guests = 30, Holidaymakers = 100;

    static readonly string[] Decorations = ["palm_a", "palm_b", "flametree", "hibiscus", "lamppost", "bench", "flowerbed", "parasol"];
    public static readonly string[] People = ["guest_ben", "guest_mia", "guest_leo", "guest_zoe"];

    public static readonly Vector3 Middle = new(65, .6f, 52);

    public Camera Camera { get; } = TownShots.MakeCamera();
    public Map Map { get; } = new("full-town.map", MapText());

    public FullTown()
    {
        TownShots.Lay(Map).SetWild(2, true);
        Camera.Aim(Middle, 55);
        Navigation.Grid = Map.MakeNavGrid();
        var buildings = ModelShape.Names.Where(name => name.StartsWith("building_52")).Select(name => ModelShape.Find(name)!)
            .Where(shape => shape.Tiles is { X: <= 3, Y: <= 3 }).Take(Things / 4).ToList();
        // Blocks of 4 x 4 tiles: a building, with decorations along one side and a path along another.
        for (int i = 0; i < Things; i++)
        {
            var (block, part) = (i / 3, i % 3);
            var corner = new Vector3(44 + block % 10 * 4, 0, 32 + block / 10 * 4);
            if (part == 0) Build(buildings[block % buildings.Count], corner + new Vector3(1.5f, 0, 2.5f));
            else Put(Decorations[i % Decorations.Length], corner + new Vector3(3.5f, 0, part * 2 - .5f));
        }
        for (int i = 0; i < Guests; i++)
        {
            var guest = Put(People[i % People.Length], new(52 + i * 7 % 24, 0, 40.5f + i % 6 * 4));
            guest.Add(new ClipPlayer { Clip = "walk", Offset = i * .13f });
            guest.Add(new Stroll { Offset = i });
        }
        SceneFiles.Place("town/holidaymakers", Scene.Active);
        World.FindAny<TOWN.Holidaymakers>()!.Wanted = Holidaymakers;
    }

    public static void ShowHud()
    {
        ScreenShot.Show("top");
        ScreenShot.Show("center");
    }

    // Nobody walks through it.
    void Build(ModelShape shape, Vector3 middle)
    {
        Put(shape.Name, middle);
        var (x, z) = Map.TileAt(middle - new Vector3(shape.Tiles.X - .5f, 0, shape.Tiles.Y - .5f) / 2);
        foreach (var (i, j) in new TOWN.Footprint(new(x, z), shape.Tiles)) Navigation.Grid[i, j] = Navigation.Grid[i, j] with { Walkable = false };
    }

    public SceneObject Put(string model, Vector3 place)
    {
        var made = Model.Make(model).Object;
        made.Position = place with { Y = Map.HeightAt(place) };
        made.Angles = new(0, 180, 0);
        return made;
    }

    sealed class Stroll : Component
    {
        public float Offset;

        protected override void Update()
        {
            Object.Angles = new(0, (Time.Now + Offset) % 8 < 4 ? 90 : 270, 0);
            Object.Position += Object.Forward * .8f * Time.Delta;
        }
    }

    static string MapText()
    {
        static bool InTown(int x, int z) => x is >= 44 and < 84 && z is >= 32 and < 72;
        static float Inland(int x, int z) => 52 - Vector2.Distance(new(x, z), new(62, 68)) + 2 * MathF.Sin(x * .21f) + 2 * MathF.Sin(z * .17f);
        static char Ground(int x, int z) => Inland(x, z) switch
        {
            < 0 => '~',
            < 5 => '.',
            > 12 when z >= 84 => '2',
            > 8 when z >= 56 => '1',
            _ => '0',
        };
        static string Grid(Func<int, int, char> letter) =>
            string.Concat(Enumerable.Range(0, Size).Reverse()
                .Select(z => $"  {string.Concat(Enumerable.Range(0, Size).Select(x => letter(x, z)))}\n"));
        return $"""
            ground
            {Grid(Ground)}
            cover
            {Grid((x, z) => InTown(x, z) && z % 4 == 0 && z != 56 ? 'p' : '.')}
            parcels a=1 b=2
            {Grid((x, z) => x is >= 42 and < 86 && z < 74 ? 'a' : 'b')}
            wild lawn wild_bush=.1 wild_tree=.05 wild_palm=.04 wild_grass=.08 rocks=.01
            wild sand wild_grass=.07 wild_palm=.02 rocks=.015
            """;
    }
}

static class DrawBench
{
    /// <summary>A place that goes round the middle of the town, for a view that moves with it.</summary>
    static Vector3 CircledPlace => FullTown.Middle + new Vector3((float)Math.Sin(Time.Now * 2), 0, (float)Math.Cos(Time.Now * 2)) * 6;

    [Bench("crowd", WindowMode.Offscreen)]
    static void RunCrowd()
    {
        var town = new FullTown();
        var crowd = World.FindAny<TOWN.Holidaymakers>()!.Object;
        Screen.Photograph(Bench.Frame);
        for (int i = 0; i < 300; i++) Bench.Frame();
        Bench.Report("draw.crowd.rest", CrowdCost(Bench.Frame, on => crowd.Active = on), "ms", atMost: 1.5);
        Bench.Report("draw.crowd.pictures", CrowdCost(Bench.Frame, on => crowd.Get<Crowd>()!.Enabled = on), "ms", atMost: 1.5);
        Bench.Report("draw.crowd.moving", CrowdCost(() =>
        {
            town.Camera.Aim(CircledPlace, 55);
            Bench.Frame();
        }, on => crowd.Active = on), "ms", atMost: 2);
    }

    [Bench("draw", WindowMode.Offscreen)]
    static void Run()
    {
        var watch = Stopwatch.StartNew();
        var town = new FullTown();
        Screen.Photograph(Bench.Frame);
        Bench.Report("draw.first-picture", watch.Elapsed.TotalSeconds, "s");
        FullTown.ShowHud();

        // A third of them first, unmeasured: so long the HUD still prepares itself.
        var rest = Bench.Time(900, Bench.Frame);
        Bench.Report("draw.rest", rest.Median, "ms", atMost: 8);
        Bench.Report("draw.rest.allocated", rest.Bytes, "bytes", atMost: 2);

        int placed = 0;
        var placing = Bench.Time(15, () =>
        {
            town.Put("palm_a", FullTown.Middle + new Vector3(placed % 5 * 2 - 4, 0, placed++ / 5 * 2 - 4));
            Bench.Frame();
        });
        Bench.Report("draw.placing.decoration", placing.Median - rest.Median, "ms", atMost: 10);
        var house = town.Put("bungalow", FullTown.Middle);
        placing = Bench.Time(30, () =>
        {
            house.Active = !house.Active;
            Bench.Frame();
        });
        Bench.Report("draw.placing.building", placing.Median - rest.Median, "ms", atMost: 10);

        Bench.Report("draw.mending.wrong", MendedWrongly(town, house), "pixels", atMost: 50);

        foreach (var (name, distance) in ((string, float)[])[("near", 26), ("normal", 55), ("far", 95)])
        {
            var moving = Bench.Time(150, () =>
            {
                town.Camera.Aim(CircledPlace, distance);
                Bench.Frame();
            });
            Bench.Report($"draw.moving.{name}", moving.Median, "ms", atMost: 16);
            Bench.Report($"draw.moving.{name}.slow", moving.Slow, "ms", atMost: 25);
        }
        Bench.Report("draw.memory", Environment.WorkingSet / 1e6, "MB", atMost: 800);
    }

    // The processor's own time, with and without it in turns: a busy machine disturbs that least.
    static double CrowdCost(Action frame, Action<bool> show)
    {
        const int Turns = 10, Frames = 60;
        double[] spent = [0, 0];
        for (int turn = 0; turn < Turns * 2; turn++)
        {
            show(turn % 2 == 0);
            for (int i = 0; i < 5; i++) frame();
            var before = Environment.CpuUsage.TotalTime;
            for (int i = 0; i < Frames; i++) frame();
            spent[turn % 2] += (Environment.CpuUsage.TotalTime - before).TotalMilliseconds;
        }
        show(true);
        return (spent[0] - spent[1]) / (Turns * Frames);
    }

    // After changes, the picture that was mended must be the one that a fresh start would draw.
    static int MendedWrongly(FullTown town, SceneObject house)
    {
        Time.Scale = 0;
        house.Active = true;
        house.Position = house.Position + new Vector3(4, 0, -4);
        var tower = town.Put("lighthouse", FullTown.Middle + new Vector3(-5, 0, 3));
        Screen.Photograph(Bench.Frame);
        tower.DestroyNow();
        town.Put("lighthouse", FullTown.Middle + new Vector3(6, 0, 6));
        var mended = Picture();
        Quality.Shadows = false;
        Bench.Frame();
        Quality.Shadows = true;         // everything is renewed
        var fresh = Picture();
        Time.Scale = 1;
        return mended.Zip(fresh).Count(pair => Math.Abs(pair.First.Green - pair.Second.Green) > 12);

        static SkiaSharp.SKColor[] Picture()
        {
            for (int frame = 0; frame < 60; frame++) Bench.Frame();
            Screen.Draw();
            using var image = Gpu.Read(Screen.Width, Screen.Height);
            using var bitmap = SkiaSharp.SKBitmap.FromImage(image);
            return bitmap.Pixels;
        }
    }
}
