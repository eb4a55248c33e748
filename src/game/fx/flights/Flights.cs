using System.Collections;
using Engine;

namespace UI;

/// <summary>What is on its way to the counters of the HUD.</summary>
public static class Flights
{
    const float LongestWait = 5;

    public static bool UnderWay => Flies<EarnBase>(EarnManager.Instance) || Flies<BaseObjectMovement>(UIPosition.Instance);

    /// <summary>What opens by itself waits here, so that nothing flies over its words.</summary>
    public static IEnumerator Landing()
    {
        for (float waited = 0; UnderWay && waited < LongestWait; waited += Time.Delta) yield return null;
    }

    static bool Flies<T>(Component? holder) where T : Component
    {
        if (holder == null) return false;
        var parent = holder is UIPosition places ? places.pivot : holder.Object;
        foreach (var child in parent.Children) if (child.Active && child.Get<T>() != null) return true;
        return false;
    }
}
