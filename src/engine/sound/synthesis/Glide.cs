namespace Engine;

/// <summary>A value that glides through points: "C5&gt;G5", "400&gt;2000@60&gt;900" (@ = milliseconds).</summary>
public sealed class Glide
{
    readonly List<(double Time, double Value)> _points = [];

    public bool Moves => _points.Count > 1;
    public double Start => _points[0].Value;

    /// <summary>Points without a time share the rest of the length (seconds) evenly.</summary>
    public static Glide Parse(string text, double length)
    {
        var curve = new Glide();
        var parts = text.Split('>');
        double last = 0;
        for (var i = 0; i < parts.Length; i++)
        {
            var at = parts[i].IndexOf('@');
            var value = Pitch.Hertz(at < 0 ? parts[i] : parts[i][..at]);
            var time = i == 0 ? 0 : at >= 0 ? Pitch.Number(parts[i][(at + 1)..]) / 1000 : last + (length - last) / (parts.Length - i);
            curve._points.Add((time, value));
            last = time;
        }
        return curve;
    }

    /// <summary>Glides by ratio, as the ear hears it.</summary>
    public double At(double time)
    {
        var i = 1;
        while (i < _points.Count && time >= _points[i].Time) i++;
        if (i >= _points.Count) return _points[^1].Value;
        var (a, b) = (_points[i - 1], _points[i]);
        return a.Value * Math.Pow(b.Value / a.Value, (time - a.Time) / (b.Time - a.Time));
    }
}
