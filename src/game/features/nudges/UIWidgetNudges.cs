using Engine;

/// <summary>What reminders lay over the HUD.</summary>
public class UIWidgetNudges : Component
{
    public static UIWidgetNudges Instance { get; private set; } = null!;

    /// <summary>The indicators that point at markers which are out of sight.</summary>
    public List<SceneObject> items = [];
    /// <summary>Takes every tap while the camera flies to what a character spoke of.</summary>
    public SceneObject block = null!;

    protected override void Awake() => Instance = this;

    public SceneObject? Find(string key) => items.Find(item => item.Name == key);
}
