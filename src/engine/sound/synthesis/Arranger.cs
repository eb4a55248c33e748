namespace Engine;

/// <summary>One note of a piece. Beat counts from the start; delay (seconds) is the strum and the human touch.</summary>
public readonly record struct SongNote(int Voice, int Midi, double Beat, double Beats, double Velocity, double Delay, char Sign);

/// <summary>Turns the written bars of a song into timed notes.</summary>
public sealed class Arranger
{
    readonly Song _song;
    readonly Random _random = new(7);
    public List<SongNote> Notes { get; } = [];
    /// <summary>The chords of each bar.</summary>
    public List<Chord[]> Bars { get; } = [];

    public Arranger(Song song)
    {
        _song = song;
        var levels = new List<double>();
        foreach (var name in song.Form)
            foreach (var chords in song.Sections[name].Chords)
            {
                Bars.Add([.. chords.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Chord.Parse)]);
                levels.Add(song.Sections[name].Level);
            }
        for (var v = 0; v < song.Voices.Count; v++)
        {
            var bar = 0;
            foreach (var name in song.Form)
            {
                var section = song.Sections[name];
                if (section.Lines.TryGetValue(song.Voices[v].Name, out var lines))
                {
                    if (section.Chords.Count % lines.Count != 0)
                        throw new FormatException($"{song.Name} [{name}] {song.Voices[v].Name}: {lines.Count} bars for {section.Chords.Count}");
                    for (var i = 0; i < section.Chords.Count; i++)
                        Bar(v, bar + i, lines[i % lines.Count], levels[bar + i]);
                }
                bar += section.Chords.Count;
            }
        }
    }

    public Chord ChordAt(double beat)
    {
        var bar = (int)Math.Floor(beat / _song.Meter + 1e-9) % Bars.Count;
        var chords = Bars[bar];
        var part = beat / _song.Meter - Math.Floor(beat / _song.Meter + 1e-9);
        return chords[Math.Clamp((int)(part * chords.Length + 1e-6), 0, chords.Length - 1)];
    }

    /// <summary>Where the next different chord begins; fingers leave the strings there.</summary>
    double ChordEnd(double beat)
    {
        var name = ChordAt(beat).Name;
        var end = Math.Floor(beat * 2 + 1e-9) / 2;
        while (end < beat + 8 && ChordAt(end).Name == name) end += 0.5;
        return end;
    }

    /// <summary>Splits a bar into steps; a step is a sign, a bracket of signs, "-" (hold) or "." (rest). "~" rolls a note.</summary>
    static List<string> Steps(string text)
    {
        var steps = new List<string>();
        var current = "";
        var open = false;
        for (var i = 0; i < text.Length; i++)
        {
            var c = text[i];
            if (c == ' ') continue;
            current += c;
            if (c == '(') open = true;
            if (c == ')') open = false;
            var flat = c == 'b' && i + 1 < text.Length && char.IsDigit(text[i + 1]);
            var prefix = c is '^' or '_' or '#' || flat || open;
            if (c is '\'' or ',' or '~' && !open && steps.Count > 0)
            {
                steps[^1] += c;
                current = "";
            }
            else if (!prefix)
            {
                steps.Add(current);
                current = "";
            }
        }
        return steps;
    }

    void Bar(int v, int bar, string text, double level)
    {
        var steps = Steps(text);
        var size = (double)_song.Meter / steps.Count;
        for (var i = 0; i < steps.Count; i++)
        {
            if (steps[i] is "." or "-")
            {
                // A hold at the start of a bar goes on from the bar before.
                if (i == 0 && steps[0] == "-") Extend(v, bar, steps, size);
                continue;
            }
            var hold = 1;
            while (i + hold < steps.Count && steps[i + hold] == "-") hold++;
            var at = bar * _song.Meter + i * size;
            if (steps[i][^1] == '~') Roll(v, steps[i][..^1], at, hold * size, level);
            else Held(v, steps[i], at, hold * size, level);
        }
    }

    /// <summary>A chord or bass sign held over a change is played again with the new chord.</summary>
    void Held(int v, string step, double beat, double beats, double level)
    {
        var end = ChordEnd(beat);
        if (step.Any(char.IsDigit) || end >= beat + beats - 0.01 || !Instruments.All.ContainsKey(_song.Voices[v].Instrument))
        {
            Play(v, step, beat, beats, level);
            return;
        }
        Play(v, step, beat, end - beat, level);
        Held(v, step, end, beat + beats - end, level);
    }

    /// <summary>Mallets hold a note by soft quick strokes that swell and sink.</summary>
    void Roll(int v, string step, double beat, double beats, double level)
    {
        var strokes = Math.Max(2, (int)Math.Round(beats * 60 / _song.Tempo / 0.082));
        for (var n = 0; n < strokes; n++)
        {
            var swell = n == 0 ? 0 : -9 + 3 * Math.Sin(Math.PI * n / strokes);
            Play(v, step, beat + n * beats / strokes, beats / strokes, level + swell);
        }
    }

    void Extend(int v, int bar, List<string> steps, double size)
    {
        var hold = steps.TakeWhile(s => s == "-").Count() * size;
        var end = bar * _song.Meter;
        for (var n = Notes.Count - 1; n >= 0 && Notes[n].Voice == v; n--)
            if (Math.Abs(Notes[n].Beat + Notes[n].Beats - end) < 1e-6) Notes[n] = Notes[n] with { Beats = Notes[n].Beats + hold };
    }

    void Play(int v, string step, double beat, double beats, double level)
    {
        var voice = _song.Voices[v];
        var velocity = 0.66 + Accent(beat) + Gauss() * _song.Touch / 100;
        if (step.Contains('^')) velocity += 0.16;
        if (step.Contains('_')) velocity -= 0.2;
        var delay = Gauss() * _song.Loose / 1000 * voice.Get("loose", 1);
        var part = beat - Math.Floor(beat);
        if (Math.Abs(part - 0.5) < 0.001) delay += _song.Swing * 0.5 * 60 / _song.Tempo;
        var gain = Math.Pow(10, level / 20);
        var signs = step.Trim('(', ')', '^', '_').Replace("(", "").Replace(")", "");

        void Add(int midi, double soft, double wait, char sign, double length) =>
            Notes.Add(new SongNote(v, midi, beat, length, Math.Clamp(velocity * soft, 0.12, 1) * gain, delay + wait, sign));

        var ring = Math.Max(beats, voice.Get("ring", 0));
        var chord = ChordAt(beat);
        var chordRing = Math.Min(ring, Math.Max(beats, ChordEnd(beat) - beat));
        if (!Instruments.All.ContainsKey(voice.Instrument))
        {
            foreach (var c in signs) Add(0, char.IsUpper(c) ? 1.25 : c == 'i' ? 0.5 : 1, 0, char.ToLowerInvariant(c), beats);
            return;
        }
        var strum = voice.Get("strum", 0) / 1000;
        var mid = chord.Voicing(voice.Note("mid", "C4"), 6);
        var low = chord.BassFrom(voice.Note("low", "A1"));
        var count = (int)voice.Get("count", 4);
        for (var i = 0; i < signs.Length; i++)
        {
            var c = signs[i];
            if (c is '#' || (c == 'b' && i + 1 < signs.Length && char.IsDigit(signs[i + 1])) || c is '\'' or ',') continue;
            if (char.IsDigit(c)) Add(Degree(signs, i, (int)voice.Get("oct", 5)), 1, 0, c, ring);
            else if (c is >= 'a' and <= 'f') Add(mid[c - 'a'], 0.92, 0, c, chordRing);
            else if (c is 'x' or 'D' or 'k')
                for (var n = 0; n < count; n++)
                    Add(mid[n], c == 'k' ? 0.5 : 0.85 + 0.04 * n, n * strum, c, c == 'k' ? 0.06 : chordRing);
            else if (c == 'U')
                for (var n = count - 1; n >= Math.Max(0, count - 3); n--) Add(mid[n], 0.68, (count - 1 - n) * strum * 0.8, c, chordRing);
            else
                Add(c switch
                {
                    'r' => low,
                    'o' => low + 12,
                    'q' => HeldTone(chord, low, 7, 6, 8),
                    't' => HeldTone(chord, low, 4, 3, 5),
                    'n' => Approach(beat + beats, low, voice),
                    _ => throw new FormatException($"{_song.Name}: unknown sign {c} in {step}"),
                }, 0.95, 0, c, chordRing);
        }
    }

    /// <summary>The chord tone nearest to a wished step above the bass.</summary>
    static int HeldTone(Chord chord, int low, params int[] wishes)
    {
        foreach (var w in wishes)
            if (chord.Tones.Contains((low + w) % 12)) return low + w;
        return low + 12;
    }

    /// <summary>A scale step beside the next root, on the side of the present one.</summary>
    int Approach(double beat, int low, SongVoice voice)
    {
        var next = ChordAt(beat).BassFrom(voice.Note("low", "A1"));
        var side = next >= low ? -1 : 1;
        for (var d = 1; d <= 2; d++)
            if (Pitch.Major.Contains((next + side * d - _song.Key + 24) % 12)) return next + side * d;
        return next + side;
    }

    int Degree(string signs, int i, int octave)
    {
        var degree = signs[i] - '1';
        var midi = _song.Key + 12 * (octave + 1) + Pitch.Major[degree % 7] + 12 * (degree / 7);
        if (i > 0 && signs[i - 1] == '#') midi++;
        if (i > 0 && signs[i - 1] == 'b') midi--;
        for (var j = i + 1; j < signs.Length && signs[j] is '\'' or ','; j++) midi += signs[j] == '\'' ? 12 : -12;
        return midi;
    }

    double Accent(double beat)
    {
        var inBar = beat % _song.Meter;
        // Each phrase of four bars swells a little towards its third.
        var phrase = 0.04 * Math.Sin(Math.PI * (beat / _song.Meter % 4) / 4);
        return phrase + (inBar < 0.01 ? 0.07 : Math.Abs(inBar - 2) < 0.01 && _song.Meter == 4 ? 0.03 : inBar % 1 < 0.01 ? 0 : -0.05);
    }

    double Gauss() => (_random.NextDouble() + _random.NextDouble() + _random.NextDouble() - 1.5) * 1.2;
}
