using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// The cinema bars. They slide in while any of their switches is on: a scene has one, a dialogue another.
/// </summary>
public class LetterBox : Component
{
    const float SlideSeconds = .4f;

    public SceneObject[] switches = [];
    public Widget[] bars = [];

    float _shown;

    protected override void LateUpdate()
    {
        float way = Array.Exists(switches, static one => one.Active) ? 1 : -1;
        _shown = Math.Clamp(_shown + way * Time.Delta / SlideSeconds, 0, 1);
        foreach (var bar in bars)
        {
            bar.Object.Active = _shown > 0;
            bar.Object.Scale = new(1, Ease.InOutSine.At(_shown), 1);
        }
    }
}

/// <summary>
/// A prop's own point of view: while it is switched on, the town's camera stands where its object does.
/// </summary>
public class CutSceneCamera : Component
{
    SceneObject? _camera;
    Vector3 _position;

    protected override void OnEnable()
    {
        _camera = SceneTown.Instance.camera.child;
        _position = _camera.Position;
    }

    protected override void OnDisable()
    {
        if (_camera == null) return;
        _camera.Position = _position;
        _camera.Rotation = Quaternion.Identity;
    }

    protected override void LateUpdate()
    {
        if (_camera == null) return;
        _camera.WorldPosition = Object.WorldPosition;
        _camera.WorldRotation = Object.WorldRotation;
    }
}
