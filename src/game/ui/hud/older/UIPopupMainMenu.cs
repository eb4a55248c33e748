using Engine;

namespace TOWN;

/// <summary>A window of tabs, named with their numbers, each with a page. The HUD stays while it is open.</summary>
public class UIPopupMainMenu : UIPopup
{
    public SceneObject[] popup = [];
    public Toggle[] tabs = [];

    TabbedPages Pages => field ??= new(popup, tabs);

    public override void Open()
    {
        SceneTown.BuildingLandUnselect();
        SelectTab(0);
    }

    public override void Close()
    {
        Pages.Close();
        EndOverPage();
    }

    public void SelectTab(int index) => Pages.Select(index);
    public void OnSelectTab(Toggle toggle) => Pages.Follow(toggle);
}

/// <summary>A page of the main menu, whose entries lead to popups.</summary>
public class UIMainMenuPage : Component
{
    public void Close() => Object.Active = false;
    public void OnOpenPopup(string name) => UIPopupRoot.Instance.Open(name);
}
