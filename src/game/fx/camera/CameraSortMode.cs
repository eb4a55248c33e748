using Engine;

/// <summary>Sets the order in which its camera draws what can be seen through.</summary>
public class CameraSortMode : Component
{
    public TransparencySort mode;

    protected override void Start() => Get<Camera>()!.Sort = mode;
}
