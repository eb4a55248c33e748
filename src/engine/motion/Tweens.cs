using System.Numerics;

namespace Engine;

[Flags]
public enum Axes { X = 1, Y = 2, Z = 4, All = 7 }

/// <summary>
/// Starts tweens from code: <c>crate.MoveTo(shelf, .4f).Eased(Ease.OutBack).OnFinished(Open)</c>. Each starts from the value it
/// finds when its delay is over and eases out (quad) unless told otherwise.
/// </summary>
public static class Tweens
{
    static readonly List<Tweener> All = [];

    internal static void Start() => World.On(Phase.Tweens, Run);
    internal static void Reset() => All.Clear();

    static void Run()
    {
        for (int i = 0, count = All.Count; i < count; i++)
        {
            var tween = All[i];
            if (tween.InSequence) continue;
            try { tween.Seek(tween.Clock += Time.Delta); }
            catch (Exception e)
            {
                Log.Error(e, tween.Target);
                tween.Kill();
            }
        }
        All.RemoveAll(static tween => tween.InSequence || !tween.Playing);
    }

    static T Listed<T>(T tween) where T : Tweener
    {
        All.Add(tween);
        return tween;
    }

    static Tweener From<T>(SceneObject? target, float seconds, Func<T> read, Action<T, float> show) =>
        Listed(new ValueTween(target, seconds, () =>
        {
            var from = read();
            return t => show(from, t);
        }));

    public static Sequence Sequence(SceneObject? owner = null) => Listed(new Sequence(owner));

    /// <summary>Calls after some seconds of game time.</summary>
    public static Tweener After(float seconds, Action call) => Number(0f, 1, seconds, static _ => { }).OnFinished(call);

    public static Tweener Number(float from, float to, float seconds, Action<float> set) => Number(() => from, set, to, seconds);

    public static Tweener Number(Func<float> get, Action<float> set, float to, float seconds) =>
        From(null, seconds, get, (from, t) => set(t == 1 ? to : from + (to - from) * t));

    /// <summary>Counts in whole numbers.</summary>
    public static Tweener Count(long from, long to, float seconds, Action<long> set) =>
        Number(0, 1, seconds, t => set(t == 1 ? to : from + (long)Math.Round((to - from) * (double)t)));

    /// <summary>To a place in the world; the other axes are left to whoever else moves them.</summary>
    public static Tweener MoveTo(this SceneObject o, Vector3 to, float seconds, Axes axes = Axes.All) =>
        From(o, seconds, () => o.WorldPosition, (from, t) => o.WorldPosition = Only(axes, Vector3.Lerp(from, to, t), o.WorldPosition));

    public static Tweener MoveLocalTo(this SceneObject o, Vector3 to, float seconds, Axes axes = Axes.All) =>
        From(o, seconds, () => o.Position, (from, t) => o.Position = Only(axes, Vector3.Lerp(from, to, t), o.Position));

    /// <summary>Evenly, at so many units a second.</summary>
    public static Tweener MoveLocalAtSpeed(this SceneObject o, Vector3 to, float speed, Axes axes = Axes.All) =>
        o.MoveLocalTo(to, Vector3.Distance(o.Position, Only(axes, to, o.Position)) / speed, axes).Eased(Ease.Linear);

    static Vector3 Only(Axes axes, Vector3 moved, Vector3 kept) =>
        new((axes & Axes.X) != 0 ? moved.X : kept.X, (axes & Axes.Y) != 0 ? moved.Y : kept.Y, (axes & Axes.Z) != 0 ? moved.Z : kept.Z);

    /// <summary>From where it stands in a smooth line through places in the world.</summary>
    public static Tweener MoveAlong(this SceneObject o, IReadOnlyList<Vector3> points, float seconds) =>
        From<Vector3[]>(o, seconds, () => points[0] == o.WorldPosition ? [.. points] : [o.WorldPosition, .. points],
            (path, t) => o.WorldPosition = Spline.At(path, t));

    /// <summary>The short way round, in the world.</summary>
    public static Tweener RotateTo(this SceneObject o, Quaternion to, float seconds) =>
        From(o, seconds, () => o.WorldRotation, (from, t) => o.WorldRotation = Quaternion.Slerp(from, to, t));

