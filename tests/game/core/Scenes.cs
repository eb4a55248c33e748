using System.Numerics;
using BE;
using Engine;

namespace Game.Tests;

public class Scenes
{
    sealed class Diary : Component
    {
        public static string Text = "";
        protected override void OnEnable() => Text += $"{Name}+ ";
        protected override void OnDisable() => Text += $"{Name}- ";
        void OnSignal() => Text += $"{Name}! ";
        void Other() => Text += $"{Name}? ";
    }

    static SceneObject New(string name, SceneObject? parent = null)
    {
        var made = new SceneObject(name, parent);
        made.Add<Diary>();
        return made;
    }

    public Scenes()
    {
        World.Reset();
        Diary.Text = "";
    }

    [Fact]
    public void Objects_are_found_moved_and_let_go()
    {
        var (root, list) = (New("root"), New("list"));
        SceneObject hidden = New("row", list), copy = CommonUtility.Instantiate(hidden, new(1, 2, 3));
        hidden.Active = false;
        Assert.Same(hidden, CommonUtility.Find(list, "row"));
        Assert.Same(list, CommonUtility.Find(list, "list"));
        Assert.Equal((list, "list/row", new(1, 2, 3)), (copy.Parent, CommonUtility.GetPathGameObject(copy), copy.Position));

        copy.Scale = new(2);
        copy.PutInto(root);
        Assert.Equal((root, Vector3.Zero, Vector3.One), (copy.Parent, copy.Position, copy.Scale));

        List<SceneObject>? rows = [copy, hidden];
        CommonUtility.DetachAll(rows);
        Assert.Equal((0, null), (root.Children.Count, copy.Parent));
        CommonUtility.DeleteAll(ref rows);
        CommonUtility.DeleteAll(ref rows);
        Assert.True(rows is null && !copy.Active && copy != null);
        World.Step();
        Assert.True(copy == null && hidden == null);

        SceneObject? kept = root;
        CommonUtility.Delete(ref kept, Immediate: true);
        Assert.True(kept is null && root == null);
    }

    [Fact]
    public void Layers_spare_inactive_and_ignored_branches()
    {
        var root = New("root");
        SceneObject on = New("a", root), below = New("b", on), off = New("c", root), belowOff = New("d", off),
            ignored = New("e", root), belowIgnored = New("f", ignored);
        off.Active = false;
        ignored.Layer = 9;
        SceneObject[] all = [root, on, below, off, belowOff, ignored, belowIgnored];
        string Layers() => string.Join(' ', all.Select(o => o.Layer));

        root.SetChildLayerOnActive(3, 1u << 9);
        string spared = Layers();
        root.SetChildLayer(4, 1u << 9);
        string direct = Layers();
        CommonUtility.Layer(root, 5);
        Cases.Hold((spared, "0 3 3 0 0 9 0"), (direct, "0 4 4 4 4 9 0"), (Layers(), "5 5 5 5 5 5 5"));
    }

    [Fact]
    public void Coordinates_change_in_one_space()
    {
        var parent = new SceneObject("p") { Position = new(10, 0, 0) };
        var child = new SceneObject("c", parent) { Position = new(1, 2, 3) };
        child.SetPositionX(5, Space.World);
        child.SetPositionYZ(7, 8, Space.Self);
        child.MovePositionXZ(1, 1, Space.World);
        Assert.Equal(new(-4, 7, 9), child.Position);
    }

    [Fact]
    public void One_object_of_a_key_outlives_its_scene()
    {
        var scene = Scene.Prepare("title");
        foreach (string name in new[] { "first", "between", "second" })
        {
            var o = SceneObject.Detached(name);
            o.Add<Diary>();
            if (name != "between") o.Add<SingleObject>();
            o.SetScene(scene);
        }
        scene.Activate();
        World.Step();
        Assert.Equal("first+ between+ second+ second- ", Diary.Text);
        scene.Unload();
        Assert.Equal("first", string.Join(' ', Scene.Lasting.Roots.Select(o => o.Name)));
    }

