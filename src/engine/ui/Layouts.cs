using System.Text;
using Silk.NET.OpenGL;

namespace Engine;

/// <summary>
/// Layouts without a game around them, for who writes them: one screen shown, its tree, and files that are read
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
            Gpu.Gl.Clear(Frame.Everything);
        }
    }

    static Scene? _own;

    /// <summary>The interface's scene, loaded if no game has done that.</summary>
    public static Canvas Open()
    {
        if (Canvas.All.FirstOrDefault(static c => c is not WorldCanvas) is { } open) return open;
        if (_own == null) Screen.Add(new Backdrop());
        _own = Scene.Prepare("ui");
        SceneFiles.Place("scenes/ui", _own);
        _own.Activate();
        return Canvas.All.First(static c => c is not WorldCanvas);
    }

    /// <summary>The popups and pages of the open interface, built or not.</summary>
    public static IEnumerable<SceneObject> Screens => SceneFiles.Later.Select(static l => l.Object).Where(static screen => screen != null);

    /// <summary>A popup or page, else any object of the interface.</summary>
    public static SceneObject? Find(string name)
    {
        var canvas = Open();
        return Screens.FirstOrDefault(screen => screen.Name == name) ?? FindBuilt(canvas.Object, name) ?? canvas.Object.FindDeep(name);
    }

    // A search through everything would first build every popup.
    static SceneObject? FindBuilt(SceneObject at, string name) =>
        at.Name == name ? at
        : at.Unbuilt ? null
        : at.Children.Select(child => FindBuilt(child, name)).FirstOrDefault(static found => found != null);

    /// <summary>Switches on a popup or page by name, with what is around it. Lists that nobody fills show their template a dozen times.</summary>
    public static SceneObject? Show(string name)
    {
        if (Find(name) is not { } found) return null;
        for (var at = found; at is not null; at = at.Parent) at.Active = true;
        World.Step();
        foreach (var list in found.GetAllBelow<ReuseGrid>()) if (list is { Count: 0, Template: not null }) list.Init(12, static (_, _) => { });
        return found;
    }

    /// <summary>Names, places and sizes of an object and all below it, as code sees them.</summary>
    public static string Tree(SceneObject root)
    {
        var text = new StringBuilder();
        Write(root, "");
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
    /// Reads texts, pictures and layouts again. A popup is built anew where it stands; the rest of the interface only when no game runs in it.
    /// </summary>
    internal static void Reload(string[] files)
    {
        Builder.ForgetFaults();
        AtlasPages.Clear();
        if (files.Any(static f => f.EndsWith(".tsv"))) Canvas.TellAll("OnLocalize");
        var layouts = files.Where(static f => f.EndsWith(".xml")).ToArray();
        if (layouts.Length == 0) return;
        bool library = layouts.Any(static f => Markup.Short(f).StartsWith("layouts/lib/"));
        if (_own != null && (library || layouts.Any(static f => !SceneFiles.Later.Exists(l => l.File == f)))) OpenAnew();
        else foreach (var (popup, file) in SceneFiles.Later.ToArray()) if (library || layouts.Contains(file)) Rebuild(popup, file);
    }

    static void OpenAnew()
    {
        var open = SceneFiles.Later.Where(static l => l.Object is { Destroyed: false, Active: true }).Select(static l => l.Object.Name).ToArray();
        _own!.Unload();
        SceneFiles.Later.Clear();
        Open();
        foreach (var name in open) Show(name);
    }

    static void Rebuild(SceneObject popup, string file)
    {
        if (popup == null || popup.Unbuilt) return;
        bool open = popup.Active;
        popup.Active = false;
        foreach (var child in popup.Children.ToArray()) child.DestroyNow();
        foreach (var component in popup.Components.ToArray()) component.Destroy();
        SceneFiles.BuildLater(popup, file, again: true);
        if (!open) return;
        popup.Active = true;
        popup.Send("Open");
        if (_own != null) Show(popup.Name);
    }
}
