using Engine;

/// <summary>Tells whatever lies under a finger that it is being passed over, as the mouse does by itself.</summary>
public class OnTouchOver : Component
{
    [Runtime] public Camera? camera;

    protected override void Start() => camera = Object.GetInParents<Camera>();

    protected override void Update()
    {
        if (camera == null) return;
        foreach (var touch in Input.Touches)
        {
            if (touch.Phase == TouchPhase.Ended) continue;
            if (Physics.Cast(camera.RayAt(touch.Position), out var hit) && hit.Collider.Get<Trigger>() is { } trigger) trigger.HoverOver.Run();
        }
    }
}
