using Engine;

/// <summary>Keeps a very large window playable: without a graphics card its camera draws 1080 rows at most. The interface stays sharp.</summary>
public class ScreenResolution : Component
{
    protected override void Awake() => Get<Camera>()!.MostRows = 1080;
}