    public static Tweener RotateLocalTo(this SceneObject o, Vector3 angles, float seconds) =>
        From(o, seconds, () => o.Rotation, (from, t) => o.Rotation = Quaternion.Slerp(from, Turn.FromAngles(angles), t));

    /// <summary>Turns to face a point, staying upright.</summary>
    public static Tweener TurnTowards(this SceneObject o, Vector3 point, float seconds) =>
        From(o, seconds, () => (From: o.WorldRotation, Way: (point - o.WorldPosition) with { Y = 0 }), (turn, t) =>
            o.WorldRotation = turn.Way == Vector3.Zero ? turn.From : Quaternion.Slerp(turn.From, Turn.Look(turn.Way, Vector3.UnitY), t));

    public static Tweener ScaleTo(this SceneObject o, Vector3 to, float seconds) =>
        From(o, seconds, () => o.Scale, (from, t) => o.Scale = Vector3.Lerp(from, to, t));

    public static Tweener ScaleTo(this SceneObject o, float to, float seconds) => o.ScaleTo(new Vector3(to), seconds);

    /// <summary>Jumps to a scale now and returns to the present one.</summary>
    public static Tweener ScaleFrom(this SceneObject o, Vector3 from, float seconds)
    {
        var back = o.ScaleTo(o.Scale, seconds);
        o.Scale = from;
        return back;
    }

    /// <summary>Swings out by <paramref name="punch"/> and dies away exactly where it began.</summary>
    /// <param name="vibrato">Swings a second; there are at least two in all.</param>
    /// <param name="elasticity">0 to 1: how far it swings to the other side.</param>
    public static Tweener PunchScale(this SceneObject o, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
        From(o, seconds, () => o.Scale, (from, t) => o.Scale = from + punch * Swing(t, vibrato * seconds, elasticity)).Eased(Ease.Linear);

    public static Tweener PunchPosition(this SceneObject o, Vector3 punch, float seconds, int vibrato = 10, float elasticity = 1) =>
        From(o, seconds, () => o.Position, (from, t) => o.Position = from + punch * Swing(t, vibrato * seconds, elasticity)).Eased(Ease.Linear);

    static float Swing(float t, float wanted, float elasticity)
    {
        int swings = Math.Max(2, (int)wanted), n = Math.Min((int)(t * swings), swings - 1);
        return t >= 1 ? 0 : float.Lerp(Turning(n), Turning(n + 1), Ease.OutQuad.At(t * swings - n));

        float Turning(int i) => i == 0 || i == swings ? 0 : (1 - (i - 1f) / swings) * (i % 2 == 1 ? 1 : -elasticity);
    }

    public static Tweener FadeTo(this Widget widget, float alpha, float seconds) =>
        Number(() => widget.Alpha, value => widget.Alpha = value, alpha, seconds).For(widget.Object);

    public static bool IsTweening(this SceneObject o) => Of(o).Count > 0;
    public static void KillTweens(this SceneObject o) => Of(o).ForEach(static tween => tween.Kill());
    public static void CompleteTweens(this SceneObject o) => Of(o).ForEach(static tween => tween.Complete());

    static List<Tweener> Of(SceneObject o) => All.FindAll(tween => tween.Playing && !tween.InSequence && o.Equals(tween.Target));
}

public static class Spline
{
    /// <summary>The place at 0 to 1 on a smooth line through the points; every stretch between two takes the same share.</summary>
    public static Vector3 At(ReadOnlySpan<Vector3> points, float t)
    {
        if (points.Length == 1) return points[0];
        int last = points.Length - 1, i = Math.Clamp((int)(t * last), 0, last - 1);
        float u = t * last - i;
        var (b, c) = (points[i], points[i + 1]);
        var (a, d) = (i > 0 ? points[i - 1] : 2 * b - c, i + 1 < last ? points[i + 2] : 2 * c - b);
        return b + .5f * u * (c - a + u * (2 * a - 5 * b + 4 * c - d + u * (3 * (b - c) + d - a)));
    }
}
