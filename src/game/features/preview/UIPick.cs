using System.Numerics;
using Engine;

/// <summary>Turns, tilts and zooms the building of the model viewer, and turns it slowly while it is left alone.</summary>
public class UIPick : Component
{
    public enum ROATAION_MODE { LOOP, PINGPONG }

    public record Config(float rotate_speed_horizontal = 1, float rotate_speed_vertical = 2, float zoom_speed = .01f);

    /// <summary>Degrees of the field of view for a pixel of pinching, at a zoom speed of 1.</summary>
    const float ZoomPerPixel = 3;

    public static Config global_config = new();

    public TOWN.UIBuildingModelViewer viewer = null!;
    /// <summary>Degrees for a pixel of dragging sideways.</summary>
    public float drag_speed = .3f;
    public float vertical_rotation_speed = 2;
    /// <summary>How flatly and how steeply the model may be seen, in degrees.</summary>
    public RangeSingle vertical_rotation_range = new() { min = 1, max = 70 };
    /// <summary>Degrees a second.</summary>
    public float self_rotation_angle = 2;
    /// <summary>A model that is only made to be seen from the shore swings between two angles.</summary>
    public RangeSingle self_rotation_pingpong_range = new() { min = 230, max = 325 };
    /// <summary>Swings a second.</summary>
    public float self_rotation_pingpong_speed = .05f;
    [Runtime] public ROATAION_MODE self_rotation_mode;

    /// <summary>0 to 1 on the way out, 1 to 2 on the way back.</summary>
    float _swing;
    bool _pressed;

    protected override void OnEnable()
    {
        _swing = 0;
        _pressed = false;
    }

    public void OnPress(bool isPressed) => _pressed = isPressed;

    public void OnDrag(Vector2 by)
    {
        if (viewer.pivot == null || Input.Touches.Count > 1) return;
        TurnBy(-by.X * drag_speed * global_config.rotate_speed_horizontal);
        float tilt = -by.Y * vertical_rotation_speed * global_config.rotate_speed_vertical * Time.Step;
        viewer.view.TiltTo(Math.Clamp(viewer.view.pitch + tilt, vertical_rotation_range.min, vertical_rotation_range.max));
    }

    protected override void Update()
    {
        if (viewer.pivot == null) return;
        if (Input.Pinch != 0) viewer.Zoom(-Input.Pinch * global_config.zoom_speed * ZoomPerPixel);
        if (_pressed) return;
        if (self_rotation_mode == ROATAION_MODE.LOOP) TurnBy(self_rotation_angle * Time.Step);
        else SwingTo((_swing + self_rotation_pingpong_speed * Time.Step) % 2);
    }

    void TurnBy(float degrees)
    {
        var range = self_rotation_pingpong_range;
        if (self_rotation_mode == ROATAION_MODE.LOOP) viewer.pivot!.Rotation *= Turn.FromAngles(new(0, degrees, 0));
        else SwingTo(Math.Clamp(Reach(_swing) + degrees / (range.max - range.min), 0, 1));
    }

    static float Reach(float swing) => swing < 1 ? swing : 2 - swing;

    void SwingTo(float swing)
    {
        _swing = swing;
        var range = self_rotation_pingpong_range;
        viewer.pivot!.Angles = new(0, float.Lerp(range.min, range.max, Reach(swing)), 0);
    }
}
