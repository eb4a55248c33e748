using Engine;

namespace TOWN;

/// <summary>Something that goes on in the town for as long as it is loaded: guests' orders, their talk, their leaving.</summary>
public class ActionBase : Component
{
    /// <summary>Lower ones run first, and are offered a guest first.</summary>
    public virtual int Priority => 0;

    public virtual void Resume() { }
    public virtual void Stop() { }
    /// <summary>True takes the guest, who has just been loaded.</summary>
    public virtual bool BatchGuest(NPCGuest guest) => false;
    public virtual bool ExitGuest(NPCGuest guest) => false;
    public virtual void DoUpdate(float deltaTime, long tick) { }
    public virtual void DoLateUpdate(float deltaTime, long tick) { }
}

/// <summary>Runs the town's actions, and stops them all while the story plays.</summary>
public class SceneTownActions : Component
{
    public static SceneTownActions Instance { get; private set; } = null!;

    public ActionBase[] actions = [];
    [Runtime] public List<ActionBase> list = [];
    [Runtime] public bool play = true;

    protected override void Awake()
    {
        Instance = this;
        foreach (var action in actions) Register(action);
    }

    public void Register(ActionBase? action)
    {
        if (action != null && !list.Contains(action)) list.Add(action);
    }

    public void Sort() => list = [.. list.OrderBy(action => action.Priority)];

    public void Stop()
    {
        play = false;
        list.ForEach(action => action.Stop());
    }

    public void Resume()
    {
        play = true;
        list.ForEach(action => action.Resume());
    }

    public bool BatchGuest(NPCGuest guest) => list.Exists(action => action.BatchGuest(guest));
    public void ExitGuest(NPCGuest guest) => list.Exists(action => action.ExitGuest(guest));

    protected override void Update() => Tick(static (action, seconds, tick) => action.DoUpdate(seconds, tick));
    protected override void LateUpdate() => Tick(static (action, seconds, tick) => action.DoLateUpdate(seconds, tick));

    void Tick(Action<ActionBase, float, long> step)
    {
        if (!SceneTown.done || !play) return;
        long now = SyncTimeControl.Instance.date_time_now;
        for (int i = 0, count = list.Count; i < count; i++)
            if (list[i] != null) step(list[i], TimeControl.deltaTime, now);
    }
}
