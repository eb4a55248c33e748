using Engine;

/// <summary>The props of the story's scenes: its object's children, by name.</summary>
public class CutSceneManager : Component
{
    public static CutSceneManager Instance { get; private set; } = null!;

    protected override void Awake() => Instance = this;

    public SceneObject? Find(string name) => Object.Find(name);
}
