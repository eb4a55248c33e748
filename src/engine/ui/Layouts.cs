using System.Text;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Layouts without a game around them, for who writes them: a picture of one screen, its tree, its faults, and files that are read
/// again when they are saved.
/// </summary>
public static class Layouts
{
    sealed class Backdrop : IDrawn
    {
        public float Depth => float.MinValue;
        public void Draw()
        {
            Gpu.Gl.Disable(EnableCap.ScissorTest);
            Gpu.Gl.ClearColor(.22f, .66f, .78f, 1);
            Gpu.Gl.Clear(ClearBufferMask.ColorBufferBit | ClearBufferMask.DepthBufferBit);
        }
    }

    /// <summary>The interface's scene, loaded if no game has done that.</summary>
    public static Canvas Open()
    {
        if (Canvas.All.FirstOrDefault(static c => c is not WorldCanvas) is { } open) return open;
        SceneFiles.Place("scenes/ui", Scene.Active);
        Screen.Add(new Backdrop());
        return Canvas.All.First(static c => c is not WorldCanvas);
    }

    /// <summary>Switches on a popup or page by name, with what is around it. Lists that nobody fills show their template a dozen times.</summary>
    public static SceneObject? Show(string name)
    {
        if (Open().Object.FindDeep(name) is not { } found) return null;
        for (var at = found; at is not null; at = at.Parent) at.Active = true;
        World.Step();
        foreach (var list in found.GetAllBelow<ReuseGrid>()) if (list is { Count: 0, Template: not null }) list.Init(12, static (_, _) => { });
        return found;
    }

    /// <summary>Saves a picture of the window with one screen in it, when its animations have ended; "" for the town's page alone.</summary>
    public static bool Shot(string name, string file)
    {
        Open();
        if (name != "" && Show(name) is null) return false;
        for (int i = 0; i < 60; i++) World.Step();
        Window.Frame();
        Screen.Draw();      // the frame before went to the window with the swap
        Gpu.SavePicture(file);
        return true;
    }

    /// <summary>Names, places and sizes of an object and all below it, as code sees them.</summary>
    public static string Tree(string name)
    {
        var text = new StringBuilder();
        if (Show(name) is { } found) Write(found, "");
        return text.ToString();

        void Write(SceneObject at, string indent)
        {
            var widget = at.Get<Widget>();
            text.Append($"{indent}{at.Name}{(at.Active ? "" : " (inactive)")}  {at.Position.X:0},{at.Position.Y:0}");
            if (widget != null) text.Append($"  {widget.Width}x{widget.Height}");
            text.AppendLine("  " + string.Join(' ', at.Components.Select(c => c.GetType().Name).Where(n => n != nameof(Widget))));
            foreach (var child in at.Children) Write(child, indent + "  ");
        }
    }

    /// <summary>
    /// Builds everything and lists its faults, those of the files first. <paramref name="paths"/>: absolute paths of objects that code
    /// relies on.
    /// </summary>
    public static List<string> Check(IEnumerable<string>? paths = null)
    {
        var canvas = Open();
        var found = new List<string>();
        foreach (var (popup, _) in SceneFiles.Later.ToArray()) Show(popup.Name);
        for (int i = 0; i < 60; i++) World.Step();
        found.AddRange(SceneFiles.Faults.Select(f => f.ToString()));
        found.AddRange(LayoutChecker.Check(canvas));
        foreach (var path in paths ?? []) if (World.Find(path) is null) found.Add($"{path}: code relies on it, but no layout has it");
        return found;
    }
}
