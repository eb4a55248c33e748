using Engine;

namespace TOWN;

/// <summary>Celebrates a new level by showing its rewards, which the player has been given already.</summary>
public static class UIPopupRankup2
{
    /// <summary>Holds the celebration back while the story plays.</summary>
    public static bool delay;

    /// <param name="counted">The HUD's counters have the rewards already, so nothing flies to them.</param>
    public static SceneObject Execute(int level, bool counted)
    {
        return UIPopupReward.Popup().SetTitle(Localization.Format("hud.level", level)).AddList(UserHelper.GetRankRewards(level))
            .SetGameEventPublish(!counted).Open(true, true).Object;
    }
}
