using System.IO.Enumeration;
using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>Models side by side, each on its tiles in a cell of its own, with its name and its triangles at the three levels of detail.</summary>
static class ModelSheet
{
    const int PerPage = 28, Caption = 20;
    const float Lawn = .12f;

    static readonly string[] Parts =
        ["kit_*", "prop_*", "*_swim", "hair_*", "hat_*", "face*", "wear_*", "figure", "head", "limbs", "arm", "leg", "sleeve", "trouser_leg", "door", "window", "bloom"];

    // A model belongs to the first chapter that names it.
    static readonly (string Title, string[] Patterns)[] Chapters =
    [
        ("sites", ["build_*", "ready_*", "land_*", "building_install_*"]),
        ("decorations", ["building_54*", "building_56*", "building_58*"]),
        ("buildings", ["building_*"]),
        ("figures", ["model_*", "guest_*", "captain"]),
        ("scenery", ["*"]),
    ];

    /// <summary>Everything but the parts that models are made of, chapter by chapter, and then the icons.</summary>
    public static void DrawGallery(Arguments arguments, string file)
    {
        static bool Fits(string name, string[] patterns) => patterns.Any(pattern => FileSystemName.MatchesSimpleExpression(pattern, name));

        Prepare(arguments);
        var models = ModelShape.Names.Where(name => !Fits(name, Parts));
        foreach (var chapter in models.GroupBy(name => Chapters.First(chapter => Fits(name, chapter.Patterns)).Title))
        {
            int pages = (chapter.Count() + PerPage - 1) / PerPage;
            foreach (var (page, names) in chapter.Chunk((chapter.Count() + pages - 1) / pages).Index())
                DrawPage(names, arguments, Path.ChangeExtension(file, $"{chapter.Key}.{page + 1}.png"));
        }
        IconSheet.Draw(Path.ChangeExtension(file, "icons.png"));
    }

    public static void Draw(string[] names, Arguments arguments, string file)
    {
        Prepare(arguments);
        foreach (var (page, some) in names.Chunk(PerPage).Index())
            DrawPage(some, arguments, names.Length > PerPage ? Path.ChangeExtension(file, $"{page + 1:00}.png") : file);
    }

    static void Prepare(Arguments arguments)
    {
        TownShots.LayLawn();
        TownShots.SetLight(arguments);
    }

    static void DrawPage(string[] names, Arguments arguments, string file)
    {
        foreach (var name in names) ModelShape.Find(name.Split(':')[0])?.Prepare();
        var all = new Vector2(MathF.Round(Screen.Aspect * Canvas.Height), Canvas.Height);
        Vector2 Cell(int columns) => all / new Vector2(columns, (names.Length + columns - 1) / columns);
        int columns = Enumerable.Range(1, names.Length).MaxBy(count => MathF.Min(Cell(count).X, Cell(count).Y));
        var cell = Cell(columns);
        var page = new SceneObject("sheet") { Layer = Layers.Ui };
        page.Add<Canvas>();
        new SceneObject("back", page).Add(new Sprite { Solid = true, Size = all, Color = new(.2f, .24f, .3f) });
        var pictures = new List<Texture>();
        foreach (var (i, name) in names.Index())
        {
            var size = cell - new Vector2(2, Caption);
            var middle = new Vector2(i % columns + .5f, -(i / columns + .5f)) * cell + all * new Vector2(-.5f, .5f);
            var pixels = size * Screen.Height / Canvas.Height;
            pictures.Add(new(name, (int)pixels.X, (int)pixels.Y));
            var shape = Photograph(name.Split(':'), pictures[^1], arguments);
            var text = $"{name}  {shape.Triangles(0)}/{shape.Triangles(1)}/{shape.Triangles(2)}";
            Put(new Picture { Texture = pictures[^1], Size = size }, middle.Y + Caption / 2);
            Put(new Label { Text = text, FontSize = 13, Color = Color.White, Size = new(cell.X - 12, Caption) }, middle.Y + (Caption - cell.Y) / 2);

            void Put(Widget widget, float y) => new SceneObject(name, page) { Position = new(middle.X, y, 0) }.Add(widget);
        }
        World.Step();
        Session.SavePicture(file);
        page.DestroyNow();
        foreach (var picture in pictures) picture.Dispose();
    }

    static ModelShape Photograph(string[] nameAndClip, Texture picture, Arguments arguments)
    {
        var model = Model.Make(nameAndClip[0]);
        var (stand, shape, camera) = (model.Object, model.Shape!, TownShots.MakeCamera());
        stand.Position = new(shape.Tiles.X / 2 % 1, Lawn, shape.Tiles.Y / 2 % 1);
        stand.Angles = new(0, 180 + arguments.Number("turn", 0), 0);
        if (nameAndClip is [_, var clip]) stand.Add<ClipPlayer>().Show(clip, arguments.Number("after", .1f));
        if (arguments.Names.Contains("seated")) Sitters.Seat(model, arguments.Number("after", .1f));
        if (!shape.IsFigure) stand.Add<FlatMesh>().Border(Rect.Around(default, shape.Tiles), -.03f, .02f, Color.White with { A = .6f });
        camera.Target = picture;
        camera.Detail = Math.Clamp((int)arguments.Number("level", 0), 0, 2);
        float pitch = arguments.Number("pitch", 38), trial = MathF.Max(1, model.Bounds.Size.Length()) * 5;
        camera.Aim(model.Bounds.Center, trial, pitch: pitch);
        float fill = Enumerable.Range(0, 8).Select(i => Vector3.Abs(camera.ToViewport(model.Bounds[i]) * 2 - Vector3.One))
            .Max(at => MathF.Max(at.X, at.Y));
        camera.Aim(model.Bounds.Center, MathF.Max(2.5f, trial * fill) / arguments.Number("zoom", 1), pitch: pitch);
        Screen.Photograph(camera.Draw);
        camera.Object.DestroyNow();
        stand.DestroyNow();
        return shape;
    }
}
