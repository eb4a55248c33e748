using Engine;

namespace TOWN;

/// <summary>The board by the event square, which tells where the games are.</summary>
public class BuildingWorkMinigameShop : BuildingSlot
{
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_minigame_shop");
}

public class UIPopupMinigameShop : UIPopupOfSelection
{
    public void Open() => Begin();

    /// <summary>Leads to the game whose building the card is named after.</summary>
    public void OnGo(SceneObject card)
    {
        OnClose();
        if (SceneTown.Instance.FindBuilding(card.Id()) is { } game) SceneTown.Instance.camera.MoveTo2(game.Object.WorldPosition, 0);
        else UIToast.Message(Localization.Get("games.not_yet"));
    }

    public void OnKnockout()
    {
        OnClose();
        UIPopupRoot.Instance.Open("town_tournament");
    }
}
