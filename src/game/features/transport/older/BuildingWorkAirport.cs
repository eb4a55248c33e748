using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>
/// The airport as it was before <see cref="BuildingWorkAirport2"/>: three containers, each with an order and a timer of
/// its own, on the device's clock. All that it saves is which containers have been bought.
/// </summary>
public partial class BuildingWorkAirport : BuildingWorkTrip
{
    const string Popup = "town_airport2";
    const int LessonTripSeconds = 2;

    public enum STATE { REQUEST, DELIVERY, REWARD, CLOSE }

    public class ITEM : BuildingWorkBoxes.ITEM
    {
        /// <summary>The key of its call for help; 0 for none.</summary>
        public long help_id;

        public GameSparksHelp.AIRPORT? Help => GameSparksHelp.GetAirport(help_id);
        public Item Missing => new(id, total - count);
    }

    public class CONTAINER
    {
        public STATE state = STATE.CLOSE;
        /// <summary>From which level it can be bought, and for how much gold.</summary>
        public int rank, cost;
        /// <summary>How often help may still be asked for this order.</summary>
        public int help = 1;
        public bool open;
        /// <summary>The seconds of its trip, and of the pause after it.</summary>
        public int delivery, close;
        /// <summary>When the trip or the pause ends.</summary>
        public long time;
        public readonly List<ITEM> requests = [], rewards = [];

        public bool IsComplete => requests.TrueForAll(static box => box.complete);

        public void Clear()
        {
            requests.Clear();
            rewards.Clear();
        }
    }

    public AirportContainer[] model = [];
    /// <summary>The plane; it moves its own object.</summary>
    public Animator airplane = null!;
    /// <summary>Where the bubble of a reward stands.</summary>
    public SceneObject widget = null!;
    public Color help_box_color;

    [Runtime] public CONTAINER[] container = [];

    bool _running;

    public bool IsIdle => airplane.State.Is("idle");

    protected override bool IsIntroduced => HasReached(BuildingWorkAirport2.Chapter, BuildingWorkAirport2.OpeningStep);

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        var settings = TownGlobalSetting.Instance.airport;
        container = [.. settings.level_limit.Zip(settings.slot_cost,
            (rank, cost) => new CONTAINER { rank = rank, cost = cost })];
        foreach (var one in model) one.Close();
        airplane.Object.Active = false;
    }

    public override void Load()
    {
        airplane.Object.Active = true;
        container[0].open = true;
        if (TownRichFriend.Exists(User.current.info.player_id)) TakeRichFriendsOrder();
        var helps = GameSparksContents.Instance.help;
        helps.Play_LoadHelp();
        helps.OnMessage.Where(kind => kind == "airport").Subscribe(_ => PopupRefresh()).AddTo(this);
        GameEvent.onStorageUpdate.Subscribe(_ => ShowContainers()).AddTo(this);
        base.Load();
        _running = true;
        ChangeState();
    }

    void TakeRichFriendsOrder()
    {
        container[0].state = STATE.REQUEST;
        container[0].requests.AddRange(User.me.rich_friend.airport.items.Select(item =>
            new ITEM { id = item.id, count = item.count, total = item.total, help_id = item.help ? 1 : 0 }));
    }

    public override void Save(IData stream) => stream.AddNumber("bought", container.Index()
        .Sum(slot => slot.Item.open ? 1 << slot.Index : 0));

    public override void Load(IData stream)
    {
        int bought = stream.GetInt("bought") ?? 0;
        foreach (var (index, slot) in container.Index()) slot.open |= (bought >> index & 1) != 0;
    }

    public override void Select()
    {
        if (SceneTown.owner || IsRequestingHelp()) return;
        UIToast.Message(Localization.Get("875 Nothing to help with here."));
        SceneTown.BuildingLandUnselect();
    }

    bool IsRequestingHelp() =>
        container.SelectMany(slot => slot.requests).Any(box => !box.complete && box.Help?.IsEmpty() == true);

    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open(Popup, this);

    public void PopupRefresh()
    {
        if (UIPopupRoot.Instance.IsOpen(Popup)) UIPopupRoot.Instance.Find(Popup)!.Send("Refresh", this);
    }

    // Its trips do not outlast the game, so there is nothing to remind of.
    public override void SetNotification() { }

    protected override void Update()
    {
        if (_running && SceneTown.done) UpdateContainer();
    }

    public void UpdateContainer()
    {
        bool wanted = false;
        for (int i = 0; i < container.Length; i++)
        {
            var slot = container[i];
            if (!slot.open) continue;
            if (slot.state == STATE.REWARD && slot.rewards.Count == 0) slot.state = STATE.CLOSE;
            else if (slot.state is STATE.DELIVERY or STATE.CLOSE && TimeControl.Now >= slot.time) EndWait(i);
            if (slot.state is not (STATE.REQUEST or STATE.REWARD)) continue;
            wanted = true;
            if (model[i].state != slot.state && IsIdle) Unload(i);
        }
        airplane.SetBool("back", wanted);
    }

    void EndWait(int index)
    {
        if (container[index].state == STATE.CLOSE) SelectRecipe(index);
        else
        {
            container[index].state = STATE.REWARD;
            ChangeState();
        }
        Save(false);
    }

    void Unload(int index)
    {
        model[index].Open(container[index].state);
        if (container[index].state == STATE.REWARD) MovePilot("idle_sit", 2);
        ShowContainers();
    }

    /// <summary>For whoever has changed a box.</summary>
    public void ShowContainers()
    {
        foreach (var (shown, slot) in model.Zip(container)) shown.Paint(slot, help_box_color, SelectBuilding);
    }

    public void ChangeState()
    {
        Set(TownStateID.BUILDING_AIRPORT_EXTEND, container.Any(slot => !slot.open && Level >= slot.rank));
        Set(TownStateID.BUILDING_AIRPORT_CHECK, model.Any(one => one.state == STATE.REQUEST && one.HasCheck));
        Set(TownStateID.BUILDING_AIRPORT_REWARD, HasReward);

        static void Set(TownStateID fact, bool value) => TownState.Instance.SetValue(fact, value);
    }

    bool HasReward => container.Any(slot => slot.state == STATE.REWARD);

    /// <summary>Sends a container on a trip of so many seconds.</summary>
    public void Delivery(int index, int seconds)
    {
        container[index].state = STATE.DELIVERY;
        container[index].time = TimeControl.Instance.AddSecond(seconds);
        model[index].Wait();
        airplane.SetBool("start", true);
        MovePilot("drive", .1f);
        GameEvent.Publish(GameEvent.BEHAVIOUR.AIRPORT_COMPLETE, count: 1);
        Save(false);
    }

    public void TutorialDelivery()
    {
        if (UIPopupBase.IsTutorial) Delivery(0, LessonTripSeconds);
    }

    static void MovePilot(string motion, float transition)
    {
        var pilot = SceneTownNpc.Instance.npcs.Find(npc => npc.job == KZMJob.PILOT);
        if (pilot != null && pilot.model != null && pilot.model.Get<Animator>() is { } animator)
            animator.CrossFadeNormalized(motion, transition);
    }

    public void AnimSpeed(float value) => airplane.Speed = value;

    public void WidgetRefresh()
    {
        if (HasReward) SceneTownWidget.Instance.Add("building_reward", Object, widget, _ => SelectBuilding());
        else SceneTownWidget.Instance.Remove(Object);
    }
}

/// <summary>Once the plane is gone it has started: it must not start again when it is back.</summary>
public class AirplaneStateOff : StateBehaviour
{
    protected override void OnEnter(Animator animator) => animator.SetBool("start", false);
}
