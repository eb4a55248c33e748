using Engine;

namespace TOWN;

/// <summary>Celebrates a new level by showing its rewards, which the player has been given already.</summary>
public static class UIPopupRankup2
{
    /// <summary>Holds the celebration back while the story plays.</summary>
    public static bool delay;

    public static SceneObject Execute(int level)
    {
        var rewards = GameDatabase.Instance.levelup_rewards.Find(row => row.level == level)?.rewards ?? [];
        // The counters have been raised for every level but the last.
        return UIPopupReward.Popup().SetTitle(Localization.Format("hud.level", level)).AddList(rewards)
            .SetGameEventPublish(level == UserHelper.GetRank()).Open(true, true).Object;
    }
}
