using Engine;

namespace TOWN;

/// <summary>
/// The page on which the lobby takes another of the styles that it has earned, or is upgraded to the next. A long press on
/// the lobby opens it.
/// </summary>
public class UIPageLobbyCustomize : UIPageBase
{
    public const string Page = "lobby_customize";

    public ReuseGrid grid = null!;

    BuildingWorkResort? lobby;

    TypedList<LobbyData> Styles => field ??= new(grid, Paint);

    public override void Open()
    {
        base.Open();
        lobby = SceneTown.Instance.FindBuildingWorkResort();
        if (lobby == null) return;
        SceneTown.Instance.EditMode = lobby.customizing = true;
        lobby.StartRoutine(lobby.Upgrade());
        Styles.Show(GameDatabase.Instance.lobbys.Where(style => style.map_index == SceneTown.map_id));
    }

    void Paint(UIWidgetHelper card, LobbyData style) => card.SetAtlasImage("img_icon", style.resource)
        .SetText("txt_name", Localization.Get($"lobby.{style.resource}")).SetActive("img_select", style.id == lobby!.resource)
        .SetImageGray("img_icon", style.id > lobby.finest).SetActive("img_lock", style.id > lobby.finest);

    public void OnSelect(SceneObject card)
    {
        if (lobby == null) return;      // the page is fading away
        var style = Styles.ItemOf(card);
        if (style.id == UIPopupMyPageCustomUpgrade.NextStep()?.id)
        {
            Esc();
            UIPopupMyPageCustomUpgrade.OfferNextStep();
            return;
        }
        if (style.id > lobby.finest) UIToast.Message(Localization.Get("lobby.locked"), card);
        lobby.Wear(style.id);
        Styles.Refresh();
    }

    public override void Close()
    {
        base.Close();
        if (lobby == null) return;
        lobby.customizing = false;
        lobby = null;
        SceneTown.BuildingLandUnselect();
        SceneTown.Instance.ExitEditMode();
    }
}
