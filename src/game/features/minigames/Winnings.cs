using System.Numerics;
using Engine;
using UI;

namespace TOWN;

/// <summary>
/// Prizes that are the player's from the moment they are paid for, though a show still hides them. Quitting during the
/// show therefore loses nothing. The counters hear of them when they fly.
/// </summary>
public sealed class Winnings
{
    readonly Queue<Item> _hidden = [];

    public void Book(int id, int count)
    {
        GameEvent.Obtain(id, count);
        _hidden.Enqueue(new(id, count));
    }

    /// <summary>Sends the oldest prize from a widget to its counter.</summary>
    public void Fly(SceneObject from)
    {
        if (_hidden.TryDequeue(out var prize)) Fly(prize, UIPosition.Instance.GetLocalPosition(from));
    }

    public static void Fly(Item prize, Vector3 start) => Flights.Send(prize, start);

    /// <summary>For a show that is cut short: the counters catch up at once.</summary>
    public void Settle()
    {
        while (_hidden.TryDequeue(out var prize))
            if (EarnManager.HasEarn(prize.id) && SceneTownCurrency.Instance != null)
                SceneTownCurrency.Instance.Add(prize.id, prize.count);
    }

    /// <summary>For a show whose prizes the reward dialog sends flying.</summary>
    public void HandOver() => _hidden.Clear();
}

/// <summary>Stars and streamers that burst from its middle whenever it is played (the template Cheer).</summary>
public class Cheer : Component
{
    const float Seconds = 1.1f, GoldenAngle = 2.4f, Sink = 70;

    public float radius = 240;

    public void Play()
    {
        Object.Active = true;
        StopRoutines();
        StartRoutine(Progress.Over(Seconds, Show));
    }

    void Show(float t)
    {
        for (int i = 0; i < Object.Children.Count; i++)
        {
            var piece = Object.Children[i];
            float angle = i * GoldenAngle, reach = radius * (.45f + .55f * (i * 7 % 10) / 9) * Ease.OutCubic.At(t);
            piece.Position = new(MathF.Cos(angle) * reach, MathF.Sin(angle) * reach * .75f - Sink * t * t, 0);
            piece.Angles = new(0, 0, i * 40 + t * 300);
            piece.Scale = new(1 - Ease.InQuart.At(t));
        }
        if (t == 1) Object.Active = false;
    }

    protected override void OnDisable() => Object.Active = false;
}

/// <summary>Prizes that are a building, or a shard of one.</summary>
public static class PrizeBuildings
{
    public static bool IsShard(int id) => (KZMType)IDHelper.GetType(id) == KZMType.Shard;

    /// <summary>The building that a prize is or makes; 0 for any other prize.</summary>
    public static int Of(int id) => (KZMType)IDHelper.GetType(id) == KZMType.Building ? id
        : GameDatabase.Instance.building_shards.Find(shard => shard.id == id)?.building ?? 0;

    /// <summary>Tells whether there was a building to show.</summary>
    public static bool Preview(int id)
    {
        if (Of(id) == 0) return false;
        UIBuildingModelViewer.Instance.OpenPreviewPopup(Of(id), true);
        return true;
    }
}
