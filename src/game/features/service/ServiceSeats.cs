using Engine;
using TOWN.ACTION;

namespace TOWN;

/// <summary>What guests do on the seats of each model, and so the slots of the service buildings.</summary>
public class ServiceSeats : DesignAsset<ServiceSeats>
{
    const string Door = "DOOR", Seat = "SEAT_", Running = "run", Smoke = "smoke";
    /// <summary>Nodes that begin so only stand in for the fittings, in the building's picture.</summary>
    const string StandIn = "STILL";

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
        /// <summary>A file of content/attractions that is put into the model, with slots of its own kinds.</summary>
        public string fittings = "";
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
        if (plan.fittings != "") slots.AddRange(Fit(work, model, plan, door));
        else Enliven(work, model, plan.halts);
        work.slots = [.. slots];
    }

    public static SceneObject? FittingsOf(Plan plan) => Resources.Load<SceneObject>("attractions/" + plan.fittings);

    static List<ServiceSlotBase> Fit(BuildingWorkServiceBase work, Model model, Plan plan, SceneObject door)
    {
        foreach (var node in model.Nodes.Where(node => node.Name.StartsWith(StandIn))) node.Active = false;
        var fittings = FittingsOf(plan)!.Copy(work.Object, active: true);
        fittings.SetLayerDeep(work.Object.Layer);
        work.Fit(fittings);
        var slots = fittings.GetAllBelow<ServiceSlotBase>();
        foreach (var slot in slots)
        {
            slot.destination = door;
            slot.items = [.. PutAside, .. slot.items];
        }
        return slots;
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

    // While it has guests, its parts move and its pots steam.
    static void Enliven(BuildingWorkServiceBase work, Model model, bool halts)
    {
        List<ACTION.Action> open = [], close = [];
        if (model.Nodes.Count > 1)
        {
            var player = work.Object.Add(new ClipPlayer { Clip = halts ? Running : "" });
            open.Add(halts
                ? new TimelineBehaviourAction { animator = player, action = TimelineBehaviourAction.ACTION.RESUME }
                : new AnimationPlayAction { animation = player, clip = Running });
            close.Add(halts
                ? new TimelineBehaviourAction { animator = player, action = TimelineBehaviourAction.ACTION.PAUSE }
                : new AnimationStopAction { animation = player });
        }
        if (!OPTION.OptionFlow.IsSavingPower && model.Spots.Any(spot => spot.Name == Smoke))
        {
            open.Add(new BusyAction { effect = Smoke });
            close.Add(new BusyAction { effect = Smoke, busy = false });
        }
        if (open.Count == 0) return;
        work.action.open = Effect(open);
        work.action.close = Effect(close);

        ActionCollection Effect(List<ACTION.Action> actions) =>
            work.Object.Add(new ActionCollection { list = [.. actions.Select(action => work.Object.Add(action))] });
    }
}
