namespace Engine;

/// <summary>A chord symbol such as "Am7", "Cmaj7", "G/B".</summary>
public sealed record Chord(string Name, int Root, int Bass, int[] Tones)
{
    // Semitones above the root.
    static readonly Dictionary<string, int[]> Kinds = new()
    {
        [""] = [0, 4, 7],
        ["m"] = [0, 3, 7],
        ["7"] = [0, 4, 7, 10],
        ["m7"] = [0, 3, 7, 10],
        ["maj7"] = [0, 4, 7, 11],
        ["6"] = [0, 4, 7, 9],
        ["m6"] = [0, 3, 7, 9],
        ["9"] = [0, 4, 7, 10, 2],
        ["m9"] = [0, 3, 7, 10, 2],
        ["maj9"] = [0, 4, 7, 11, 2],
        ["add9"] = [0, 4, 7, 2],
        ["69"] = [0, 4, 7, 9, 2],
        ["sus4"] = [0, 5, 7],
        ["sus2"] = [0, 2, 7],
        ["7sus4"] = [0, 5, 7, 10],
        ["9sus4"] = [0, 5, 7, 10, 2],
        ["dim"] = [0, 3, 6],
        ["dim7"] = [0, 3, 6, 9],
        ["m7b5"] = [0, 3, 6, 10],
    };

    public static Chord Parse(string text)
    {
        var slash = text.IndexOf('/');
        var body = slash < 0 ? text : text[..slash];
        var i = 0;
        var root = Pitch.ReadClass(body, ref i);
        if (!Kinds.TryGetValue(body[i..], out var steps)) throw new FormatException($"unknown chord {text}");
        var j = slash + 1;
        var bass = slash < 0 ? root : Pitch.ReadClass(text, ref j);
        return new Chord(text, root, bass, [.. steps.Select(s => (root + s) % 12)]);
    }

    /// <summary>Chord tones upwards from a fixed note: neighbours in a progression then move by small steps.</summary>
    public int[] Voicing(int from, int count)
    {
        // The bass plays the root, so rich chords leave it out; with a sixth or a fourth the fifth goes instead. No seconds remain.
        var fifth = (Root + 7) % 12;
        var sixth = Tones.Length > 3 && (Tones.Contains((Root + 9) % 12) || Tones.Contains((Root + 5) % 12));
        var tones = Tones.Length < 4 ? Tones : Tones.Where(t => sixth ? t != fifth && (t != Root || Tones.Length < 5) : t != Root).ToArray();
        var notes = new int[count];
        for (int n = 0, midi = from; n < count; midi++)
            if (tones.Contains(midi % 12)) notes[n++] = midi;
        return notes;
    }

    public int BassFrom(int low) => low + ((Bass - low) % 12 + 12) % 12;
}
