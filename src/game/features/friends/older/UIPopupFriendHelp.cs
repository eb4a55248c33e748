using Engine;

namespace TOWN;

/// <summary>Asks at which building of the visited town the player wants to help.</summary>
public class UIPopupFriendHelp : UIPopup
{
    public HELP help = new();

    Action<int>? onSelectBuilding;

    /// <summary>The buttons; each is named after the id of its building.</summary>
    [Record]
    public class HELP
    {
        public SceneObject airport = null!, cruise = null!, heliport = null!;
    }

    public UIPopupFriendHelp SetCallbackSelectBuilding(Action<int> action)
    {
        onSelectBuilding = action;
        return this;
    }

    public override void Open()
    {
        var wanted = GameSparksContents.Instance.helps.current_help_data ?? new();
        help.airport.Active = wanted.HasAirportHelp();
        help.cruise.Active = wanted.HasCruiseHelp();
        help.heliport.Active = wanted.HasHeliportHelp();
        Widgets.SetActive("txt_none", !wanted.HasNeedHelp());
        Begin();
    }

    public void OnGotoBuilding(SceneObject button)
    {
        Close();
        SceneTown.BuildingLandUnselect();
        onSelectBuilding?.Invoke(StringUtility.GetID(button.Name));
        onSelectBuilding = null;
    }
}
