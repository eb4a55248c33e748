using System.Numerics;

namespace Engine.Tests;

/// <summary>Models, maps, light and effects as game code meets them, without a picture.</summary>
public sealed class ModelsAndLight : IDisposable
{
    const string Island = """
        origin -10 -16
        heights .2 1
        ground
          ~.011
          ~.011
          ~.000
        cover
          ..>..
          w...j
          .....
        kinds b=24 g=2
          bbggg
          bbggg
          .....
        parcels a=8
          ...aa
          .....
          .....
        """;

    readonly string _content = Resources.Root, _folder = Directory.CreateTempSubdirectory("sunmere").FullName;

    public ModelsAndLight() => World.Reset();

    public void Dispose()
    {
        World.Reset();
        Resources.Use(_content);
        Directory.Delete(_folder, recursive: true);
    }

    void WriteModels(params (string Name, string Text)[] models)
    {
        var folder = Directory.CreateDirectory(Path.Combine(_folder, "content", "models"));
        File.WriteAllText(Path.Combine(folder.FullName, "palette.txt"), "red #e2504a");
        foreach (var (name, text) in models) File.WriteAllText(Path.Combine(folder.FullName, name + ".model"), text);
        Resources.Use(folder.Parent!.FullName);
    }

    static void Near(Vector3 expected, Vector3 found) => Assert.True(Vector3.Distance(expected, found) < 1e-3f, $"{found} is not {expected}");

    [Fact]
    public void Nodes_and_spots_are_objects_in_the_handedness_of_the_world_and_copies_have_their_own()
    {
        WriteModels(("crane", """
            tiles 3 2
            box 1,2,1 red at=1,0,0
            node ARM at=1,^,0 rot=90 as="Upper Arm"
              spot hook at=0,0,2
            """), ("stone", "box 1,1,1 red"));
        var crane = Model.Make("crane");
        var copy = crane.Object.Copy().Get<Model>()!;
        copy.Nodes[1].Rotation = Quaternion.Identity;

        Assert.Equal(new Vector2(3, 2), crane.Tiles);
        Near(new(-1.5f, 0, -.5f), crane.Bounds.Low);
        Near(new(-1, 2, 0), crane.Object.FindDeep("Upper Arm")!.WorldPosition);
        Near(new(-3, 2, 0), crane.Object.Find("ARM/hook")!.WorldPosition);
        Near(new(-1, 2, 2), copy.Object.Find("ARM/hook")!.WorldPosition);

        copy.Src = "stone";
        Assert.Empty(copy.Object.Children);
        Assert.NotNull(crane.Object.Find("ARM"));
    }

