using Engine;
using R3;

namespace TOWN;

/// <summary>
/// A guest of the resort. Its <see cref="Selectable.ID"/> is its number in the town, not that of its kind.
/// </summary>
public class NPCGuest : NPCFSM
{
    [Runtime] public GuestData data = null!;
    [Runtime] public SceneObject model = null!;
    [Runtime] public NPCItem item = null!;
    [Runtime] public NPCAccessory accessory = null!;
    /// <summary>Something has taken it: nothing else picks it, and its time in a slot stands still.</summary>
    [Runtime] public bool busy;
    public bool touch_to_talk = true;

    /// <summary>What it is doing, by the names of <see cref="GuestKey"/>. Not saved.</summary>
    readonly Dictionary<string, string> values = [];

    static GameDatabaseImpl Tables => GameDatabase.Instance;

    /// <param name="id">Its kind; any ordinary one for 0, and for a kind that the tables no longer have.</param>
    public override void Init(int id)
    {
        data = Tables.guests.Find(row => row.id == id) ?? GuestHelper.ChooseKind();
        if (model != null) model.DestroyNow();
        Use(Characters.Make(data.resource, Object));
    }

    protected void Use(SceneObject figure)
    {
        model = figure;
        animator = figure.Get<Animator>()!;
        item = figure.Get<NPCItem>()!;
        accessory = figure.Get<NPCAccessory>()!;
    }

    public override GuestActionData? GetAction(int id) =>
        GuestLines.Choose(Tables.guest_scripts.Find(row => row.id == data?.script && row.behaviour == id));

    public override GuestActionData? GetBuildingAction(int id, int type) =>
        Choose(Tables.building_scripts, Tables.guest_building_scripts.Find(row => row.id == id)?.script_id);

    public override GuestActionData? GetServiceAction(int id, int type) =>
        Choose(Tables.service_scripts, Tables.guest_service_scripts.Find(row => row.id == id)?.script_id);

    static GuestActionData? Choose(List<GuestScriptData> scripts, int? id) =>
        GuestLines.Choose(scripts.Find(row => row.id == id));

    public override void Select(bool long_press)
    {
        base.Select(long_press);
        GameEvent.Publish(GameEvent.BEHAVIOUR.GUEST_SELECT, ID, 1);
    }

    /// <summary>Takes the slot that it has walked to.</summary>
    public void Enter(BuildingWorkServiceBase work, int slot)
    {
        NoteSeat(work, slot);
        work.Enter(this, slot);
    }

    public void NoteSeat(BuildingWorkServiceBase work, int slot)
    {
        AddValue(GuestKey.Building, $"{work.building.Index}");
        AddValue(GuestKey.Slot, $"{slot}");
    }

    /// <summary>Its slot has let it go.</summary>
    public void Exit()
    {
        RemoveValue(GuestKey.Building);
        RemoveValue(GuestKey.Slot);
        busy = false;
        SetState(new NPCFSMStateMove());
    }

    public void ChangeCloth(SceneObject? cloth)
    {
        if (model.Get<NPCCloth>() is { } clothes) clothes.Change(cloth);
    }

    public void ResetCloth() => ChangeCloth(item.Get(NPCItem.NAME.SUIT));

    public void AddValue(string key, string value) => values[key] = value;
    public void RemoveValue(string key) => values.Remove(key);
    public bool HasValue(string key) => values.ContainsKey(key);
    public string GetValue(string key) => values.GetValueOrDefault(key, "");
}

/// <summary>A guest in a shop's viewer. It drives a figure that it is handed, has no state and ignores taps.</summary>
public class NPCGuestPreview : NPCGuest
{
    public SceneObject prefabs = null!;

    public override void Init(int id)
    {
        data = GameDatabase.Instance.guests.Find(row => row.id == ID)!;
        Use(prefabs);
    }

    public override void Select(bool long_press) { }
}

/// <summary>The names of a guest's values, which are also the fields of its saved event.</summary>
public static class GuestKey
{
    /// <summary>The instance index of the building in which it sits, and the slot there.</summary>
    public const string Building = "Building_Index", Slot = "Building_Slot";
    /// <summary>The goods of its running order.</summary>
    public const string Order = "GuestOrder_Doing";
    /// <summary>Until when it rests after an order, in ticks of the game's clock.</summary>
    public const string Served = "GuestOrder_Done";
    public const string Kick = "GuestKick";
}

public static class GuestEvent
{
    public static readonly Subject<NPCGuest> onEnterTown = new(), onExitTown = new();
    public static readonly Subject<GuestBuildingPair> onReserveService = new(), onEnterService = new();
    public static readonly Subject<GuestBuildingPair> onPlayService = new(), onExitService = new();

    public struct GuestBuildingPair
    {
        /// <summary>Only told when it leaves.</summary>
        public NPCGuest? guest;
        public int guest_id;
        public long building_id;
        public int building_slot;
    }
}
