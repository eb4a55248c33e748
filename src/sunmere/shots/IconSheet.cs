using System.Numerics;
using Engine;

namespace Sunmere;

/// <summary>The pictures of content/icons on paper, each over its name.</summary>
static class IconSheet
{
    const int Columns = 13, Rows = 6;

    public static void Draw(string file)
    {
        var all = new Vector2(MathF.Round(Screen.Aspect * Canvas.Height), Canvas.Height);
        var cell = all / new Vector2(Columns, Rows);
        var icons = Resources.FilesIn("icons", ".svg").Order().Select(icon => Path.GetFileNameWithoutExtension(icon));
        foreach (var (number, names) in icons.Chunk(Columns * Rows).Index())
        {
            var page = new SceneObject("sheet") { Layer = Layers.Ui };
            page.Add<Canvas>();
            new SceneObject("back", page).Add(new Sprite { Solid = true, Size = all, Color = new(.96f, .89f, .76f) });
            foreach (var (i, name) in names.Index())
            {
                var middle = new Vector2(i % Columns + .5f, -(i / Columns + .5f)) * cell + all * new Vector2(-.5f, .5f);
                Put(new Sprite { Image = name, Size = new(80) }, 10);
                Put(new Label { Text = name, FontSize = 11, Align = Align.Center, Color = new(.2f, .24f, .3f), Size = new(cell.X - 4, 18) }, -42);

                void Put(Widget widget, float up) => new SceneObject(name, page) { Position = new(middle.X, middle.Y + up, 0) }.Add(widget);
            }
            World.Step();
            Session.SavePicture(Path.ChangeExtension(file, $"{number + 1}.png"));
            page.DestroyNow();
        }
    }
}