    [Fact]
    public void A_saved_model_or_map_shows_within_a_second_and_what_hangs_on_a_joint_stays()
    {
        WriteModels(("crane", "box 1,2,1 red\nnode ARM at=0,2,0\nnode LEG"));
        var content = Resources.Root;
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(content, "maps")).FullName, "isle.map"), "ground\n  00");
        Resources.Use(content);
        var (crane, stored) = (Model.Make("crane"), Model.Make("crane"));
        var ground = new SceneObject("ground").Add(new Ground { Map = Map.Find("isle") });
        var load = new SceneObject("load", crane.Nodes[1]);
        stored.Object.Active = false;
        using var watcher = new Watcher();

        Save("models/crane.model", "box 1,5,1 red\nnode ARM at=0,5,0");
        Save("models/new.model", "box 1,1,1 red");
        Save("maps/isle.map", "ground\n  000");
        for (int frame = 0; frame < 30; frame++) World.Step();
        stored.Object.Active = true;

        Assert.Equal((5, 5, 3), (crane.Bounds.High.Y, stored.Bounds.High.Y, ground.Map!.Width));
        Near(new(0, 5, 0), load.WorldPosition);
        Assert.Null(crane.Object.Find("LEG"));
        Assert.NotNull(ModelShape.Find("new"));

        void Save(string file, string text)
        {
            File.WriteAllText(Path.Combine(content, file), text);
            File.SetLastWriteTimeUtc(Path.Combine(content, file), DateTime.UtcNow.AddSeconds(2));
        }
    }

    [Theory]
    [InlineData("bax 1,1,1 red", "did you mean 'box'")]
    [InlineData("box 1,1,1 rad", "no colour 'rad'")]
    [InlineData("box 1 red", "lacks a number")]
    [InlineData("box 1,$h,1 red", "no parameter 'h'")]
    [InlineData("box 1,(1,1 red", "bracket")]
    [InlineData("box 1,1,1 red at=0,0,0 at=1,0,0", "given twice")]
    [InlineData("use nothing", "no model 'nothing'")]
    [InlineData("use hut", "uses itself")]
    [InlineData("ball .1 red at=0,1.5,0", "hovers")]
    [InlineData("box .3,.3,.3 red at=1.3,0,0", "beyond the 2 x 2 tiles")]
    public void A_wrong_line_of_a_model_is_told_with_its_number_and_the_rest_is_built(string line, string told)
    {
        WriteModels(("hut", $"tiles 2 2\nbox 1,1,1 red\n{line}\nball .1 red at=0,3,0 free"));

        var fault = Assert.Single(ModelChecker.Check());
        Assert.Equal(("models/hut.model", 3), (fault.File, fault.Line));
        Assert.Contains(told, fault.Text);
        Assert.Equal(3.2f, ModelShape.Find("hut")!.Bounds.High.Y, .01f);
    }

    [Fact]
    public void A_map_is_read_from_the_north_and_walked_over_its_stairs()
    {
        var map = new Map("island.map", Island);
        Navigation.Grid = map.MakeNavGrid();
        var path = new List<Vector2>();

        Assert.Empty(map.Faults);
        Assert.Equal(new MapTile(1, true, Cover.None, 2, 8), map[3, 2]);
        Assert.Equal(6, map.BorderOf(8).Count());
        Assert.Equal(PathStatus.Complete, Navigation.Find(new(-9.5f, -14.5f), new(-6.5f, -14.5f), path));
        Assert.Contains(path, corner => corner.Y > -14);       // the way from the pier to the terrace turns off to the stairs
        Assert.False(Navigation.Grid[4, 1].Walkable);
    }

    [Theory]
    [InlineData("~.000", "~.0?0", 6, "'?' is no ground")]
    [InlineData("~.000", "~.00", 6, "4 letters")]
    [InlineData("..>..", "..<..", 8, "lead up to nothing")]
    [InlineData("...aa", "...ab", 16, "add b=")]
    [InlineData("heights .2 1", "heights .2 1\nput nothing 1,1", 3, "no model 'nothing'")]
    public void A_wrong_line_of_a_map_is_told_with_its_number_and_the_rest_is_read(string right, string wrong, int line, string told)
    {
        var map = new Map("island.map", Island.Replace(right, wrong));

        Assert.Equal(line, Assert.Single(map.Faults).Line);
        Assert.Contains(told, map.Faults[0].Text);
        Assert.Equal(1, map.Height(3, 2));
    }

    [Theory]
    [InlineData(-6.5f, 9, 0, -1, -6.5f, 1)]         // down on the terrace
    [InlineData(-10.5f, 2.2f, 1, -1, -8.5f, .2f)]   // over the pier on to the beach
    [InlineData(-9, .9f, 1, -.1f, -7, .7f)]         // against the terrace's wall
    [InlineData(-50, 5, -1, -1, -55, 0)]            // far out at sea
    public void Rays_meet_the_ground(float x, float y, float east, float up, float hitX, float hitY)
    {
        new SceneObject().Add(new Ground { Map = new("island.map", Island) });

        Assert.True(Physics.Cast(new(new(x, y, -14.5f), new(east, up, 0)), out var hit));
        Near(new(hitX, hitY, -14.5f), hit.Point);
    }

    [Fact]
    public void Light_changes_in_few_steps_and_the_sun_seldom_turns()
    {
        var day = Enumerable.Range(0, 24 * 600).Select(i => Daylight.At(i / 600f)).ToList();

        Assert.InRange(day.Distinct().Count(), 20, 60);
        Assert.Equal(2, day.Zip(day.Skip(1)).Count(pair => pair.First.ToSun != pair.Second.ToSun));
        Assert.Equal((Daylight.Day, Daylight.Dark), (Daylight.At(36), Daylight.At(-1)));
    }

    [Fact]
    public void An_effect_switches_itself_off_when_its_last_part_is_done_and_a_loop_only_after_a_stop()
    {
        var (rocket, smoke) = (Particles.Make("fireworks"), Particles.Make("smoke"));
        for (int round = 0; round < 2; round++)
        {
            Pass(1.5f);
            Assert.True(rocket.Object.Active && !rocket.Playing && rocket.Object.Find("burst")!.Get<Particles>()!.Playing);
            Pass(2);
            Assert.False(rocket.Object.Active);
            rocket.Object.Active = true;
        }
        smoke.Age = 600_000;        // it has been rising for a week
        Pass(5);
        float before = smoke.Age;
        Pass(1);
        Assert.Equal(before + 1, smoke.Age, .01f);
        smoke.Stop();
        Pass(1);
        Assert.True(smoke.Object.Active);
        Pass(3);
        Assert.False(smoke.Object.Active);

        static void Pass(float seconds)
        {
            for (int frame = 0; frame < seconds * 60; frame++) World.Step();
        }
    }
}
