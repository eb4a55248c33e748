namespace Engine;

public sealed record SongVoice(string Name, string Instrument, Dictionary<string, string> Settings)
{
    public double Get(string key, double fallback) => Settings.TryGetValue(key, out var t) ? Pitch.Number(t) : fallback;
    public int Note(string key, string fallback) => Pitch.Midi(Settings.GetValueOrDefault(key, fallback));
}

/// <summary>A part of a piece: its chords and what each voice plays, bar by bar.</summary>
public sealed record SongSection(string Name, double Level, List<string> Chords, Dictionary<string, List<string>> Lines);

/// <summary>A piece of music as written in a song file.</summary>
public sealed class Song
{
    static readonly HashSet<string> VoiceKeys = ["level", "pan", "room", "oct", "low", "mid", "ring", "strum", "count", "loose"];

    public string Name { get; private init; } = "";
    public double Tempo { get; private set; } = 100;
    public int Key { get; private set; }
    public int Meter { get; private set; } = 4;
    public double Swing { get; private set; }
    public double Loose { get; private set; } = 7;
    public double Touch { get; private set; } = 9;
    public double RoomSeconds { get; private set; } = 1.3;
    /// <summary>Decibels added above 2 kHz.</summary>
    public double Air { get; private set; } = 3;
    public bool Loop { get; private set; } = true;
    public double Lufs { get; private set; } = -20;
    public List<SongVoice> Voices { get; } = [];
    public Dictionary<string, SongSection> Sections { get; } = [];
    public List<string> Form { get; private set; } = [];
    readonly Dictionary<string, List<string>> _patterns = [];
    readonly HashSet<string> _files = [];

    /// <summary>The lines it was read from, those of its model included.</summary>
    public string Source { get; private set; } = "";

    public int Bars => Form.Sum(name => Sections[name].Chords.Count);

    /// <summary>A piece that does not loop keeps the ring of its last bar.</summary>
    public double Seconds => Bars * Meter * 60 / Tempo + (Loop ? 0 : RoomSeconds);

    public static Song Read(string file)
    {
        var song = new Song { Name = Path.GetFileNameWithoutExtension(file) };
        song.Take(file);
        if (song.Form.Count == 0) throw new FormatException($"{Path.GetFileName(file)}: no form");
        return song;
    }

    void Take(string file)
    {
        if (!_files.Add(file)) throw new FormatException("it is like itself");
        var text = File.ReadAllText(file);
        Source += text;
        SongSection? section = null;
        var fresh = new HashSet<string>();
        foreach (var (number, raw) in RecipeText.Lines(text))
        {
            var line = raw.Trim();
            try
            {
                if (line[0] == '[')
                {
                    section = Open(line);
                    fresh.Clear();
                    continue;
                }
                var cut = line.IndexOf(' ');
                var (word, rest) = cut < 0 ? (line, "") : (line[..cut], line[cut..].Trim());
                if (section is null || word == "form") Head(word, rest, file);
                else Line(section, word, rest, fresh);
            }
            catch (Exception e) when (e is FormatException or ArgumentException or KeyNotFoundException)
            {
                throw new FormatException($"{Path.GetFileName(file)}({number}): {e.Message}: {line}", e);
            }
        }
        _files.Remove(file);        // two of its models may be like this one
    }

    void Head(string word, string rest, string file)
    {
        var words = rest.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        switch (word)
        {
            case "like": Take(Model(rest, file)); break;
            case "tempo": Tempo = Pitch.Number(rest); break;
            case "key": { int i = 0; Key = Pitch.ReadClass(rest, ref i); break; }
            case "meter": Meter = int.Parse(rest); break;
            case "swing": Swing = Pitch.Number(rest) / 100; break;
            case "human": (Loose, Touch) = (Pitch.Number(words[0]), Pitch.Number(words[1])); break;
            case "room": RoomSeconds = Pitch.Number(rest); break;
            case "air": Air = Pitch.Number(rest); break;
            case "lufs": Lufs = Pitch.Number(rest); break;
            case "end": Loop = rest == "loop" || (rest == "ring" ? false : throw new FormatException("end is loop or ring")); break;
            case "form": Form = [.. words]; break;
            case "pat": _patterns[words[0]] = Split(rest[words[0].Length..]); break;
            case "voice":
                var voice = new SongVoice(words[0], words[1], []);
                for (var i = 2; i + 1 < words.Length; i += 2)
                    voice.Settings[VoiceKeys.Contains(words[i]) ? words[i] : throw new FormatException($"unknown setting {words[i]}")] = words[i + 1];
                Voices.RemoveAll(v => v.Name == voice.Name);
                Voices.Add(voice);
                break;
            default: throw new FormatException($"unknown word {word}");
        }
    }

    /// <summary>The piece of this name beside the file; for one that a host offers also the game's own, even that whose place it takes.</summary>
    static string Model(string name, string file)
    {
        string beside = Path.Combine(Path.GetDirectoryName(file)!, name + ".song");
        return beside != file && File.Exists(beside) ? beside : Path.Combine(Resources.Root, "sounds", "music", name + ".song");
    }

    /// <summary>"[A]", "[A2 = A]" (starts as a copy), "[A3 = A] -2" (in dB).</summary>
    SongSection Open(string line)
    {
        var end = line.IndexOf(']');
        var names = line[1..end].Split('=', StringSplitOptions.TrimEntries);
        var level = line[(end + 1)..].Trim() is { Length: > 0 } db ? Pitch.Number(db) : 0;
        var section = new SongSection(names[0], level, [], []);
        if (names.Length > 1)
        {
            var model = Sections[names[1]];
            section.Chords.AddRange(model.Chords);
            foreach (var (voice, bars) in model.Lines) section.Lines[voice] = [.. bars];
        }
        return Sections[section.Name] = section;
    }

    /// <summary>The first line of a voice replaces what was copied, further lines go on.</summary>
    void Line(SongSection section, string word, string rest, HashSet<string> fresh)
    {
        var bars = Split(rest);
        if (word == "chords")
        {
            if (fresh.Add(word)) section.Chords.Clear();
            section.Chords.AddRange(bars);
            return;
        }
        if (Voices.All(v => v.Name != word)) throw new FormatException($"unknown voice {word}");
        if (rest == "off")
        {
            section.Lines.Remove(word);
            return;
        }
        if (fresh.Add(word)) section.Lines[word] = [];
        section.Lines[word].AddRange(bars);
    }

    List<string> Split(string text)
    {
        var bars = new List<string>();
        foreach (var part in text.Split('|', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            if (part == "%") bars.Add(bars[^1]);
            else if (_patterns.TryGetValue(part, out var pattern)) bars.AddRange(pattern);
            else bars.Add(part);
        }
        return bars;
    }
}
