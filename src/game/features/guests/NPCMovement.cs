using System.Numerics;
using Engine;
using R3;

namespace TOWN;

/// <summary>Turns the progress of a character's agent into events for the state that walks it.</summary>
public class NPCMovement : Component
{
    public delegate void onEvent(NPCMovement movement);

    const float stopDistanceProportion = .1f;

    public NavAgent agent = null!;
    /// <summary>Faster than this it counts as moving.</summary>
    public float turnSpeedThreshold = .5f;
    [Runtime] public onEvent? onStop, onSlow, onMove;
    /// <summary>Edit mode has begun or ended: buildings may stand elsewhere.</summary>
    [Runtime] public onEvent? onReset;

    [Runtime] public bool Enable { get => agent.Enabled; set => agent.Enabled = value; }

    protected override void Start()
    {
        if (SceneTown.Instance == null) return;
        SceneTown.Instance.EditModeObservable.Skip(1).Subscribe(_ =>
        {
            if (SceneTown.done && agent.OnGround && !agent.Stopped) onReset?.Invoke(this);
        }).AddTo(this);
    }

    public void Play(float speed, float angular_speed, bool auto_breaking)
    {
        Play();
        agent.Speed = speed;
        agent.AngularSpeed = angular_speed;
        SetAutoBraking(auto_breaking);
    }

    public void Play() => agent.Stopped = false;

    public void Stop()
    {
        if (agent.OnGround) agent.Stopped = true;
    }

    public void SetDestination(Vector3 position) => agent.Destination = position;
    public void SetAutoBraking(bool value) => agent.AutoBraking = value;
    public bool IsStoppingDistance() => agent.RemainingDistance <= stopDistanceProportion * agent.StoppingDistance;
    public bool IsInvalidedPath() => agent.Status != PathStatus.Complete;

    /// <summary>
    /// Switches the agent on and puts it on the nearest ground within reach of a place, else on the place.
    /// </summary>
    public void Warp(Vector3 place, float reach = 0)
    {
        Enable = true;
        Navigation.Nearest(place, reach, out var ground);
        if (!agent.Warp(ground)) Object.WorldPosition = place;
    }

    public void ClearEvents() => onStop = onSlow = onMove = onReset = null;

    public void DoUpdate()
    {
        if (!agent.OnGround) return;
        if (IsStoppingDistance()) onStop?.Invoke(this);
        else if (agent.RemainingDistance <= agent.StoppingDistance) onSlow?.Invoke(this);
        else if (agent.Velocity.Length() > turnSpeedThreshold) onMove?.Invoke(this);
    }
}
