namespace Engine;

/// <summary>Something wrong in a content file, in a sentence for whoever wrote it.</summary>
public sealed record Fault(string File, int Line, string Path, string Text)
{
    public override string ToString() => $"{File}:{Line}: {(Path == "" ? "" : Path + ": ")}{Text}";

    /// <summary>" (did you mean 'x'?)" when a known name is close, else nothing.</summary>
    public static string Near(string name, IEnumerable<string> known)
    {
        var (best, distance) = ("", int.MaxValue);
        foreach (var one in known)
            if (Distance(name.ToLowerInvariant(), one.ToLowerInvariant()) is var d && d < distance) (best, distance) = (one, d);
        return distance <= Math.Max(2, name.Length / 3) ? $" (did you mean '{best}'?)" : "";
    }

    // How many letters must be changed, added or taken away.
    static int Distance(string a, string b)
    {
        var row = Enumerable.Range(0, b.Length + 1).ToArray();
        for (int i = 1; i <= a.Length; i++)
        {
            int corner = row[0];
            row[0] = i;
            for (int k = 1; k <= b.Length; k++)
                (corner, row[k]) = (row[k], Math.Min(Math.Min(row[k], row[k - 1]) + 1, corner + (a[i - 1] == b[k - 1] ? 0 : 1)));
        }
        return row[b.Length];
    }
}
