using Engine;

namespace TOWN;

/// <summary>The tip store as a building of its own.</summary>
public class BuildingWorkCloverShop : BuildingWork
{
    const int Level = 9;

    public override bool HasCompletedWork() => UserHelper.GetRank() < Level;
    public override void CompletedWork() => UIToast.Message(Localization.Format("220 Opens at level {0}.", Level));
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_tip_mini_game");
}

/// <summary>A look into the pot, from before anything could be put in.</summary>
public class UIPopupMaoPot : UIPopup;
