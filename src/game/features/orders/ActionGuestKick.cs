using Engine;
using USER;

namespace TOWN;

/// <summary>
/// The guests whose orders were refused: they wander about for a while, and neither sit down nor order.
/// </summary>
public class ActionGuestKick : ActionBase
{
    public static ActionGuestKick Instance { get; private set; } = null!;

    /// <summary>Seconds between checks.</summary>
    public float interval = .5f;
    public readonly List<NPCGuest> list = [];

    double check_time;

    public override int Priority => 2;
    public int Count => list.Count;

    public static long EndOfNewKick => SyncTimeControl.Instance.date_time_now + NPCFSMStateKick.Duration;

    protected override void Awake()
    {
        Instance = this;
        SceneTownActions.Instance.Register(this);
    }

    /// <summary>Writes the wait into the player's record, in place of the guest's order.</summary>
    public static void Save(int map, int guest, long end) => Archive.Instance.GuestAddEvent(
        UserHelper.GetGuest(map), guest, UserHelper.data_creator.AddInstance().AddNumber(GuestKey.Kick, end));

    /// <summary>0 for an event that is no wait. One that lasts far longer than any was written by another clock, and is over.</summary>
    public static long EndOf(USER.Guest.EVENT saved)
    {
        long end = saved.data.GetLong(GuestKey.Kick) ?? 0;
        return end - EndOfNewKick > NPCFSMStateKick.Duration ? 1 : end;
    }

    public void Add(NPCGuest guest)
    {
        long end = EndOfNewKick;
        Save(SceneTown.map_id, guest.ID, end);
        Hold(guest, end);
    }

    /// <summary>Tells the player and the rest of the game that a guest was just refused.</summary>
    public static void Announce()
    {
        GameEvent.Publish(GameEvent.BEHAVIOUR.GUEST_KICK, count: 1);
        UIToast.Message(Localization.Format("order.refused", NPCFSMStateKick.Duration / TimeSpan.TicksPerMinute));
    }

    void Hold(NPCGuest guest, long end)
    {
        guest.AddValue(GuestKey.Kick, $"{end}");
        guest.SetState(new NPCFSMStateKick(end));
        guest.busy = true;
        list.Add(guest);
    }

    /// <summary>
    /// Both this action and the guest's own state notice the end; the second to call finds nothing to do.
    /// </summary>
    public void Remove(NPCGuest guest)
    {
        if (!list.Remove(guest)) return;
        guest.RemoveValue(GuestKey.Kick);
        guest.busy = false;
        Archive.Instance.GuestRemoveEvent(guest.ID);
    }

    /// <summary>An order whose building is gone comes here too, as a wait that is over.</summary>
    public override bool BatchGuest(NPCGuest guest)
    {
        if (!SceneTown.owner) return false;
        if (GuestOrder.Events(SceneTown.map_id).Find(saved => saved.id == guest.ID) is not { } wait) return false;
        guest.movement.Warp(GuestHelper.Somewhere());
        Hold(guest, EndOf(wait));
        return true;
    }

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (check_time > Time.Now) return;
        for (int i = 0; i < list.Count; i++)
        {
            var guest = list[i];
            if (guest == null || !guest.HasValue(GuestKey.Kick)) list.RemoveAt(i);
            else if (GuestHelper.GetScriptDataLong(guest, GuestKey.Kick) <= tick) Remove(guest);
            else continue;
            return;
        }
        check_time = Time.Now + interval;
    }

    /// <summary>The waits on a map that is not shown end by the clock, too. Nobody there is at hand to notice.</summary>
    public static void EndWaitsInRecord(int map)
    {
        var guests = UserHelper.GetGuest(map);
        for (int i = guests.events.Count - 1; i >= 0; i--)
            if (EndOf(guests.events[i]) is > 0 and var end && end <= SyncTimeControl.Instance.date_time_now) Archive.Instance.GuestRemoveEvent(guests, guests.events[i].id);
    }

    /// <summary>Ends a guest's wait on either map, so that the guest orders again.</summary>
    public void EndWait(int map, int id)
    {
        if (map != SceneTown.map_id) Archive.Instance.GuestRemoveEvent(UserHelper.GetGuest(map), id);
        else if (list.Find(guest => guest != null && guest.ID == id) is { } guest)
        {
            if (guest.Current is NPCFSMStateKick state) state.kick_time = SyncTimeControl.Instance.date_time_now;
            Remove(guest);
        }
    }

    /// <summary>
    /// Asks for the price of the rest of a wait. A wait that runs out under the question costs nothing.
    /// </summary>
    /// <param name="purpose">For the game's log.</param>
    public static void SellRest(long end, int cash, string purpose, object spender, Action paid) =>
        Cash.AskToFinish(cash, () =>
        {
            if (end <= SyncTimeControl.Instance.date_time_now) return;
            Cash.Spend(cash, purpose, 0, spender);
            paid();
        });
}
