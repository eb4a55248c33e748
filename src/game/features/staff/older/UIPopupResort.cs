using Engine;

namespace TOWN;

/// <summary>The older popup of the lobby: a row of tabs, and for each a page that answers "Open" and "Close".</summary>
public class UIPopupResort : UIPopupOfSelection
{
    const int RankTab = 1, AchievementTab = 3;

    public SceneObject[] popup = [];
    /// <summary>Each one's name ends in its index.</summary>
    public Toggle[] tab = [];
    public int default_tab;
    [Runtime] public int select_tab = -1;

    public void Open()
    {
        // A toggle that comes on selects its tab by itself.
        if (tab[default_tab].Value) SelectTab(default_tab);
        else tab[default_tab].Value = true;
        Begin();
    }

    public override void Close()
    {
        ClosePage();
        base.Close();
    }

    public void SelectTab(int index)
    {
        ClosePage();
        select_tab = index;
        popup[index].Send("Open");
    }

    public void OnSelectTab(Toggle toggle)
    {
        if (toggle.Value) SelectTab(StringUtility.GetIndex(toggle.Name));
    }

    public void CheckedTownRank(bool on) => Mark(RankTab, on);
    public void CheckedAchievement(bool on) => Mark(AchievementTab, on);
    public void GoManageTab(KZMJob job) { }

    void Mark(int index, bool on) => tab[index].Object.GetWidgetHelper().SetActive("img_update", on);

    void ClosePage()
    {
        if (select_tab >= 0) popup[select_tab].Send("Close");
    }
}

/// <summary>The staff's screens as a page of the lobby.</summary>
public class UIPopupResortStaff : Component
{
    public SceneObject root = null!;
    public StaffDesk desk = null!;

    public void Open()
    {
        root.Active = true;
        desk.Open(this);
    }

    public void Close()
    {
        desk.Close();
        root.Active = false;
    }
}

/// <summary>A page of the lobby whose subject has a popup of its own, to which it leads.</summary>
public class UIPopupResortDoor : Component
{
    public SceneObject root = null!;
    /// <summary>The popup's name, or else the id of the building that opens it.</summary>
    public string popup = "";
    public int building;

    public void Open() => root.Active = true;
    public void Close() => root.Active = false;

    public void OnOpen()
    {
        if (popup != "") UIPopupRoot.Instance.Open(popup);
        else if (SceneTown.Instance.FindBuildingWork<BuildingWork>(building) is { } work)
        {
            Object.GetInParents<UIPopupResort>()!.OnClose();
            SceneTown.Instance.BuildingSelect(work.building);
        }
        else UIToast.Message(Localization.Get("resort.not_built"));
    }
}
