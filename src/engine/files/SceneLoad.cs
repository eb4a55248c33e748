namespace Engine;

/// <summary>
/// A scene on its way into the world, beside those that are there: content/scenes/NAME.xml is built in one frame, and its objects
/// wake in a later one, when they are allowed to. One name may be loaded several times. A routine can yield it.
/// </summary>
public sealed class SceneLoad : WaitCondition
{
    SceneLoad(string name) => Scene = Scene.Prepare(name);

    public Scene Scene { get; }

    /// <summary>0 to 1. It stays at 0.9 until the objects may wake.</summary>
    public float Progress { get; private set; }
    public bool AllowActivation { get; set; } = true;
    public bool Done => Progress == 1;

    protected internal override bool KeepWaiting => !Done;

    public static SceneLoad Begin(string name)
    {
        var load = new SceneLoad(name);
        World.Post(load.Build);
        return load;
    }

    void Build()
    {
        try { SceneFiles.Place("scenes/" + Scene.Name, Scene); }
        catch (Exception e) { Log.Error(e, Scene.Name); }
        Progress = .9f;
        World.Post(Wake);
    }

    void Wake()
    {
        if (!AllowActivation)
        {
            World.Post(Wake);
            return;
        }
        Scene.Activate();
        Progress = 1;
    }
}
