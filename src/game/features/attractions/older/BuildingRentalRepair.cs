using Engine;
using R3;

namespace TOWN;

/// <summary>Keeps the time for the repairs of rented craft. Nothing ever breaks, so it has no jobs.</summary>
public class BuildingRentalRepair : Component
{
    const int FromLevel = 5;

    public static BuildingRentalRepair Instance { get; private set; } = null!;

    /// <summary>Seconds.</summary>
    public int interval = 10;
    public int total_rate = 30, rate = 30, cost = 10;

    [Runtime] public List<ITEM> doing = [];
    /// <summary>In ticks of the game's clock.</summary>
    [Runtime] public long time;
    [Runtime] public bool play;

    /// <param name="id">The instance index of the building.</param>
    public record ITEM(long id, int slot, NPCWidget widget);

    protected override void Awake() => Instance = this;

    protected override void Start()
    {
        GameEvent.onLoadComplete.Where(_ => SceneTown.owner).Subscribe(_ => Play()).AddTo(this);
        Arm();
    }

    protected override void Update()
    {
        if (!SceneTown.done || !play) return;
        if (!SceneTown.owner) Enabled = false;
        else if (UserHelper.GetRank() >= FromLevel) UpdateGuestControl();
    }

    public void Play()
    {
        play = true;
        Arm();
    }

    public void Stop()
    {
        play = false;
        Clear();
    }

    public void Clear()
    {
        foreach (var job in doing) SceneTownWidget.Instance.Remove(job.widget.target);
        doing.Clear();
    }

    public void AddDoing(BuildingWorkServiceBase work, int slot) { }

    void UpdateGuestControl() => Arm();
    void Arm() => time = TimeControl.Now + interval * TimeSpan.TicksPerSecond;
}
