using System.Numerics;
using Engine;

/// <summary>One cubic Bezier curve, through the places of four objects.</summary>
public class BezierPath : Component
{
    public SceneObject? point_00, point_01, point_02, point_03;

    public SceneObject?[] Points => field ??= [point_00, point_01, point_02, point_03];

    /// <summary>In the world; zero while a point is missing.</summary>
    public Vector3 GetPosition(float factor)
    {
        if (point_00 == null || point_01 == null || point_02 == null || point_03 == null) return default;
        float t = Math.Clamp(factor, 0, 1), rest = 1 - t;
        return rest * rest * rest * point_00.WorldPosition + 3 * rest * rest * t * point_01.WorldPosition
            + 3 * rest * t * t * point_02.WorldPosition + t * t * t * point_03.WorldPosition;
    }
}

/// <summary>Moves its object along curves, one after the other, round and round.</summary>
public class BezierFollower : Component
{
    public enum MODE { POSITION_ONLY, POSITION_AND_DIRECTION }

    public BezierPath[] paths = [];
    public MODE mode;
    public int path_to_go;
    /// <summary>Curves a second.</summary>
    public float speed = .5f;
    /// <summary>The seconds that it takes to follow a turn.</summary>
    public float rotation_time = .5f;
    public float progress;

    Vector3 roation_damp_velocity;

    protected override void Update()
    {
        if (paths.Length == 0) return;
        if (progress >= 1)
        {
            progress = 0;
            path_to_go = (path_to_go + 1) % paths.Length;
        }
        var point = paths[path_to_go].GetPosition(progress);
        if (mode == MODE.POSITION_AND_DIRECTION && point != Object.WorldPosition)
            TurnTowards(Vector3.Normalize(point - Object.WorldPosition));
        Object.WorldPosition = point;
        progress += TimeControl.deltaTime * speed;
    }

    // A critically damped spring, solved over the frame.
    void TurnTowards(Vector3 direction)
    {
        float stiffness = 2 / MathF.Max(rotation_time, Time.Step), decay = MathF.Exp(-stiffness * Time.Delta);
        var off = Object.Forward - direction;
        var drift = (roation_damp_velocity + stiffness * off) * Time.Delta;
        roation_damp_velocity = (roation_damp_velocity - stiffness * drift) * decay;
        Object.WorldRotation = Turn.Look(direction + (off + drift) * decay, Vector3.UnitY);
    }
}

/// <summary>Lays markers along a curve, for whoever lays out a scene.</summary>
public class BezierPathDisplayer : Component
{
    public BezierPath path = null!;
    public SceneObject item = null!;
    /// <summary>The part of the curve between two markers.</summary>
    public float detail = .1f;

    readonly List<SceneObject> list = [];

    public void Print()
    {
        foreach (var marker in list.Where(marker => marker != null)) marker.DestroyNow();
        list.Clear();
        for (float factor = 0; detail > 0 && factor < 1; factor += detail)
        {
            var marker = item.Copy(Object, active: true);
            marker.Name = $"{list.Count}";
            marker.Scale = Vector3.One;
            marker.WorldPosition = path.GetPosition(factor);
            list.Add(marker);
        }
    }

    public void ClearNullItem()
    {
        list.RemoveAll(marker => marker == null);
        foreach (var (index, marker) in list.Index()) marker.Name = $"{index}";
    }
}

/// <summary>A uniform Catmull-Rom spline through the places of objects.</summary>
public class Vector2CatmullRom : Component
{
    public SceneObject[] point = [];

    /// <summary>On the stretch from one point to the next.</summary>
    public Vector3 GetPosition(int segment, float u) =>
        interpolatedPosition(At(segment - 1), At(segment), At(segment + 1), At(segment + 2), u);

    public static Vector3 interpolatedPosition(Vector3 P0, Vector3 P1, Vector3 P2, Vector3 P3, float u)
    {
        float square = u * u, cube = square * u;
        return P0 * (-.5f * cube + square - .5f * u) + P1 * (1.5f * cube - 2.5f * square + 1)
            + P2 * (-1.5f * cube + 2 * square + .5f * u) + P3 * (.5f * cube - .5f * square);
    }

    Vector3 At(int index) => point[Math.Clamp(index, 0, point.Length - 1)].WorldPosition;
}
