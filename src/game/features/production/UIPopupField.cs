using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A field's board: crops to carry onto it, five to a page, or a basket for its harvest. It plants nothing itself.
/// </summary>
public class UIPopupField : UIPopupBase
{
    const int PageSize = 5;

    public sealed record ITEM(int id, int count, string resource, bool @lock = false, int material_id = 0,
        int material_count = 0);

    /// <summary>The board; it takes the size of the face that is shown.</summary>
    public Widget board = null!;
    /// <summary>The two faces. The children of the first are the slots of a page.</summary>
    public SceneObject crops = null!, harvest = null!;
    public Button previous = null!, next = null!;
    public Vector2 board_size_crops = new(280, 500), board_size_harvest = new(200, 350);
    [Runtime] public Action<SceneObject>? onToolTip;

    List<ITEM> recipe_list = [];
    int current_page;

    int LastPage => Math.Max(0, recipe_list.Count - 1) / PageSize;

    public void SetList(List<ITEM> list)
    {
        recipe_list = [.. list];
        ShowPage(0);
    }

    public void OpenCrop() => Begin();

    public void OpenHarvest()
    {
        ShowFace(isCrop: false);
        Begin();
    }

    void ShowFace(bool isCrop)
    {
        board.Alpha = 1;
        board.Size = isCrop ? board_size_crops : board_size_harvest;
        crops.Active = isCrop;
        harvest.Active = !isCrop;
        previous.Object.Active = next.Object.Active = isCrop && LastPage > 0;
    }

    void ShowPage(int page)
    {
        current_page = Math.Clamp(page, 0, LastPage);
        ShowFace(isCrop: true);
        previous.Interactive = current_page > 0;
        next.Interactive = current_page < LastPage;
        foreach (var (i, slot) in crops.Children.Index()) FillData(slot, current_page * PageSize + i);
    }

    void FillData(SceneObject slot, int index)
    {
        slot.Active = index < recipe_list.Count;
        if (recipe_list.Get(index) is not { } crop) return;
        bool locked = IsLockCrop(crop.id);
        slot.Name = $"{index}";
        var item = slot.GetBelow<UICropItem>()!;
        (item.Enabled, item.Name) = (!locked, $"{crop.id}");
        slot.GetWidgetHelper().SetAtlasImage("img_icon", crop.resource).SetImageGray("img_icon", locked)
            .SetWidgetVisible("img_lock", locked).SetWidgetVisible("img_count", !locked)
            .SetText("txt_name", AssetHelper.GetName(crop.id))
            .SetText("txt_count", $"[{(crop.count == 0 ? "FF9C8F" : "FFFFFF")}]{crop.count}[-]");
    }

    public bool IsLockCrop(int id) => recipe_list.Exists(crop => crop.id == id && crop.@lock);

    public void OnPagePrevButton() => ShowPage(current_page - 1);
    public void OnPageNextButton() => ShowPage(current_page + 1);
    public void OnShowToolTip(SceneObject slot) => onToolTip?.Invoke(slot);

    public void OnDragStart()
    {
        board.Alpha = 0;
        UIWidgetToolTip.Instance.Hide();
    }

    public void OnDragEnd() => Esc();

    public override void Esc()
    {
        base.Esc();
        Close();
        UIPageManager.Instance.Default();
    }

    public void Close()
    {
        onToolTip = null;
        main.Close(false);
    }
}

/// <summary>A crop in the hand. The field over which it is carried or let go is told so.</summary>
public class UICropItem : UITownItem
{
    [Record]
    public class MESSAGE
    {
        public string onDrag = "", onDragEnd = "";
    }

    public MESSAGE message = new();

    readonly List<RayHit> _hits = [];

    protected override void OnDragDropEnd() => parent.Send("OnDragEnd");

    protected override void OnDragDropMove(Vector2 by)
    {
        base.OnDragDropMove(by);
        Pick(message.onDrag);
    }

    protected override void OnDragDropRelease(SceneObject? surface)
    {
        Pick(message.onDragEnd);
        base.OnDragDropRelease(surface);
    }

    public void Pick(string name)
    {
        if (name == "") return;
        _hits.Clear();
        Physics.CastAll(SceneTown.Instance.PointerRay, _hits, cull);
        var field = _hits.Select(hit => hit.Object.GetInParents<BuildingWorkField>())
            .FirstOrDefault(one => one != null);
        if (field != null) field.Object.Send(name, Object);
    }
}
