using Engine;

/// <summary>The props of the story's scenes, by name.</summary>
public class CutSceneManager : Component
{
    public static CutSceneManager Instance { get; private set; } = null!;

    public SceneObject[] items = [];

    protected override void Awake() => Instance = this;

    public SceneObject? Find(string name) => Array.Find(items, item => item.Name == name);
}