    [Fact]
    public void Signals_go_out_once_and_late()
    {
        var (sender, now, late, dead) = (New("s").Get<Diary>()!, New("now"), New("late"), New("dead"));
        Diary.Text = "";
        var signal = new SignalSender
        {
            onlyOnce = true,
            receivers = [new() { receiver = late, delay = .05f }, new() { receiver = now }, new() { receiver = dead, delay = .05f }],
        };
        signal.SendSignals(sender);
        signal.SendSignals(sender);
        Assert.Equal("now! ", Diary.Text);
        dead.DestroyNow();
        for (int n = 0; n < 5; n++) World.Step();
        signal.onlyOnce = false;
        signal.SendSignals(sender, "Other");
        Assert.Equal("now! dead- late! now? ", Diary.Text);
        Assert.Equal(0, Log.Errors);
    }

    [Fact]
    public void Named_components_of_a_row()
    {
        var row = New("row").Add<ComponentList>();
        var badge = New("badge");
        row.list = [null!, badge.Get<Diary>()!];
        row.SetActiveCompents("badge", false);
        row.SetActiveCompents("none", true);
        Assert.Equal((false, true, true), (badge.Active, row.Find<Diary>("badge") != null, row.Find<Index>("badge") == null));
    }

    /// <summary>The way over a map of tiles: S start, E end, # blocked, x excepted; the answer marks its steps.</summary>
    [Theory]
    [InlineData("S..../...../...../...../....E", "S..../.o.../..o../...o./....E")]
    [InlineData("S#E/.#./...", "S#E/o#o/.o.")]
    [InlineData("S#./.#E", "S#./.#E")]
    [InlineData("Sx./.xE", "Sx./.xE")]
    public void Ways_over_tiles(string map, string wanted)
    {
        var rows = map.Split('/');
        var finder = new SceneObject("finder").Add<BEAStar>();
        finder.Init(rows[0].Length, rows.Length, 2);
        var except = new List<AStarTile>();
        AStarTile start = null!, end = null!;
        foreach (var tile in finder.tiles)
        {
            char kind = rows[tile.y][tile.x];
            if (kind == '#') tile.SetType(1);
            if (kind == 'x') except.Add(tile);
            if (kind == 'S') start = tile;
            if (kind == 'E') end = tile;
        }
        bool found = finder.PathFind(start, end, except);
        var drawn = rows.Select(row => row.ToCharArray()).ToArray();
        foreach (var tile in finder.Path.Select(finder.GetTile)) if (tile != start && tile != end) drawn[tile.y][tile.x] = 'o';
        Assert.Equal((wanted, wanted.Contains('o')), (string.Join('/', drawn.Select(row => new string(row))), found));
        Assert.False(finder.PathFind(start, start));
    }

    [Fact]
    public void Paths_paint_and_ciphers()
    {
        var hut = New("hut");
        SceneObject wall = New("wall", hut), door = New("door", wall);
        var models = new[] { hut, wall, door }.Select(part => part.Add<Model>()).ToList();
        Cases.Hold((BEUtil.GetObject("hut/wall/door"), door), (BEUtil.GetObject("wall"), wall), (BEUtil.GetObject("hut/roof"), null),
            (BEUtil.GetObject("barn/wall"), null));
        BEUtil.SetObjectChildColor(hut, new(1, 0, 0));
        BEUtil.SetObjectColor(door, new(0, 0, 1));
        Assert.Equal([new(1, 0, 0), new(1, 0, 0), new(0, 0, 1)], models.Select(model => model.Tint));

        const string Key = "01234567890123456789012345678901", Cipher = "GMmpCFuOM0sbF681LC3cD5NzGt6LCHBbV66U1YaV7Jw=";
        Assert.Equal((Cipher, "The ferry leaves at noon"), (BEUtil.Encrypt("The ferry leaves at noon", Key), BEUtil.Decrypt(Cipher, Key)));
    }
}
