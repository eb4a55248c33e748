using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>Short lists whose cells are copies of a template, laid out by the row or column around it.</summary>
static class Cells
{
    public const float PopSeconds = .3f;

    /// <summary>Replaces the cells by one for each item. Their buttons read the name back.</summary>
    public static void Rebuild<T>(this List<SceneObject> cells, SceneObject template, IEnumerable<T> items,
        Func<T, object> name, Action<UIWidgetHelper, T> paint)
    {
        cells.DestroyAll();
        foreach (var item in items)
        {
            var cell = Widget.AddChild(template.Parent!, template);
            cell.Name = $"{name(item)}";
            cells.Add(cell);
            paint(cell.GetWidgetHelper(), item);
        }
        template.Parent!.Get<Flow>()?.LayoutNow();
    }

    public static void DestroyAll(this List<SceneObject> cells)
    {
        foreach (var cell in cells)
        {
            cell.Active = false;
            cell.Destroy();
        }
        cells.Clear();
    }

    /// <summary>The number by which a cell is named.</summary>
    public static int Id(this SceneObject cell) => StringUtility.GetID(cell.Name);

    public static void Rewind(SceneObject inside) => inside.GetInParents<ScrollView>()?.ResetPosition();

    /// <summary>Lets the cells appear one after another.</summary>
    public static void PopIn(this List<SceneObject> cells, float from = 2)
    {
        foreach (var (place, cell) in cells.Index()) PopIn(cell, from, place * PopSeconds);
    }

    public static void PopIn(SceneObject cell, float from, float delay)
    {
        var widget = cell.Get<Widget>()!;
        widget.Alpha = 0;
        cell.Scale = new Vector3(from, from, 1);
        Tweens.Sequence(cell).Wait(delay).Call(Appear).Append(cell.ScaleTo(1, PopSeconds).Eased(Ease.OutBack));

        void Appear()
        {
            widget.Alpha = 1;
            if (cell.ActiveInTree) SoundManager2.Instance.Play("pop_2");
        }
    }
}
