using System.Numerics;
using Engine;
using static TOWN.Building;

namespace TOWN;

/// <summary>A hot-air balloon that drifts up and away, its lantern slowly turning.</summary>
public class Balloon : Component
{
    const float LeastRise = .6f, MostRise = .8f, Sideways = .4f, QuarterTurn = 90, Fading = 10;

    public SceneObject lantern = null!;
    public DIRECTION direction = DIRECTION.SOUTH;
    /// <summary>It fades before it comes as close to the eye as this, where it would hide the town.</summary>
    public float unseen;

    /// <summary>Its heading, and the one that it turns towards.</summary>
    Vector3 direction0, direction1;
    float speed;
    double update_direction_time;
    /// <summary>In quarter turns.</summary>
    float lantern_rotation, lantern_rotation_speed;

    Vector3 Ahead => direction switch
    {
        DIRECTION.WEST => -Vector3.UnitX,
        DIRECTION.EAST => Vector3.UnitX,
        DIRECTION.NORTH => Vector3.UnitZ,
        _ => -Vector3.UnitZ,
    };

    protected override void Start()
    {
        direction0 = Ahead;
        speed = Dice.Range(1f, 2f);
        lantern_rotation_speed = Dice.Range(.1f, .3f) * (Dice.Value < .5f ? 1 : -1);
        ChooseHeading();
    }

    protected override void Update()
    {
        if (Time.Now >= update_direction_time) ChooseHeading();
        direction0 = Swing(direction0, direction1, TimeControl.deltaTime);
        Object.WorldPosition += direction0 * speed * TimeControl.deltaTime;
        lantern_rotation += lantern_rotation_speed * Time.Delta;
        lantern.Angles = Vector3.UnitY * lantern_rotation * QuarterTurn;
        if (unseen > 0 && UITools.TownCamera != null) Fade(Vector3.Distance(UITools.TownCamera.Object.WorldPosition, Object.WorldPosition));
    }

    void Fade(float away)
    {
        var model = lantern.Get<Model>()!;
        model.Tint = model.Tint with { A = Math.Clamp((away - unseen) / Fading, 0, 1) };
    }

    void ChooseHeading()
    {
        var across = Vector3.Cross(Ahead, Vector3.UnitY);
        direction1 = Ahead + Vector3.UnitY * Dice.Range(LeastRise, MostRise) + across * Dice.Range(-Sideways, Sideways);
        update_direction_time = Time.Now + Dice.Range(1f, 2f);
    }

    /// <summary>A part of the way round from one heading to another, and from its length to the other's.</summary>
    static Vector3 Swing(Vector3 from, Vector3 to, float part)
    {
        var turn = Quaternion.Slerp(Turn.Look(from, Vector3.UnitY), Turn.Look(to, Vector3.UnitY), part);
        return Vector3.Transform(Vector3.UnitZ, turn) * float.Lerp(from.Length(), to.Length(), part);
    }
}

/// <summary>A ship that can be picked like a building that stands.</summary>
public class Ship : Selectable
{
    protected override void Start() => Add(Attribute.ONCELANDED | Attribute.LANDED | Attribute.LANDABLE);
}

/// <summary>Keeps a glint on the water placed and sized by the camera's zoom.</summary>
public class WaterSpec : Component
{
    public Curve position_x = Curve.Line, position_z = Curve.Line, scale = Curve.Line;
    public SceneObject target = null!;
    public SceneTown town = null!;

    float adjust_y;

    protected override void Start() => adjust_y = target.WorldPosition.Y;

    protected override void LateUpdate()
    {
        float zoom = town.camera.ZoomRatio();
        target.Position = target.Position with { X = position_x.At(zoom), Z = position_z.At(zoom) };
        target.WorldPosition = target.WorldPosition with { Y = adjust_y };
        target.Scale = new(scale.At(zoom), 1, scale.At(zoom));
    }
}

public class CCu : Component
{
    public SceneObject? head;
}
