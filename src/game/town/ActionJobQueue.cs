using Engine;

namespace TOWN;

/// <summary>
/// Runs callbacks after a while, but not while the town's actions are stopped. A new town drops them.
/// </summary>
public class ActionJobQueue : ActionBase
{
    public static ActionJobQueue Instance { get; private set; } = null!;

    readonly List<TASK> list = [];

    readonly record struct TASK(double time, Action? action);

    protected override void Awake()
    {
        Instance = this;
        SceneTownActions.Instance.Register(this);
    }

    public void Add(float time, Action? action) => list.Add(new(Time.Now + time, action));

    /// <summary>In the order of adding; what a job adds waits for the next pass.</summary>
    public override void DoUpdate(float deltaTime, long tick)
    {
        for (int i = 0, left = list.Count; left > 0; left--)
        {
            var task = list[i];
            if (Time.Now < task.time)
            {
                i++;
                continue;
            }
            // Taken out first: one that throws must not run again in every frame.
            list.RemoveAt(i);
            task.action?.Invoke();
        }
    }
}
