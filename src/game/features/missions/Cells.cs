using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>The cells of short lists, which are named after what they show.</summary>
static class Cells
{
    public const float PopSeconds = .3f;

    /// <returns>The cells that are shown. Their buttons read the name back.</returns>
    public static List<SceneObject> Show<T>(this UIRepeater grid, IEnumerable<T> items, Func<T, object> name,
        Action<UIWidgetHelper, T> paint)
    {
        List<SceneObject> cells = [];
        grid.Show(items, (cell, item) =>
        {
            cell.Name = $"{name(item)}";
            cells.Add(cell.Object);
            paint(cell, item);
        });
        grid.Get<Flow>()?.LayoutNow();
        return cells;
    }

    /// <summary>The number by which a cell is named.</summary>
    public static int Id(this SceneObject cell) => StringUtility.GetID(cell.Name);

    public static void Rewind(this UIRepeater grid) => grid.Object.GetInParents<ScrollView>()?.ResetPosition();

    /// <summary>Lets the cells appear one after another.</summary>
    public static void PopIn(this List<SceneObject> cells)
    {
        foreach (var (place, cell) in cells.Index()) PopIn(cell, place * PopSeconds);
    }

    static void PopIn(SceneObject cell, float delay)
    {
        var widget = cell.Get<Widget>()!;
        cell.KillTweens();
        widget.Alpha = 0;
        cell.Scale = new Vector3(2, 2, 1);
        Tweens.Sequence(cell).Wait(delay).Call(Appear).Append(cell.ScaleTo(1, PopSeconds).Eased(Ease.OutBack));

        void Appear()
        {
            widget.Alpha = 1;
            if (cell.ActiveInTree) SoundManager2.Instance.Play("pop_2");
        }
    }
}
