using Engine;

namespace TOWN;

/// <summary>Effects that are played for a target and stopped again. One that has ended is used for the next.</summary>
public class SceneTownFX : Component
{
    public static SceneTownFX Instance { get; private set; } = null!;

    readonly Dictionary<(string Path, string Name), List<Particles>> pool = [];
    readonly List<ITEM> list = [];

    record ITEM(SceneObject target, Particles particle, Action<SceneObject, Particles>? onUpdate);

    protected override void Awake() => Instance = this;

    /// <param name="onUpdate">Places the effect late in every frame; without it the effect stays on the target.</param>
    public void Add(SceneObject target, string name, string path, Action<SceneObject, Particles>? onUpdate = null)
    {
        if (!pool.TryGetValue((path, name), out var made)) pool[(path, name)] = made = [];
        if (made.Find(one => !one.Object.Active) is not { } effect)
        {
            var template = Resources.Load<SceneObject>($"{path}/{name}") ?? throw new FileNotFoundException($"no effect '{path}/{name}'");
            made.Add(effect = template.Copy(Object).Get<Particles>()!);
        }
        list.RemoveAll(item => item.particle == effect);
        effect.Object.WorldPosition = target.WorldPosition;
        effect.Play();
        list.Add(new(target, effect, onUpdate));
    }

    /// <summary>Stops the first effect of a target.</summary>
    public void Remove(SceneObject target)
    {
        if (list.Find(item => item.target == target) is not { } playing) return;
        playing.particle.Stop();
        list.Remove(playing);
    }

    protected override void LateUpdate()
    {
        for (int i = list.Count - 1; i >= 0; i--)
        {
            var (target, effect, onUpdate) = list[i];
            if (target == null)
            {
                effect.Stop();
                list.RemoveAt(i);
            }
            else if (onUpdate != null) onUpdate(target, effect);
            else effect.Object.WorldPosition = target.WorldPosition;
        }
    }
}
