using System.Numerics;

namespace Engine;

/// <summary>
/// Walks its object over the ground of the town. While it is disabled it leaves the object alone, and it sets out only while it
/// stands on the ground.
/// </summary>
public sealed class NavAgent : Component
{
    const int UsualPoints = 128;
    const float StepOutReach = 9;

    readonly List<Vector2> _path = new(UsualPoints);
    float[] _left = new float[UsualPoints];     // from each point of the path to its end
    int _next;
    bool _renew, _builtOver;

    /// <summary>What it moves on in place of the town's ground: the sea, for a boat.</summary>
    [Runtime] public NavGrid? Surface { get; set; }
    internal NavGrid Grid => Surface ?? Navigation.Grid;

    /// <summary>In tiles a second; reached at once.</summary>
    public float Speed { get; set; } = 3.5f;
    /// <summary>Degrees a second by which it turns to where it goes.</summary>
    public float AngularSpeed { get; set; } = 120;
    /// <summary>Slows down over the last steps.</summary>
    public bool AutoBraking { get; set; } = true;
    /// <summary>Stands still and keeps its way.</summary>
    [Runtime] public bool Stopped { get; set; }
    /// <summary>Nearer than this it is about to arrive. It goes on until nothing remains.</summary>
    public float StoppingDistance { get; set; } = .5f;
    /// <summary>Craft on the water go round each other; walkers who meet pass through.</summary>
    public bool KeepsClear { get; set; }
    /// <summary>0 to 99; of walkers who go the same way in the same place, the one with the lower one goes first.</summary>
    public int Priority { get; set; } = 50;

    /// <summary>Where to; a new way is found at once. Unset, it is where the object stands.</summary>
    [Runtime]
    public Vector3 Destination
    {
        get => _destination ?? Object.WorldPosition;
        set
        {
            if (!OnGround || value == _destination && !Stale && Status == PathStatus.Complete && _next < _path.Count) return;
            _destination = value;
            Stale = _renew = false;
            FindWay();
        }
    }
    Vector3? _destination;

    public bool OnGround => Running && Grid.IsWalkable(Place);
    public PathStatus Status { get; private set; }
    /// <summary>The ground along the way has changed since the destination was set.</summary>
    public bool Stale { get; private set; }

    /// <summary>How far it still has to walk; 0 when it has arrived or goes nowhere.</summary>
    public float RemainingDistance => _next < _path.Count ? Vector2.Distance(Place, _path[_next]) + _left[_next] : 0;

    /// <summary>The direction and speed in which it walks on; nothing while it stands.</summary>
    public Vector3 Velocity { get; private set; }

    Vector2 Place => Object.WorldPosition is var at ? new(at.X, at.Z) : default;

    /// <summary>Puts the object onto the ground at a place, and forgets its way; false when nobody can stand there.</summary>
    public bool Warp(Vector3 place)
    {
        if (!Running || !Grid.Nearest(new(place.X, place.Z), .5f, out var ground)) return false;
        Clear();
        MoveTo(ground);
        return true;
    }

    void Clear()
    {
        _path.Clear();
        _next = 0;
        _destination = null;
        Status = PathStatus.Complete;
        Stale = false;
        _renew = _builtOver = false;
        Velocity = default;
    }

    void FindWay()
    {
        var to = _destination!.Value;
        Status = Grid.Finder.Find(Place, new(to.X, to.Z), _path);
        if (_left.Length < _path.Count) Array.Resize(ref _left, 2 * _path.Count);
        for (int i = _path.Count - 1; i >= 0; i--) _left[i] = i == _path.Count - 1 ? 0 : _left[i + 1] + Vector2.Distance(_path[i], _path[i + 1]);
        _next = Math.Min(1, _path.Count);
    }

