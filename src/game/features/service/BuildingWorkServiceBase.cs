using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>A building with slots in which guests spend a while. See docs/guests.md.</summary>
public class BuildingWorkServiceBase : BuildingWork
{
    const float UsualPlayTime = 30;

    /// <summary>It takes new guests and their orders.</summary>
    [Runtime] public bool open;
    /// <summary>Left empty, they are made from the seats of the model.</summary>
    public ServiceSlotBase[] slots = [];
    public ACTION action = new();

    /// <summary>The cars, boats or keys of an attraction, which stand in its model.</summary>
    protected SceneObject? fittings;

    /// <summary>What the model does while it has guests, and while it has none.</summary>
    [Record]
    public class ACTION
    {
        public TOWN.ACTION.ActionCollection? open, close;
    }

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        if (slots.Length == 0) ServiceSeats.Instance!.Furnish(this);
        BuildingHelper.LowBatteryMode(Object);
        foreach (var slot in slots) slot.Init(this);
        if (action.open != null) action.open.Init();
        if (action.close != null) action.close.Init();
        ShowUse();
    }

    /// <summary>Its fittings have been put in; the slots are taken from them next.</summary>
    public virtual void Fit(SceneObject parts) => fittings = parts;

    public override void Load()
    {
        base.Load();
        building.Carry(new ECS.BuildingWorkService(this));
    }

    // One that is built in no time is never loaded.
    public override void OnConstruct(bool isRebuild)
    {
        base.OnConstruct(false);
        Load();
    }

    public override void OnDemolish()
    {
        SendGuestsAway();
        base.OnDemolish();
    }

    public override void OnTransformChanged()
    {
        foreach (var slot in slots) slot.OnTransformChanged(this);
    }

    public override bool HasCompletedWork() => true;
    public override bool HasGuest() => Array.Exists(slots, static slot => slot.npc != null);

    public int GetEmptySlot() => Array.FindIndex(slots, static slot => slot.npc == null);

    public virtual void Sales(int amount) { }
    public virtual bool CheckOrderable() => open;
    public virtual float GetPlayTime() => UsualPlayTime;
    public virtual Vector3 GetDestination(int index) => slots[index].destination.WorldPosition;

    public virtual void Reserve(NPCFSM npc, int slot) => slots[slot].Reserve(npc);

    public virtual void Enter(NPCFSM npc, int slot)
    {
        npc.SetState(null);
        slots[slot].Enter(npc);
        ShowUse();
    }

    public virtual void Exit(NPCFSM? npc, int slot)
    {
        slots[slot].Exit(npc);
        ShowUse();
    }

    public void Exit(ServiceSlotBase slot)
    {
        if (Array.IndexOf(slots, slot) is >= 0 and var index) Exit(slot.npc, index);
    }

    /// <summary>Seats a character that has no state at once, already dressed.</summary>
    public virtual void Batch(NPCFSM npc, int slot)
    {
        slots[slot].Batch(npc);
        ShowUse();
    }

    public virtual void PreviewEnter(NPCFSM npc, int slot)
    {
        npc.SetState(null);
        slots[slot].PreviewEnter(npc);
        ShowUse();
    }

    public virtual void PreviewExit(NPCFSM npc, int slot)
    {
        slots[slot].PreviewExit(npc);
        ShowUse();
    }

    protected void ShowUse() => ShowUse(HasGuest());

    protected void ShowUse(bool used)
    {
        var effects = used ? action.open : action.close;
        if (effects != null) effects.Execute();
    }

    /// <summary>Before it is stored or rebuilt. Their orders go with them.</summary>
    public void SendGuestsAway()
    {
        foreach (var slot in slots)
        {
            var guest = slot.guest;
            if (guest == null) continue;
            SceneTownActions.Instance.ExitGuest(guest);
            Exit(slot);
            USER.Archive.Instance.GuestRemoveEvent(guest.ID);
        }
    }

    /// <summary>
    /// Fills the free slots at once with guests from anywhere, and hurries those who are on their way.
    /// </summary>
    public virtual void FillGuest()
    {
        var candidates = SceneTown.Instance.guest.list.FindAll(IsAvailable);
        for (int i = 0; i < slots.Length; i++)
        {
            var holder = slots[i].npc;
            if (holder != null) (holder.Current as NPCFSMStateGoto)?.Arrive();
            else if (candidates.GetRandom() is { } guest)
            {
                candidates.Remove(guest);
                if (!LeaveSeat(guest)) continue;
                guest.SetState(null);
                Batch(guest, i);
                guest.NoteSeat(this, i);
            }
        }
    }

    /// <summary>What a tap does on a building that has nothing to show.</summary>
    protected void FillAndBounce()
    {
        FillGuest();
        if (SceneTown.owner) building.BounceOnSelect();
    }

    static bool IsAvailable(NPCGuest guest)
    {
        if (guest.busy || guest.HasValue(GuestKey.Order)) return false;
        if (!guest.HasValue(GuestKey.Served)) return true;
        long rested = GuestHelper.GetScriptDataLong(guest, GuestKey.Served);
        return rested >= 1 && rested <= TimeControl.Now;
    }

    /// <summary>False when it claims to sit in a building that is not there.</summary>
    static bool LeaveSeat(NPCGuest guest)
    {
        if (!guest.HasValue(GuestKey.Building)) return true;
        var seated = SceneTown.Instance.FindBuilding(GuestHelper.GetScriptDataLong(guest, GuestKey.Building));
        if (seated == null || seated.goWork is not BuildingWorkServiceBase service) return false;
        service.Exit(guest, GuestHelper.GetScriptDataInt(guest, GuestKey.Slot));
        return true;
    }
}
