using System.Numerics;
using Engine;
using TOWN;

namespace Sunmere;

/// <summary>What must hold for every guest at any time, and a long watch over it.</summary>
static class GuestWatch
{
    const float Tolerance = .08f, Rounds = 5, LongestStandstill = 200;

    static List<NPCGuest> Guests => SceneTown.Instance.guest.list;

    /// <summary>
    /// Each guest is either on its seat or on the ground, and each taken slot has its guest or awaits it.
    /// </summary>
    public static IEnumerable<string> Faults()
    {
        var slots = GuestSteps.Slots.Where(slot => slot.npc != null).ToList();
        foreach (var guest in Guests)
        {
            var held = slots.FindAll(slot => slot.npc == guest);
            int wanted = guest.Current is null or NPCFSMStateGoto ? 1 : 0;
            if (held.Count != wanted) yield return $"{Tell(guest)} holds {held.Count} slots";
            else if (guest.Current == null && held[0].play && !IsAt(guest, held[0]._transform.WorldPosition))
                yield return $"{Tell(guest)} is not on its seat";
            else if (guest.Current is not (null or NPCFSMStateEnter) && !IsOnTheGround(guest))
                yield return $"{Tell(guest)} is off the ground";
        }
    }

    /// <summary>
    /// Lets the town live, and refuses as soon as something is wrong or a guest has long done nothing.
    /// </summary>
    [Step("watch the guests for _ minutes")]
    public static void Watch(int minutes)
    {
        var seen = new Dictionary<int, (Vector3 Place, double Since)>();
        // Who likes a seat may take it again before the next look.
        using var seated = R3.ObservableSubscribeExtensions.Subscribe(GuestEvent.onEnterService, pair => seen.Remove(pair.guest_id));
        for (double end = Time.Now + minutes * 60; Time.Now < end;)
        {
            Journey.Seconds(Rounds);
            if (Faults().FirstOrDefault() is { } fault) throw new Refusal(fault);
            foreach (var guest in Guests)
            {
                if (AwaitsThePlayer(guest) || !seen.TryGetValue(guest.ID, out var last) || !IsAt(guest, last.Place))
                    seen[guest.ID] = (guest.Object.WorldPosition, Time.Now);
                else if (Time.Now - last.Since > LongestStandstill) throw new Refusal($"{Tell(guest)} is stuck");
            }
        }
    }

    static bool AwaitsThePlayer(NPCGuest guest) =>
        guest.HasValue(GuestKey.Order) || ActionGuestAdvertisment.Instance.Find(guest) != null;

    static bool IsAt(NPCGuest guest, Vector3 place) => Vector3.Distance(guest.Object.WorldPosition, place) < Tolerance;

    static bool IsOnTheGround(NPCGuest guest) =>
        Navigation.Nearest(guest.Object.WorldPosition, 0, out var ground) && IsAt(guest, ground);

    static string Tell(NPCGuest guest) =>
        $"guest {guest.ID} ({guest.Current?.Type.ToString() ?? "seated"}, at {guest.Object.WorldPosition:0.0})";
}
