using Engine;

namespace TOWN;

/// <summary>A window of tabs, named with their numbers, each with a page. The HUD stays while it is open.</summary>
public class UIPopupMainMenu : UIPopup
{
    public SceneObject[] popup = [];
    public Toggle[] tabs = [];

    int current_tab = -1;

    public override void Open()
    {
        SceneTown.BuildingLandUnselect();
        current_tab = 0;
        SelectTab(0);
    }

    public override void Close()
    {
        ClosePage();
        End(false);
    }

    public void SelectTab(int index)
    {
        ClosePage();
        current_tab = index;
        popup[index].Active = true;
        popup[index].Send("Open");
        for (int i = 0; i < tabs.Length; i++) tabs[i].Value = i == index;
    }

    public void OnSelectTab(Toggle toggle)
    {
        if (toggle.Value && StringUtility.GetIndex(toggle.Name) is var index && index != current_tab) SelectTab(index);
    }

    void ClosePage()
    {
        if (current_tab >= 0) popup[current_tab].Send("Close");
    }
}

/// <summary>A page of the main menu, whose entries lead to popups.</summary>
public class UIMainMenuPage : Component
{
    public void Close() => Object.Active = false;
    public void OnOpenPopup(string name) => UIPopupRoot.Instance.Open(name);
}
