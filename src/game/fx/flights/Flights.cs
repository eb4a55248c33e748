using System.Collections;
using System.Numerics;
using Engine;

namespace UI;

/// <summary>What is on its way to the counters of the HUD.</summary>
public static class Flights
{
    const float LongestWait = 5;

    public static bool UnderWay => Flies<EarnBase>(EarnManager.Instance) || Flies<BaseObjectMovement>(UIPosition.Instance);

    /// <summary>Sends a gain that is booked already from a place of the interface to where it is counted.</summary>
    /// <param name="counts">False when the counter shows it already.</param>
    public static void Send(Item gain, Vector3 from, bool counts = true)
    {
        if (EarnManager.HasEarn(gain.id)) EarnManager.Create((KZMType)gain.id, gain.count, 0, from, Space.Self, counts);
        else BaseObjectMovement.rewardCreate((KZMType)IDHelper.GetType(gain.id), gain.count, gain.id, from, Space.Self);
    }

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
