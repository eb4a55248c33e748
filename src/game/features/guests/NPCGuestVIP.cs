using Engine;

namespace TOWN;

/// <summary>The guest that the heliport brings. A tap on it is the heliport's business.</summary>
public class NPCGuestVIP : NPCGuest
{
    [Runtime] public Callback? select_event;
    public NPCWidgetTimer? timer;

    /// <param name="id">Its kind; for 0 or an unknown one, any of the player's level, or else any at all.</param>
    public override void Init(int id)
    {
        var kinds = GameDatabase.Instance.guests_vip;
        int level = USER.User.current.info.Rank;
        data = kinds.Find(kind => kind.id == id)
            ?? kinds.FindAll(kind => kind.rank.min <= level && level <= kind.rank.max).GetRandom()
            ?? kinds.GetRandom()!;
        if (model != null) model.DestroyNow();
        Use(Characters.Make(data.resource, Object));
        touch_to_talk = false;
    }

    // Said by the way, it would take the place of the wish over this guest's head.
    public override GuestActionData? GetBuildingAction(int id, int type) => null;
    public override GuestActionData? GetServiceAction(int id, int type) => null;

    public override void Select(bool long_press)
    {
        base.Select(long_press);
        select_event?.Run();
    }

    public void SetTimer(long time, long duration)
    {
        if (timer == null) return;
        timer.time = time;
        timer.duration = duration;
        timer.bar.Amount = 0;
    }
}
