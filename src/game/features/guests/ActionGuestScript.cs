using Engine;
using static TOWN.NPCFSMStateType;

namespace TOWN;

/// <summary>Lets a seated guest say something now and then, and any guest a given line. Speakers are busy.</summary>
public class ActionGuestScript : ActionBase
{
    public static ActionGuestScript Instance { get; private set; } = null!;

    /// <summary>Who is speaking.</summary>
    public readonly List<NPCGuest> list = [];

    readonly List<ServiceSlotBase> temp = [];
    double check_time;

    protected override void Awake()
    {
        Instance = this;
        SceneTownActions.Instance.Register(this);
    }

    public override void DoUpdate(float deltaTime, long tick)
    {
        if (check_time > Time.Now) return;
        var settings = TownGlobalSetting.Instance.guest;
        check_time = Time.Now + settings.service_script_check_interval;
        if (list.Count >= settings.script_count || CollectGuest().GetRandom() is not { guest: { } guest } slot) return;
        if (guest.GetServiceAction(slot.work.building.ID, 0) is { } action) Add(guest, action.script);
    }

    /// <summary>The slots whose guests have time to talk. The list is used again by the next call.</summary>
    public List<ServiceSlotBase> CollectGuest()
    {
        temp.Clear();
        foreach (var member in SceneTownGroup.Instance.service.GetComponent<ECS.BuildingWorkService>())
        {
            if (member.work == null) continue;
            foreach (var slot in member.work.slots)
                if (slot.guest != null && HasTime(slot.guest)) temp.Add(slot);
        }
        return temp;
    }

    bool HasTime(NPCGuest guest) => !guest.busy && !list.Contains(guest) && guest.HasValue(GuestKey.Building);

    public void Add(NPCGuest guest, string value)
    {
        var head = guest.accessory.GetTransform(NPCItem.PART.HEAD);
        if (SceneTownWidget.Instance.Add("script", guest.Object, head) is not NPCScript bubble) return;
        guest.busy = true;
        list.AddOnce(guest);
        bubble.SetScript(value).SetComplete(() => Remove(guest)).Play(0);
    }

    public void Remove(NPCGuest guest)
    {
        // While it spoke it may have been given something else to do.
        bool occupied = guest.HasValue(GuestKey.Order) || guest.Current?.Type is ENTER or GOTO or CHEER or KICK;
        if (list.Remove(guest) && !occupied) guest.busy = false;
    }
}
