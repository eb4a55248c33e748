using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>An item of a popup that is carried over the town.</summary>
public abstract class UITownItem : DragItem
{
    /// <summary>Hears "OnDragStart" and "OnDragEnd".</summary>
    public SceneObject parent = null!;
    /// <summary>The layers of the buildings that it can be carried onto.</summary>
    public uint cull = ~0u;

    protected override void OnDragDropStart() => parent.Send("OnDragStart");
}

/// <summary>A tool to carry onto a damaged building. Its popup hears which one; an empty text when there is none.</summary>
public class UIRepairItem : UITownItem
{
    [Runtime] public BuildingWorkRepair? work_repair;

    protected override void OnDragDropMove(Vector2 by)
    {
        base.OnDragDropMove(by);
        FindRepair();
    }

    public void FindRepair() => work_repair = Physics.Cast(SceneTown.Instance.PointerRay, out var hit, cull)
        ? hit.Object.GetInParents<BuildingWorkRepair>()
        : null;

    protected override void OnDragDropEnd()
    {
        parent.Send("OnDragEnd", work_repair != null ? work_repair : "");
        SceneTown.BuildingLandUnselect();
    }
}

/// <summary>An item to carry to a character, with handlers that a layout sets. It returns to its place.</summary>
public class UINpcItem : DragItem
{
    public Callbacks onDragStart = new(), onDrag = new(), onDragEnd = new();

    protected override void OnDragDropStart() => onDragStart.Run();
    protected override void OnDragDropEnd() => onDragEnd.Run();

    protected override void OnDragDropMove(Vector2 by)
    {
        base.OnDragDropMove(by);
        onDrag.Run();
    }
}

/// <summary>Floats at the selected building, and is not seen while it is carried. Its parent lies at the lower left.</summary>
public class UIEditModeItem : DragItem
{
    static readonly Vector3 Lowered = new(0, -.4f, 0);

    public Vector3 offset = new(0, -1, 0);
    public Widget[] widgets = [];

    protected virtual Selectable? Followed => SceneTown.objectSelected.Value;

    public bool IsDragging() => Carried;
    public void OnReset() => ShowWidgets(true);

    protected override void OnDragDropStart() => ShowWidgets(Followed == null);
    protected override void OnDragDropEnd() => OnReset();

    void ShowWidgets(bool shown)
    {
        foreach (var widget in widgets) widget.Alpha = shown ? 1 : 0;
    }

    protected override void LateUpdate()
    {
        if (Followed == null || IsDragging()) return;
        var place = UITools.GetPosition(Followed.Object, Lowered) - offset;
        if (float.IsFinite(place.Y)) Object.Position = place;
    }
}

/// <summary>The same at the likeness of a service building's next step.</summary>
public class UIServiceBuildingEditModeItem : UIEditModeItem
{
    public static Building? objectSelected;

    protected override Selectable? Followed => objectSelected;
}
