using System.Numerics;

namespace Engine;

/// <summary>
/// What animators and clip players share: they mix clips onto the objects below them, after the tweens and before the late hooks.
/// A joint rests as it stood when a clip first named it; one that is missing is skipped.
/// </summary>
public abstract class Poser : Component
{
    /// <summary>Two in one figure move as one: BODY takes MATE_BODY along.</summary>
    const string Mate = "MATE_";

    static readonly List<Poser> All = [];

    readonly Dictionary<string, Joint> _joints = [];
    readonly Dictionary<Clip, Joint?[]> _bound = [];
    bool _listed;

    internal static void Install() => World.On(Phase.Animation, RunAll);
    internal static void ForgetAll() => All.Clear();

    static void RunAll()
    {
        for (int i = 0, count = All.Count; i < count; i++)
            if (All[i].Running) Guard.Run(All[i], static poser => poser.Advance(Time.Delta));
        All.RemoveAll(static poser => !(poser._listed = poser.Running));
    }

    /// <summary>Moves on by some seconds now; 0 shows the present pose.</summary>
    public abstract void Advance(float seconds);

    protected override void OnEnable()
    {
        if (!_listed) All.Add(this);
        _listed = true;
    }

    protected internal override void OnChildrenChanged() => FindJoints();

    /// <summary>Looks for the joints anew: for a model that was exchanged further down than the object's own children.</summary>
    public void FindJoints() => _bound.Clear();

    private protected void Mix(Clip clip, double seconds, bool loop, float weight)
    {
        if (weight <= 0) return;
        if (!_bound.TryGetValue(clip, out var joints)) _bound[clip] = joints = Bind(clip);
        for (int i = 0; i < joints.Length; i++) joints[i]?.Add(clip.Tracks[i].Channel, clip.Sample(clip.Tracks[i], seconds, loop), weight);
    }

    /// <summary>Gives the joints what was mixed; those that nothing moves any more go back to rest.</summary>
    private protected void Pose()
    {
        foreach (var joint in _joints.Values)
        {
            if (joint.Object == null) _bound.Clear();
            else joint.Apply();
        }
        if (_bound.Count > 0) return;
        foreach (var (name, joint) in _joints) if (joint.Object == null) _joints.Remove(name);
    }

    Joint?[] Bind(Clip clip) => [.. clip.Tracks.Select(track => JointNamed(track.Joint))];

    Joint? JointNamed(string name)
    {
        if (_joints.TryGetValue(name, out var known) && known.Object != null) return known;
        var found = name == "." ? Object : name.Contains('/') ? Object.Find(name) : Object.FindDeep(name);
        return found == null ? null : _joints[name] = new(found, JointNamed(Mate + name));
    }

    sealed class Joint(SceneObject at, Joint? mate)
    {
        const int Turns = 7 << (int)Channel.Rx, Moves = 7 << (int)Channel.X, Scales = 7 << (int)Channel.Sx;

        readonly (Vector3 Position, Quaternion Rotation, Vector3 Scale) _rest = (at.Position, at.Rotation, at.Scale);
        // Distances from the rest pose, so that they can simply be added up.
        readonly float[] _offsets = new float[(int)Channel.Spin];
        int _mixed, _mixedBefore;

        public SceneObject Object => at;

        public void Add(Channel channel, float value, float weight)
        {
            if (channel == Channel.Spin) channel = Channel.Ry;
            _offsets[(int)channel] += weight * (channel >= Channel.Sx ? value - 1 : value);
            _mixed |= 1 << (int)channel;
            mate?.Add(channel, value, weight);
        }

        public void Apply()
        {
            int written = _mixed | _mixedBefore;
            (_mixedBefore, _mixed) = (_mixed, 0);
            if ((written & Turns) != 0) at.Rotation = _rest.Rotation * Turn.FromAngles(Three(Channel.Rx));
            if ((written & Moves) != 0) at.Position = _rest.Position + Vector3.Transform(Three(Channel.X) * _rest.Scale, _rest.Rotation);
            if ((written & Scales) != 0) at.Scale = _rest.Scale * (Vector3.One + Three(Channel.Sx));
            if ((written & 1 << (int)Channel.Alpha) != 0 && at.Get<Widget>() is { } widget) widget.Alpha = 1 + _offsets[(int)Channel.Alpha];
            if ((_mixedBefore & 1 << (int)Channel.Show) != 0) at.Active = _offsets[(int)Channel.Show] > -.5f;
            Array.Clear(_offsets);
        }

        Vector3 Three(Channel first) => new(_offsets.AsSpan((int)first));
    }
}
