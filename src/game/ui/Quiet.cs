using Engine;

namespace TOWN;

/// <summary>Asked by whatever opens by itself: a scene of the story, a new level, a gift.</summary>
public static class Quiet
{
    /// <summary>The player is at home, with no window open, nothing in the hand and no picture to take.</summary>
    public static bool IsFree => SceneTown.owner && SceneTown.done && !Pointer.IgnoreAll && !SceneTown.Instance.EditMode
        && !UIPageView.IsInUse && !UIPopupRoot.Instance.IsOpen();

    /// <summary>Nor do the story and gains on their way to the counters have his eye.</summary>
    public static bool MayOpen => IsFree && !UI.Flights.UnderWay && !Chapter.IsOnStage && !UIPopupRankup2.delay;
}
