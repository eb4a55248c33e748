using Engine;

namespace ECS.VisualDebugging;

/// <summary>After how many frames the averages start again.</summary>
public enum AvgResetInterval { Always = 1, VeryFast = 30, Fast = 60, Normal = 120, Slow = 300, Never = int.MaxValue }

/// <summary>A system that runs others and times each call, in milliseconds. It neither wires nor guards the systems that it holds.</summary>
public sealed class DebugSystems : ComponentSystem
{
    public static AvgResetInterval avgResetInterval = AvgResetInterval.Never;

    readonly List<SystemInfo> _startSystemInfos = [], _updateSystemInfos = [], _fixedUpdateSystemInfos = [];

    public bool paused;

    public DebugSystems(string name)
    {
        this.name = name;
        gameObject = new SceneObject(name);
        gameObject.Add<DebugSystemBehaviour>().Init(this);
    }

    public string name { get; }
    public SceneObject gameObject { get; }

    public SystemInfo[] startSystemInfos => [.. _startSystemInfos];
    public SystemInfo[] updateSystemInfos => [.. _updateSystemInfos];
    public SystemInfo[] fixedUpdateSystemInfos => [.. _fixedUpdateSystemInfos];

    /// <summary>Of all start passes; the other two are of the latest pass.</summary>
    public double startExecutionDuration { get; private set; }
    public double updateExecutionDuration { get; private set; }
    public double fixedUpdateExecutionDuration { get; private set; }

    public int totalOnStartSystemsCount => Count(view => view._startSystemInfos);
    public int totalOnUpdateSystemsCount => Count(view => view._updateSystemInfos);
    public int totalOnFixedUpdateSystemsCount => Count(view => view._fixedUpdateSystemInfos);

    int Count(Func<DebugSystems, List<SystemInfo>> infos) => infos(this).Sum(info => info.system is DebugSystems inner ? inner.Count(infos) : 1);

    public void AddSystem(ComponentSystem? componentSystem)
    {
        if (componentSystem is null) return;
        if (componentSystem is DebugSystems inner) inner.gameObject.SetParent(gameObject);
        if (componentSystem.Declares(nameof(OnStart))) _startSystemInfos.Add(new(componentSystem));
        if (componentSystem.Declares(nameof(OnUpdate))) _updateSystemInfos.Add(new(componentSystem));
        if (componentSystem.Declares(nameof(OnFixedUpdate))) _fixedUpdateSystemInfos.Add(new(componentSystem));
    }

    public void RemoveSystem(ComponentSystem? componentSystem)
    {
        foreach (var infos in new[] { _startSystemInfos, _updateSystemInfos, _fixedUpdateSystemInfos })
            if (infos.Find(info => info.system == componentSystem) is { } held) infos.Remove(held);
    }

    public void ResetDuration()
    {
        foreach (var info in _updateSystemInfos) info.ResetDuration();
        foreach (var info in _fixedUpdateSystemInfos) info.ResetDuration();
    }

    public override void OnStart() => startExecutionDuration += Measure(_startSystemInfos, static system => system.OnStart());

    public override void OnUpdate()
    {
        if (!paused) updateExecutionDuration = MeasureFrame(_updateSystemInfos, static system => system.OnUpdate());
    }

    public override void OnFixedUpdate()
    {
        if (!paused) fixedUpdateExecutionDuration = MeasureFrame(_fixedUpdateSystemInfos, static system => system.OnFixedUpdate());
    }

    double MeasureFrame(List<SystemInfo> infos, Action<ComponentSystem> hook)
    {
        if (Time.Frame % (int)avgResetInterval == 0) ResetDuration();
        return Measure(infos, hook);
    }

    static double Measure(List<SystemInfo> infos, Action<ComponentSystem> hook)
    {
        double sum = 0;
        for (int i = 0; i < infos.Count; i++)
        {
            var info = infos[i];
            if (!info.isActive) continue;
            var start = Time.Measured;
            hook(info.system);
            double duration = (Time.Measured - start).TotalMilliseconds;
            info.AddExecutionDuration(duration);
            sum += duration;
        }
        return sum;
    }
}

/// <summary>The times of one hook of one system, in milliseconds.</summary>
public sealed class SystemInfo(ComponentSystem measured)
{
    const string SYSTEM_SUFFIX = "System";

    public bool isActive = true;
    int _durationsCount;

    public ComponentSystem system { get; } = measured;
    public string systemName { get; } = measured is DebugSystems view ? view.name : Shorten(measured.GetType().Name);

    public double AccumulatedExecutionDuration { get; private set; }
    public double MinExecutionDuration { get; private set; }
    public double MaxExecutionDuration { get; private set; }
    public double AverageExecutionDuration => _durationsCount == 0 ? 0 : AccumulatedExecutionDuration / _durationsCount;

    public void AddExecutionDuration(double executionDuration)
    {
        if (MinExecutionDuration == 0 || executionDuration < MinExecutionDuration) MinExecutionDuration = executionDuration;
        MaxExecutionDuration = Math.Max(MaxExecutionDuration, executionDuration);
        AccumulatedExecutionDuration += executionDuration;
        _durationsCount++;
    }

    /// <summary>Starts the average again; the shortest and the longest time stay.</summary>
    public void ResetDuration() => (AccumulatedExecutionDuration, _durationsCount) = (0, 0);

    static string Shorten(string name) => name.EndsWith(SYSTEM_SUFFIX, StringComparison.Ordinal) ? name[..^SYSTEM_SUFFIX.Length] : name;
}

/// <summary>Makes a timed view findable in the scene.</summary>
public sealed class DebugSystemBehaviour : Component
{
    public DebugSystems? system { get; private set; }

    public void Init(DebugSystems debugSystem) => system = debugSystem;
}

/// <summary>Makes an entity manager findable in the scene.</summary>
public sealed class DebugEntityManagerBehaviour : Component
{
    public VexaEntityManager? EntityManager { get; private set; }

    public void Init(VexaEntityManager entityManager) => EntityManager = entityManager;
}
