using Engine;
using R3;
using USER;

namespace TOWN;

/// <summary>The fishing port. It keeps the boats; its popup sends them out and takes their catch.</summary>
public partial class BuildingWorkFishing : BuildingWorkTrip
{
    const int Chapter = 350001, OpeningStep = 7, FirstBoat = 1, ReturnNotification = 6;
    /// <summary>Misspelt, but that is how players' records have it.</summary>
    const string BoatsKey = "botas";

    /// <summary>The boat at the jetty, which stands for all: it is away while all of them are.</summary>
    public Animator animator = null!;

    /// <summary>In the order of their purchase. See <see cref="Boats"/>.</summary>
    [Runtime] public List<IData> boats = [];

    /// <summary>When the next boat comes back.</summary>
    long _nextReturn = long.MaxValue;

    protected override bool IsIntroduced => HasReached(Chapter, OpeningStep);

    public IData? IdleBoat => boats.Find(static boat => boat.Point == 0);
    public bool CanBuyBoat => boats.Count < TownGlobalSetting.Instance.fishing_boat.GetAvailableCount(Level);

    public IData? BoatAt(int point_id) => boats.Find(boat => boat.Point == point_id);
    public bool HasCompletedBoat() => boats.Exists(static boat => boat.IsBack);
    public bool IsSendableBoat() => IdleBoat != null;
    public bool IsWorkingOnPoint(int point_id) => BoatAt(point_id) != null;

    public override void Init(BuildingBase b)
    {
        base.Init(b);
        data = Tables.fishing.ConvertAll(_ => new DataFishingZone());
        BuildingHelper.LowBatteryMode(b.Object);
    }

    public override void Load()
    {
        base.Load();
        building.Carry(new ECS.BuildingWorkFishing(building as Building, this));
        if (boats.Count == 0) AddBoat(FirstBoat);
        GameEvent.onBuffUpdate.Where(buff => buff.behaviour == BuildingUpgradeBuff.TIME_REDUCE)
            .Subscribe(_ => ShortenTrips()).AddTo(this);
        ShowBoat();
        animator.Play(animator.GetBool("dock") ? "idle" : "off");
    }

    // A guest does not follow the boats' trips: one lies at the jetty.
    public override void Visit() => animator.SetBool("dock", true);

    public override void Save(IData stream) => stream.AddDataList(BoatsKey, boats);
    public override void Load(IData stream) => boats = stream.GetDataList(BoatsKey) ?? [];
    public override SceneObject? OpenPopup() => UIPopupRoot.Instance.Open("town_fishing", this);

    public void AddBoat(int id) => boats.Add(new GameSparksData().AddNumber("id", id));

    /// <summary>For whoever has changed a boat.</summary>
    public void Changed()
    {
        Save(false);
        ShowBoat();
    }

    void ShortenTrips()
    {
        bool shortened = false;
        foreach (var boat in boats) shortened |= SceneTownBuffFishing.Shorten(boat);
        if (shortened) Changed();
    }

    void ShowBoat()
    {
        var away = boats.FindAll(boat => boat.IsOut);
        animator.SetBool("dock", away.Count < boats.Count);
        _nextReturn = away.Count > 0 ? away.Min(boat => boat.EndTime) : long.MaxValue;
    }

    protected override void Update()
    {
        if (Now >= _nextReturn) ShowBoat();
    }

    /// <summary>One for all: when the last boat is back.</summary>
    public override void SetNotification() => RemindOf(boats);
    public override void SetNotification(IData record) => RemindOf(record.GetDataList(BoatsKey) ?? []);

    static void RemindOf(List<IData> boats)
    {
        if (boats.Exists(boat => boat.IsOut)) Remind(ReturnNotification, boats.Max(boat => boat.EndTime));
    }
}
