using Engine;

/// <summary>Spins about its own z axis.</summary>
public class SelfRotation : Component
{
    /// <summary>Degrees a second.</summary>
    public float speed = 30;

    protected override void Update() => Object.Rotate(new(0, 0, speed * Time.Delta));
}

/// <summary>Furnishes the children of an object, each with the template whose key occurs in its name.</summary>
public class TownObjectAutoBatch : Component
{
    [Record]
    public class OBJECT
    {
        public string key = "";
        public SceneObject template = null!;
    }

    public SceneObject target = null!;
    public OBJECT[] @object = [];

    public OBJECT? GetObject(string name) =>
        Array.Find(@object, entry => name.Contains(entry.key, StringComparison.Ordinal));

    public void Execute()
    {
        foreach (var child in target.Children)
            if (GetObject(child.Name) is { } entry) entry.template.Copy(child, active: true).ResetLocal();
    }
}

/// <summary>Moves a tree of widgets forward or back in the order of drawing.</summary>
public class DepthModifyer : Component
{
    public List<Widget> widgets = [];
    public int depth;

    public void INIT() => widgets = Object.GetAllBelow<Widget>();
    public void ADD() => Shift(depth);
    public void SUB() => Shift(-depth);

    void Shift(int by)
    {
        foreach (var widget in widgets.Where(widget => widget != null)) widget.Depth += by;
    }
}

/// <summary>Notes which group of objects a simpler one was made from.</summary>
public class LODGenerator : Component
{
    public string originGroup = "", bakeGroup = "";
}

/// <summary>Marks a surface that dragged things may be dropped on.</summary>
public class ExampleDragDropSurface : Component
{
    public bool rotatePlacedObject;
}
