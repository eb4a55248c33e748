using Engine;

namespace TOWN;

/// <summary>The missions on the HUD. None is shown as the main one.</summary>
public class UIWidgetMission : Component
{
    public static int MAIN_MISSION_ID = -1;
}
