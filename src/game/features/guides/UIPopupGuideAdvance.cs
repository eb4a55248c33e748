using Engine;

namespace TOWN;

/// <summary>Help in pages to leaf through, over the screen that it explains.</summary>
public class UIPopupGuideAdvance : UIPopupBase
{
    [Record]
    public class DOT
    {
        /// <summary>Its children are the dots.</summary>
        public SceneObject grid = null!;
        /// <summary>Lies on the dot of the page that is shown.</summary>
        public SceneObject on = null!;

        public IReadOnlyList<SceneObject> off => grid.Children;
    }

    public Label title = null!, desc = null!;
    public DOT dot = new();
    /// <summary>Its children are the pictures of all pages, named as in the table.</summary>
    public SceneObject gallery = null!;

    [Runtime] public int page;

    List<GuideAdvanceData> list = [];

    public IReadOnlyList<SceneObject> guide_previews => gallery.Children;

    public void Open(int id)
    {
        list = [.. GameDatabase.Instance.guide_advances.Where(row => row.id == id).OrderBy(row => row.index)];
        foreach (var (index, mark) in dot.off.Index()) mark.Active = index < list.Count;
        Show(0);
        Begin();
    }

    public void OnNext() => Show(page + 1 < list.Count ? page + 1 : 0);
    public void OnPrev() => Show((page > 0 ? page : list.Count) - 1);

    void Show(int index)
    {
        page = index;
        var row = list.ElementAtOrDefault(page);
        foreach (var preview in guide_previews) preview.Active = preview.Name == row?.resource;
        if (row == null) return;
        title.Text = row.title;
        desc.Text = row.desc;
        if (page >= dot.off.Count) return;
        dot.on.SetParent(dot.off[page]);
        dot.on.ResetLocal();
    }

    public void Close() => EndOverPage();
    public void OnClose() => Close();
    public override void Esc() => Close();
}
