using System.Numerics;
using Engine;

/// <summary>Finds widgets that share a name, for which code by name sees only one.</summary>
public class DuplicateNameFounder : Component
{
    public sealed class CONTAINER(string name)
    {
        public readonly string name = name;
        public readonly List<SceneObject> list = [];
    }

    /// <summary>Where it looks; without one, in the open popup or else below its own object.</summary>
    public SceneObject? root;

    public readonly Dictionary<string, CONTAINER> indexer = [];
    public readonly List<CONTAINER> list = [];
    float scrollPosition;

    /// <summary>Fills the list with one entry for each such name, in the order in which the second bearers are met.</summary>
    public void Find()
    {
        list.Clear();
        indexer.Clear();
        foreach (var widget in (root != null ? root : Object).GetAllBelow<Widget>())
        {
            if (!indexer.TryGetValue(widget.Name, out var container)) indexer[widget.Name] = container = new(widget.Name);
            container.list.Add(widget.Object);
            if (container.list.Count == 2) list.Add(container);
        }
    }

    protected override void Update() => DebugGui.Window(2, "Twice the same name", new(20, 20, 420, 420), () =>
    {
        if (DebugGui.Button("Find"))
        {
            root = UIPopupRoot.Instance != null ? UIPopupRoot.Instance.Object : null;
            Find();
        }
        scrollPosition = DebugGui.Scroll(scrollPosition, () => list.ForEach(one => DebugGui.Label($"{one.name}: {one.list.Count}")));
    });
}

/// <summary>Keeps the town's experience on the first label below it, or in a window of its own.</summary>
public class CheckBuildingsExp : Component
{
    Label? uiLabel;

    protected override void Start() => uiLabel = Object.GetBelow<Label>();

    protected override void Update()
    {
        string text = "EXP:" + UserHelper.GetTownExp();
        if (uiLabel != null) uiLabel.Text = text;
        else DebugGui.Window(3, "", new(20, 120, 140, 44), () => DebugGui.Label(text));
    }
}

/// <summary>Names what is under the pointer, in a window that follows it.</summary>
#pragma warning disable IDE1006, CS8981 // scenes name it like this
public class test : Component
#pragma warning restore IDE1006, CS8981
{
    const float Side = 200, Off = 12;

    protected override void Update()
    {
        float scale = DebugGui.Screen.Y / Screen.Height;
        // Right below the pointer it would hide what it is to name.
        var at = new Vector2(Input.Mouse.X, Screen.Height - Input.Mouse.Y) * scale + new Vector2(Off);
        DebugGui.Window(1, "USER", new(at.X, at.Y, Side, Side), () =>
        {
            if (Pointer.Selected != null && Pointer.Selected.Get<Widget>() is { } selected) DebugGui.Label("selected " + selected.Name);
            if (Pointer.Hovered != null) DebugGui.Label("hovered " + Pointer.Hovered.Name);
            if (Pointer.OverUi) DebugGui.Label("over UI True");
        });
    }
}

/// <summary>An entry of a test list.</summary>
public class ItemCellData : ReuseGridData
{
    public string ImgName = "";
}

public class TestCell : UIReuseScrollViewCell
{
    public Label label = null!;

    public override void UpdateData(IReuseCellData cellData)
    {
        if (cellData is ItemCellData data) label.Text = $"{data.ImgName} {data.Index}";
    }
}

// Empty places in test scenes.
public class NewBehaviourScript : Component;
public class UserInfo : Component;
public class TownRank : Component;

public class PathfinderTest : Component
{
    public int gridMask = -1;
    public List<Vector3> positions = [];
}
