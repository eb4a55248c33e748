using static Engine.MotionFiles;

namespace Engine;

enum Channel { Rx, Ry, Rz, X, Y, Z, Sx, Sy, Sz, Alpha, Show, Spin, Scale }

/// <summary>Key frames over the names of joints. A clip moves the joints it names, from their rest pose, and leaves the others.</summary>
public sealed class Clip
{
    internal sealed record Track(string Joint, Channel Channel, float[] Times, float[] Values);

    readonly List<(float Time, string Method, object?[] Argument)> _events = [];
    readonly bool _mirrored;
    internal readonly List<Track> Tracks = [];

    public string Name { get; }
    public float Length { get; }
    public bool Loop { get; }

    internal Clip(string[] head)
    {
        if (head is not [_, var name, var length, .. var flags] || flags.Except(["loop", "ui"]).Any() || Plain.Number(length) <= 0)
            throw new FormatException("write 'clip NAME seconds', then 'loop' or 'ui' where wanted");
        Name = name;
        Length = Plain.Number(length);
        Loop = flags.Contains("loop");
        _mirrored = !flags.Contains("ui");
    }

    internal void Read(string[] words)
    {
        if (words is ["event", var time, var method, .. var argument])
        {
            _events.Add((Plain.Number(time), method, [.. argument.Take(1).Select(Argument)]));
            return;
        }
        if (words is not [var joint, var name, _, ..]) throw new FormatException("write 'JOINT channel time:value ...'");
        var channel = (Channel)Plain.Read(name, typeof(Channel))!;
        var keys = words[2..].Select(key => Halves(key, ':')).ToArray();
        // Model files are written right-handed and mirrored into the world; their clips go with them.
        float sign = _mirrored && channel is Channel.X or Channel.Ry or Channel.Rz or Channel.Spin ? -1 : 1;
        float[] times = [.. keys.Select(key => Plain.Number(key.Item1))], values = [.. keys.Select(key => sign * Plain.Number(key.Item2))];
        if (!times.SequenceEqual(times.Order())) throw new FormatException("the times of the keys must rise");
        Channel[] channels = channel == Channel.Scale ? [Channel.Sx, Channel.Sy, Channel.Sz] : [channel];
        Tracks.AddRange(channels.Select(one => new Track(joint, one, times, values)));
    }

    static object? Argument(string word) => int.TryParse(word, out int number) ? number : bool.TryParse(word, out bool flag) ? flag : word;

    /// <summary>Eases in and out of every key; a loop closes by itself.</summary>
    internal float Sample(Track track, double seconds, bool loop)
    {
        var (times, values) = (track.Times, track.Values);
        if (track.Channel == Channel.Spin) return (float)(values[0] * seconds % 360);
        float time = (float)(loop ? seconds - Math.Floor(seconds / Length) * Length : Math.Min(seconds, Length));
        int n = times.Length, i = 0;
        while (i < n && times[i] <= time) i++;
        if (!Loop && (i == 0 || i == n)) return values[i == 0 ? 0 : n - 1];
        int a = (i + n - 1) % n, b = i % n;
        float from = times[a] - (i == 0 ? Length : 0), to = times[b] + (i == n ? Length : 0);
        float k = to > from && track.Channel != Channel.Show ? (time - from) / (to - from) : 0;
        return values[a] + (values[b] - values[a]) * (k * k * (3 - 2 * k));
    }

    /// <summary>Sends the object the events from one moment up to, not including, another.</summary>
    internal void SendEvents(SceneObject to, double from, double until, bool loop)
    {
        foreach (var (time, method, argument) in _events)
        {
            double next = loop ? time + Math.Max(0, Math.Ceiling((from - time) / Length)) * Length : Math.Min(time, Length - 1e-4f);
            if (next >= from && next < until) to.Send(method, argument);
        }
    }
}
