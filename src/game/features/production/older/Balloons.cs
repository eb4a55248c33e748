using System.Collections;
using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The balloon in its first form: it grows with the number of its icons, which can be clicked one by one.
/// </summary>
public class BuildingProductComplete : GoodsBalloon
{
    const float Spacing = 30;
    const int MostInARow = 6;

    static readonly Vector3[] Heap =
        [new(-20.4f, -14.2f, 0), new(18.8f, -11.7f, 0), new(-42.1f, 20.8f, 0), new(-10.2f, 29.4f, 0),
            new(29.2f, 22.7f, 0)];

    public SceneObject grid = null!;

    public int GetCount() => objects.Count;
    public void Begin() => ClearIcons();
    public Vector3 GetItemPosition(int index) => objects.Count == 0 ? default : Heap[Math.Min(index, Heap.Length - 1)];
    public Vector3 GetFirstPosition() => panel.Position + (objects.Count > 0 ? objects[0].Position : default);

    public override void Refresh(List<int> complete)
    {
        ShowIcons(complete, grid);
        UpdatePanel();
    }

    public void UpdatePanel() =>
        UIAtlasManager.Instance.Set(panel,
            $"item_balloon{objects.Count switch { < 5 => objects.Count, < 9 => 5, _ => 6 }}");

    public void Add(int id, Action callback)
    {
        AddIcon(id, panel).Get<UITownProductItem>()!.@event = callback;
        panel.Active = true;
    }

    public void Remove()
    {
        if (objects.Count == 0) return;
        objects[0].Destroy();
        objects.RemoveAt(0);
    }

    /// <summary>Heaps the icons up, the first shining in front.</summary>
    public void End()
    {
        foreach (var (i, icon) in objects.Index())
        {
            icon.Position = GetItemPosition(i);
            icon.GetWidgetHelper().SetWidgetVisible("wdg_fx", i == 0).SetImageDepth("img_icon", objects.Count - i);
        }
    }

    public void PositionSort()
    {
        if (objects.Count > MostInARow) return;
        foreach (var (i, icon) in objects.Index())
            icon.Position = Vector3.UnitX * Spacing * (i - (objects.Count - 1) / 2f);
    }
}

/// <summary>An icon of that balloon.</summary>
public class UITownProductItem : Component
{
    [Runtime] public Action? @event;

    void OnClick() => @event?.Invoke();
}

/// <summary>Goods that are used up drop in one after the other, and fade.</summary>
public class BuildingConsumptionItem : Component
{
    const float DropHeight = 100, EndScale = .3f;

    public float Timer = 1, NextDelay = .5f;
    public SceneObject item = null!;
    [Runtime] public SceneObject? panel;

    readonly Queue<Item> list = [];

    public void Add(int id, int count) => list.Enqueue(new(id, count));

    protected override void Start() => panel = new("ConsumptionItemDropSlot", UIPosition.Instance.pivot);

    protected override void OnDestroy()
    {
        if (panel != null) panel.Destroy();
    }

    public IEnumerator _Play()
    {
        while (true)
        {
            while (list.Count == 0) yield return null;
            yield return NextDelay;
            Drop(list.Dequeue());
        }
    }

    void Drop(Item used)
    {
        var copy = Widget.AddChild(panel!, item);
        copy.Name = $"{used.id}";
        copy.Position = Vector3.UnitY * DropHeight;
        copy.GetWidgetHelper().SetAtlasImage("img_icon", AssetHelper.GetResource(used.id))
            .SetText("txt_value", Figures.Number(used.count));
        copy.ScaleTo(new Vector3(EndScale, EndScale, 1), Timer);
        copy.MoveLocalTo(Vector3.Zero, Timer);
        copy.Get<Widget>()!.FadeTo(0, Timer);
        copy.Destroy(delay: Timer);
    }
}
