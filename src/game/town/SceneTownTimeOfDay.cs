using Engine;

namespace TOWN;

/// <summary>The hour that the town's light shows. The day does not pass by itself yet.</summary>
public class SceneTownTimeOfDay : Component
{
    public static SceneTownTimeOfDay Instance { get; private set; } = null!;

    [Runtime] public bool run;
    [Runtime] public float value { get => Get<Light>()!.Hour; set => Get<Light>()!.Hour = value; }

    protected override void Awake() => Instance = this;
}
