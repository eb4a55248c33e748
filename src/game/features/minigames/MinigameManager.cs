using Engine;

/// <summary>Knows the action games by name, and hides what would disturb one while it runs.</summary>
public class MinigameManager : Component
{
    [Record]
    public class Disturber
    {
        public SceneObject? target;
        public bool isActived;
    }

    public static MinigameManager Instance { get; private set; } = null!;

    public List<SceneObject> games_list = [];
    public List<Disturber> disturbers = [];

    readonly Dictionary<string, SceneObject> game_library = [];
    bool disturber_is_deactive;

    protected override void Awake()
    {
        if (Instance != null)
        {
            Destroy();
            return;
        }
        Instance = this;
        foreach (var game in games_list) game_library[game.Name] = game;
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(Instance, this)) Instance = null!;
    }

    public SceneObject? Find(string _name) => game_library.GetValueOrDefault(_name);
    public T? Find<T>(string _name) where T : Component => Find(_name) is { } game ? game.Get<T>() : null;

    /// <summary>A game covers the whole screen, so the town is not drawn either.</summary>
    public void DeactivateDisturbers()
    {
        if (disturber_is_deactive) return;
        disturber_is_deactive = Camera.Covered = true;
        foreach (var disturber in disturbers)
        {
            if (disturber.target == null) continue;
            disturber.isActived = disturber.target.Active;
            disturber.target.Active = false;
        }
    }

    public void ReactivateDisturbers()
    {
        if (!disturber_is_deactive) return;
        disturber_is_deactive = Camera.Covered = false;
        foreach (var disturber in disturbers)
            if (disturber.target != null && disturber.isActived) disturber.target.Active = true;
    }
}