    /// <summary>A tile has changed: who would cross it or pass close by looks for another way in the next frame.</summary>
    internal void Renew(Vector2 changed)
    {
        var from = Place;
        _builtOver |= Vector2.Distance(from, changed) < 1;
        for (int i = _next; i < _path.Count; from = _path[i++])
        {
            var way = _path[i] - from;
            float part = Math.Clamp(Vector2.Dot(changed - from, way) / MathF.Max(way.LengthSquared(), 1e-6f), 0, 1);
            if (Vector2.Distance(from + way * part, changed) > 1.1f) continue;
            Stale = _renew = true;
            return;
        }
    }

    protected internal override void Update()
    {
        Velocity = default;
        if (_builtOver) StepOut();
        if (Stopped || _next >= _path.Count) return;
        var at = Place;
        if (_renew)
        {
            _renew = false;
            if (!Grid.Nearest(at, StepOutReach, out at)) return;
            MoveTo(at);
            FindWay();
        }
        float left = RemainingDistance, pace = Speed;
        if (AutoBraking && left < StoppingDistance) pace *= Math.Max(.3f, left / StoppingDistance);
        if (!KeepsClear && IsInStep(at)) pace *= .7f;
        var from = at;
        for (float step = pace * Time.Delta; step > 0 && _next < _path.Count;)
        {
            var way = _path[_next] - at;
            float far = way.Length();
            if (far > step) at += way * (step / far);
            else at = _path[_next++];
            step -= far;
        }
        if (at == from) return;
        if (KeepsClear) at = GiveWay(at, at - from);
        MoveTo(at);
        var ahead = Vector2.Normalize(at - from);
        Velocity = new Vector3(ahead.X, 0, ahead.Y) * pace;
        TurnTo(MathF.Atan2(ahead.X, ahead.Y));
    }

    /// <summary>Who left a building together would go on as one figure.</summary>
    bool IsInStep(Vector2 at)
    {
        const float Apart = .35f, Along = .7f;
        foreach (var other in Navigation.Agents)
            if (other.Priority < Priority && !other.KeepsClear && other.Velocity != default && Vector2.DistanceSquared(other.Place, at) < Apart * Apart
                && Vector3.Dot(other.Object.Forward, Object.Forward) > Along) return true;
        return false;
    }

    /// <summary>
    /// Swerves to its right of whoever is near and ahead. Where the shore leaves no room for that it falls behind, yet always gets on: somebody may
    /// lie right at its goal.
    /// </summary>
    Vector2 GiveWay(Vector2 at, Vector2 step)
    {
        const float Berth = 1.6f, Swerve = .8f;
        if (_next == _path.Count) return at;
        foreach (var other in Navigation.Agents)
        {
            var gap = other.Place - at;
            if (other == this || !other.KeepsClear || gap.LengthSquared() > Berth * Berth || Vector2.Dot(gap, step) <= 0) continue;
            var aside = at + new Vector2(-step.Y, step.X) * Swerve;
            return Grid.IsClear(aside, _path[_next]) ? aside : at - step / 2;
        }
        return at;
    }

    /// <summary>What was built on top of it is left by the shortest way, also when it stands still.</summary>
    void StepOut()
    {
        _builtOver = false;
        if (!OnGround && Grid.Nearest(Place, StepOutReach, out var ground)) MoveTo(ground);
    }

    void MoveTo(Vector2 place) => Object.WorldPosition = new(place.X, Grid.HeightAt(place), place.Y);

    void TurnTo(float yaw)
    {
        var forward = Object.Forward;
        float now = MathF.Atan2(forward.X, forward.Z), most = AngularSpeed * MathF.PI / 180 * Time.Delta;
        float turn = Math.Clamp(MathF.IEEERemainder(yaw - now, MathF.Tau), -most, most);
        if (MathF.Abs(turn) > 1e-4f) Object.WorldRotation = Quaternion.CreateFromYawPitchRoll(now + turn, 0, 0);
    }

    protected override void OnEnable() => Navigation.Agents.Add(this);

    protected override void OnDisable()
    {
        Navigation.Agents.Remove(this);
        Clear();
    }
}
