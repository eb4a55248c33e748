using Engine;

namespace TOWN;

/// <summary>The place of one guest in a service building: held for it, entered, played in, and left.</summary>
public class ServiceSlotBase : Component
{
    /// <summary>Where the guest is held.</summary>
    public SceneObject? pivot;
    /// <summary>Where it walks to, and is put back.</summary>
    [Runtime] public SceneObject destination = null!;
    public NPCItem.NAME cloth = NPCItem.NAME.SUIT;
    public ITEM[] items = [];

    [Runtime] public BuildingWorkServiceBase work = null!;
    /// <summary>Who has reserved or entered it; null while it is free.</summary>
    [Runtime] public NPCFSM? npc;
    [Runtime] public NPCGuest? guest;
    [Runtime] public USER.Guest.ITEM? user_data;
    /// <summary>Seconds that are left.</summary>
    [Runtime] public float play_time;
    /// <summary>The guest has begun to play.</summary>
    [Runtime] public bool play;
    /// <summary>It stands in a shop's viewer, where no time passes.</summary>
    [Runtime] public bool preview;

    [Record]
    public class ITEM
    {
        public NPCItem.PART part;
        public NPCItem.NAME item;
    }

    public virtual SceneObject _transform => pivot != null ? pivot : Object;

    protected bool NeedsOtherCloth => guest != null && guest.accessory != null && guest.accessory.cloth != cloth;

    public int GetIndex() => Array.IndexOf(work.slots, this);
    public bool IsPlayTime() => play_time > 0;
    public void SetPlayTime(float seconds) => play_time = seconds;

    public void UpdatePlayTime()
    {
        bool held = preview || guest != null && guest.busy;
        if (!held) play_time -= TimeControl.deltaTime;
    }

    public virtual void Init(BuildingWorkServiceBase work)
    {
        this.work = work;
        play = false;
    }

    public virtual void Reserve(NPCFSM npc)
    {
        this.npc = npc;
        guest = npc as NPCGuest;
        user_data = UserHelper.GetGuest(USER.User.current).Find(npc.ID);
        GuestEvent.onReserveService.OnNext(Pair(npc));
    }

    public virtual void Enter(NPCFSM npc)
    {
        play_time = work.GetPlayTime();
        preview = false;
        if (npc.movement != null)
        {
            npc.movement.Stop();
            npc.movement.Enable = false;
        }
        GuestEvent.onEnterService.OnNext(Pair(npc));
    }

    public virtual void Exit(NPCFSM? npc)
    {
        if (guest != null)
        {
            // Who was still on the way turns round where it is.
            if (guest.Current is not NPCFSMStateGoto) guest.movement.Warp(GuestHelper.GroundNear(destination.WorldPosition));
            // Seats lean and rock; who leaves one stands upright.
            guest.Object.Forward = guest.Object.Forward with { Y = 0 };
            guest.animator.CrossFadeNormalized("locomotion", .25f);
            if (NeedsOtherCloth) guest.ResetCloth();
            UnequipItem();
            guest.Exit();
        }
        Clear();
        if (npc != null) GuestEvent.onExitService.OnNext(Pair(npc) with { guest = npc as NPCGuest });
    }

    public virtual void Batch(NPCFSM npc)
    {
        Reserve(npc);
        Enter(npc);
        if (NeedsOtherCloth) Dress();
        EquipItem();
    }

    public virtual void PreviewEnter(NPCFSM npc)
    {
        Batch(npc);
        preview = true;
    }

    public virtual void PreviewExit(NPCFSM npc)
    {
        if (guest == null) return;
        if (NeedsOtherCloth) guest.ResetCloth();
        if (guest.accessory != null) guest.accessory.Reset();
        if (guest.animator != null)
        {
            guest.animator.Play("locomotion");
            guest.animator.SetFloat("speed", 0);
            guest.animator.Advance(0);
        }
        Clear();
        preview = false;
    }

    /// <summary>Sends the guest out before its time.</summary>
    public virtual void Kick() { }
    public virtual void SetNpcAniamtion() { }
    public virtual void OnTransformChanged(BuildingWorkServiceBase work) { }

    public virtual void UpdateNpcTransform()
    {
        if (guest == null || pivot == null) return;
        guest.Object.WorldPosition = pivot.WorldPosition;
        guest.Object.WorldRotation = pivot.WorldRotation;
    }

    /// <summary>The model is about to be replaced, and this slot with it.</summary>
    public void Terminate()
    {
        if (npc == null) return;
        play_time = 0;
        if (guest != null && guest.Current is NPCFSMStateGoto) guest.Exit();
        else Kick();
        SceneTownWidget.Instance.Remove(Object);
    }

    public void EquipItem()
    {
        if (guest == null || guest.accessory == null) return;
        foreach (var one in items)
            if (!guest.accessory.IsEquip(one.part, one.item)) guest.accessory.Equip(one.part, one.item);
    }

    public void UnequipItem()
    {
        if (guest == null || guest.accessory == null) return;
        foreach (var one in items) guest.accessory.Unequip(one.part);
    }

    protected void Dress() => guest!.ChangeCloth(guest.item.Get(cloth));

    void Clear()
    {
        npc = null;
        guest = null;
        user_data = null;
        play_time = 0;
        play = false;
    }

    GuestEvent.GuestBuildingPair Pair(NPCFSM who) =>
        new() { guest_id = who.ID, building_id = work.building.Index, building_slot = GetIndex() };
}
