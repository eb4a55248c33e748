using Engine;
using TOWN.ACTION;

namespace TOWN;

/// <summary>What guests do on the seats of each model, and so the slots of the service buildings.</summary>
public class ServiceSeats : DesignAsset<ServiceSeats>
{
    const string Door = "DOOR", Seat = "SEAT_", Running = "run";

    /// <summary>Bags and boards are put aside in every slot, or they would stick in the furniture.</summary>
    static readonly ServiceSlotBase.ITEM[] PutAside =
    [
        new() { part = NPCItem.PART.HAND_LEFT },
        new() { part = NPCItem.PART.HAND_RIGHT },
        new() { part = NPCItem.PART.BODY_BACK },
    ];

    public Pastime[] pastimes = [];
    public Plan[] buildings = [];

    [Record]
    public class Pastime
    {
        public string name = "", clip = "";
        public NPCItem.NAME cloth = NPCItem.NAME.SUIT;
        /// <summary>Props in the right hand, and on the face.</summary>
        public NPCItem.NAME hand, face;
    }

    [Record]
    public class Plan
    {
        /// <summary>The numbers of the models that it is for.</summary>
        public int[] models = [];
        /// <summary>A pastime for each seat; the last serves all that follow.</summary>
        public string[] seats = [];
        /// <summary>Its moving parts halt where they are, as a wheel does. Otherwise they go back to rest.</summary>
        public bool halts;
    }

    public Plan? PlanOf(string model) =>
        Array.Find(buildings, plan => Array.Exists(plan.models, number => model == $"building_{number}"));

    public Pastime? PastimeOf(Plan plan, int seat) =>
        Array.Find(pastimes, pastime => pastime.name == plan.seats.GetElementOrLast(seat));

    /// <summary>
    /// Gives a building a slot on each seat of its model, and lets the model run while they are used.
    /// </summary>
    public void Furnish(BuildingWorkServiceBase work)
    {
        if (work.Get<Model>() is not { } model || PlanOf(model.Src) is not { } plan) return;
        var door = work.Object.FindDeep(Door) ?? work.Object;
        var slots = new List<ServiceSlotBase>();
        while (work.Object.FindDeep(Seat + slots.Count) is { } seat)
            slots.Add(seat.Add(Slot(PastimeOf(plan, slots.Count)!, seat, door)));
        work.slots = [.. slots];
        if (model.Nodes.Count > 1) Motorise(work, plan.halts);
    }

    static ServiceSlot Slot(Pastime pastime, SceneObject seat, SceneObject door) => new()
    {
        pivot = seat,
        destination = door,
        clip = pastime.clip,
        cloth = pastime.cloth,
        items =
        [
            .. PutAside,
            new() { part = NPCItem.PART.HAND_RIGHT, item = pastime.hand },
            new() { part = NPCItem.PART.FACE, item = pastime.face },
        ],
    };

    static void Motorise(BuildingWorkServiceBase work, bool halts)
    {
        var player = work.Object.Add(new ClipPlayer { Clip = halts ? Running : "" });
        work.action.open = Effect(halts
            ? new TimelineBehaviourAction { animator = player, action = TimelineBehaviourAction.ACTION.RESUME }
            : new AnimationPlayAction { animation = player, clip = Running });
        work.action.close = Effect(halts
            ? new TimelineBehaviourAction { animator = player, action = TimelineBehaviourAction.ACTION.PAUSE }
            : new AnimationStopAction { animation = player });

        ActionCollection Effect(ACTION.Action action) =>
            work.Object.Add(new ActionCollection { list = [work.Object.Add(action)] });
    }
}
