global using UIReuseScrollView = Engine.ScrollView;
using System.Numerics;
using Engine;

/// <summary>An entry of a <see cref="UIReuseGrid"/>. The grid writes its position into it before it is shown.</summary>
public interface IReuseCellData
{
    int Index { get; set; }
}

public class ReuseGridData : IReuseCellData
{
    public virtual int Index { get; set; }
}

/// <summary>On the template of a list's cells, if they fill themselves.</summary>
public abstract class UIReuseScrollViewCell : Component
{
    public virtual int Index => 0;
    public abstract void UpdateData(IReuseCellData cellData);
}

/// <summary>What a cell is unless its template says otherwise: it knows which entry it shows.</summary>
public class ReuseGridItem : UIReuseScrollViewCell
{
    int real_index;

    public override int Index => real_index;
    public override void UpdateData(IReuseCellData cellData) => real_index = cellData.Index;
}

/// <summary>The entries of a <c>list</c> element, on whose object it sits. Only those in view have a cell.</summary>
public class UIReuseGrid : Component
{
    public delegate void UpdateItem(SceneObject cell, IReuseCellData item);

    /// <summary>Runs whenever a cell has been given an entry.</summary>
    public UpdateItem? update_item;

    List<IReuseCellData> m_listData = [];

    ReuseGrid Cells => Get<ReuseGrid>() ?? throw new InvalidOperationException($"{Object.Path}: a UIReuseGrid belongs on a <list>");

    public UIReuseScrollView m_ReuseScrollView => Cells.Scroll;
    public List<IReuseCellData> DataList => m_listData;
    public int MaxCellData => m_listData.Count;
    public int m_cellHeight => (int)Cells.Cell.Y;
    public UIReuseScrollViewCell[] CellListData => [.. Cells.Live.OrderBy(live => live.Key).Select(live => CellOf(live.Value))];
    public int MaxCellList => Cells.Live.Count;

    public bool IsInit() => Cells.Ready;

    /// <summary>Shows the entries from the start. Cells are copies of the template unless <paramref name="create_fn"/> makes them.</summary>
    public void InitData(Func<SceneObject>? create_fn = null)
    {
        Cells.Create = create_fn;
        Cells.Init(m_listData.Count, Bind);
    }

    public void AddItem(IReuseCellData data, bool Update = false) => InsertItem(m_listData.Count, data, Update);

    public void InsertItem(int idx, IReuseCellData data, bool Update = false)
    {
        m_listData.Insert(idx, data);
        if (Update) UpdateAllCellData();
    }

    public void RemoveItem(IReuseCellData? data, bool Update = false)
    {
        if (data != null && m_listData.Remove(data) && Update) UpdateAllCellData();
    }

    public void ClearItem(bool Update = false)
    {
        m_listData.Clear();
        if (Update) UpdateAllCellData();
    }

    /// <summary>Takes the list itself, not a copy; it is shown at the next update.</summary>
    public void ChangeItem(List<IReuseCellData> list) => m_listData = list;

    public void RemoveCellAll() => ClearItem(Update: true);

    /// <summary>Shows the entries as they are now; the list stays where it is as far as it can.</summary>
    public void UpdateAllCellData()
    {
        if (IsInit()) Cells.SetCount(m_listData.Count);
        else InitData();
    }

    public void UpdateCellData(int idx)
    {
        if (GetCellObject(idx) is { } cell) Bind(cell, idx);
    }

    public void UpdateCellData(int idx, IReuseCellData cellData)
    {
        if (GetCellObject(idx) is { } cell) Show(cell, cellData);
    }

    public IReuseCellData? GetCellData(int index) => index >= 0 && index < m_listData.Count ? m_listData[index] : null;

    /// <summary>Null while the entry is out of view.</summary>
    public SceneObject? GetCellObject(int idx) => Cells.Live.GetValueOrDefault(idx);

    public void SendMessageFromCellList(string methodName)
    {
        foreach (var cell in CellListData) cell.Object.Send(methodName);
    }

    /// <param name="idx">Among the cells in view.</param>
    public void SendMessageFromCellList(string methodName, int idx)
    {
        if (CellListData.Get(idx) is { } cell) cell.Object.Send(methodName);
    }

    /// <summary>Scrolls so that an entry comes first, as far as the list allows.</summary>
    public void SetPostion(int idx, bool equal_ignore_delete = false) => ScrollTo(idx, 0);
    public void SetCenterPosition(int index) => ScrollTo(index, .5f);

    /// <summary>The clip offset that has an entry in the middle, for who scrolls there bit by bit with <see cref="SetPosition"/>.</summary>
    public Vector2 GetCenterPosition(int index) => Cells.OffsetOf(index, .5f);

    public void SetPosition(Vector2 position)
    {
        UpdateAllCellData();
        Cells.ShowAt(position);
    }

    void ScrollTo(int index, float place)
    {
        UpdateAllCellData();
        Cells.BringIntoView(index, place);
    }

    // Entries may have been taken away without an update while the list moves.
    void Bind(SceneObject cell, int index)
    {
        if (GetCellData(index) is not { } item) return;
        item.Index = index;
        Show(cell, item);
    }

    void Show(SceneObject cell, IReuseCellData item)
    {
        CellOf(cell).UpdateData(item);
        update_item?.Invoke(cell, item);
    }

    static UIReuseScrollViewCell CellOf(SceneObject cell) => cell.Get<UIReuseScrollViewCell>() ?? cell.Add<ReuseGridItem>();
}
