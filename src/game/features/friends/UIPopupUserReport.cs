using Engine;

namespace TOWN;

/// <summary>Reports a player. It knows whom and why; it has no screen yet.</summary>
public class UIPopupUserReport : UIPopup
{
    [Runtime] public int current_state;
    [Runtime] public string target_name = "", target_id = "";

    public UIPopupUserReport StateSetting(int state)
    {
        current_state = state;
        return this;
    }

    public UIPopupUserReport TargetSetting(string name, string id)
    {
        target_name = name;
        target_id = id;
        return this;
    }
}

/// <summary>The button that reports the town which is being visited.</summary>
public class UIWidgetUserReport : Component
{
    const int AboutTown = 2;

    public void OnSelect()
    {
        if (UIPopupRoot.Activate<UIPopupUserReport>("town_user_report") is not { } report) return;
        report.StateSetting(AboutTown).TargetSetting(GameSparksVisit.data.name, GameSparksVisit.data.id).Open();
    }
}
