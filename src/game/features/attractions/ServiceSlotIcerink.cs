using System.Numerics;
using Engine;

namespace TOWN;

/// <summary>
/// A skater's lane, the z axis of the pivot's parent: in to the middle, a figure there, out to the far end, and round.
/// </summary>
public class ServiceSlotIcerink : ServiceSlotScripted
{
    enum PHASE { GlideIn, Figure, GlideOut, Turn }

    const string Gliding = "icerink_3", Performing = "icerink_3_1";
    const float HalfALane = 2.5f, GlideSeconds = 2, FigureSeconds = 8.1f, TurnSeconds = 1, HalfATurn = 180;

    public string clip = "";
    public Sound? sound;

    PHASE state;
    float action_time, action_duration = 1;
    /// <summary>Half the lane, with the sign of the direction in which it is skated.</summary>
    float range = HalfALane;
    Vector3 start_postion, end_postion;
    float start_rotation, end_rotation;

    public override void SetNpcAniamtion() => Motion.Play(clip);

    protected override void Prepare()
    {
        range = HalfALane;
        start_rotation = end_rotation = 0;
        SetState(PHASE.GlideIn);
    }

    protected override Do[] Script() => [Change(), Do.Call(BeginPlay), WhilePlaying(Skate)];

    void SetState(PHASE phase)
    {
        state = phase;
        action_time = 0;
        start_postion = phase == PHASE.GlideIn ? Vector3.UnitZ * -range : end_postion;
        end_postion = phase is PHASE.GlideOut or PHASE.Turn ? Vector3.UnitZ * range : default;
        start_rotation = end_rotation;
        action_duration = phase switch { PHASE.Figure => FigureSeconds, PHASE.Turn => TurnSeconds, _ => GlideSeconds };
        Motion.Play(phase == PHASE.Figure ? Performing : Gliding);
        if (phase != PHASE.Turn) return;
        end_rotation = end_rotation == 0 ? HalfATurn : 0;
        range = -range;
        AttractionSound.Play(sound, _transform);
    }

    void Skate()
    {
        if (action_time >= action_duration) SetState(state == PHASE.Turn ? PHASE.GlideIn : state + 1);
        action_time += TimeControl.deltaTime;
        if (action_time >= action_duration) return;
        float part = action_time / action_duration;
        pivot!.Position = Vector3.Lerp(start_postion, end_postion, part);
        pivot.Angles = Vector3.UnitY * float.Lerp(start_rotation, end_rotation, part);
        UpdateNpcTransform();
    }
}
