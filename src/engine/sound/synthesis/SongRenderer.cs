namespace Engine;

/// <summary>Plays the notes of a song into one clip. Each different note is synthesised once and reused.</summary>
public sealed class SongRenderer(IReadOnlyDictionary<string, SoundRecipe> kit)
{
    readonly Dictionary<(string, int, int, int, int), float[]> _notes = [];
    readonly Dictionary<(string, int), Samples> _hits = [];

    /// <summary>Takes about a second of one processor, and up to 235 MB while it works.</summary>
    public Samples Render(Song song)
    {
        var notes = new Arranger(song);
        var (clip, length) = Mix(song, notes, notes.Notes);
        return Finish(song, clip, length);
    }

    /// <summary>Plays notes with room, at their raw level. The clip goes on past the length while the last notes ring.</summary>
    public (Samples Clip, int Length) Mix(Song song, Arranger notes, IEnumerable<SongNote> chosen)
    {
        var beat = 60 / song.Tempo;
        var length = (int)Math.Round(notes.Bars.Count * song.Meter * beat * Samples.Rate);
        var tail = (int)((song.RoomSeconds + 2.5) * Samples.Rate);
        var dry = new Samples(length + tail);
        var send = new float[length + tail];
        var (count, last) = (0, -1);
        foreach (var note in chosen)
        {
            // Notes come voice by voice; what the last one used can go.
            if (note.Voice != last) _notes.Clear();
            last = note.Voice;
            var voice = song.Voices[note.Voice];
            // The first notes never come early: a piece must not start inside an attack.
            var at = Math.Max(0, (int)((note.Beat * beat + note.Delay) * Samples.Rate));
            var pan = (voice.Get("pan", 0) / 100 + 1) * Math.PI / 4;
            var gain = Mastering.Gain(voice.Get("level", 0));
            var (left, right) = ((float)(gain * Math.Cos(pan)), (float)(gain * Math.Sin(pan)));
            var room = (float)(gain * voice.Get("room", 20) / 100);
            count++;
            if (Instruments.All.TryGetValue(voice.Instrument, out var instrument))
            {
                var level = note.Velocity;
                var (l, r) = Sound(voice.Instrument, instrument, note, beat, count, ref level);
                Samples.Add(dry.Left, at, l, left * (float)level);
                Samples.Add(dry.Right, at, r, right * (float)level);
                Samples.Add(send, at, l, room * (float)level);
            }
            else
            {
                var hit = Hit(voice.Instrument + (note.Sign == 'o' ? "_o" : ""), count % 3);
                var level = (float)(note.Velocity * note.Velocity * 2);
                Samples.Add(dry.Left, at, hit.Left, left * level);
                Samples.Add(dry.Right, at, hit.Right, right * level);
                Samples.Add(send, at, hit.Left, room * level);
            }
        }
        AddRoom(dry, send, song.RoomSeconds);
        return (dry, length);
    }

    /// <summary>Velocity is split into a few steps of colour and a fine level.</summary>
    (float[] Left, float[] Right) Sound(string name, IInstrument instrument, SongNote note, double beat, int count, ref double level)
    {
        var colour = Math.Clamp((int)Math.Round(note.Velocity * 5), 1, 5);
        level = note.Velocity / (colour / 5.0);
        var length = Math.Max(1, (int)Math.Ceiling(note.Beats * beat * 8 - 0.01)); // eighths of a second
        if (instrument is HeldTone { Detune: > 0 })
            return (Get(1), Get(2));
        var mono = Get(count % 2);
        return (mono, mono);

        float[] Get(int seed)
        {
            var key = (name, note.Midi, colour, length, seed);
            if (!_notes.TryGetValue(key, out var data))
                _notes[key] = data =
                    Instruments.Play(name, Pitch.Frequency(note.Midi), colour / 5.0, Math.Min(note.Beats * beat, length / 8.0), seed * 77 + note.Midi);
            return data;
        }
    }

    Samples Hit(string name, int variant)
    {
        if (_hits.TryGetValue((name, variant), out var clip)) return clip;
        if (!kit.TryGetValue(name, out var recipe)) throw new FormatException($"no instrument {name}");
        var settings = new Dictionary<string, string>(recipe.Settings) { ["seed"] = (variant + 1).ToString(), ["room"] = "0" };
        clip = SoundRenderer.Render(recipe with { Settings = settings });
        clip.Scale(Mastering.Gain(Instruments.NoteLoudness - SoundRecipe.Kinds["kit"]));
        return _hits[(name, variant)] = clip;
    }

    static void AddRoom(Samples dry, float[] send, double seconds)
    {
        var room = new Reverb(seconds);
        var low = new WaveFilter(FilterPass.High, 0.7);
        low.Tune(180); // keeps the bass out of the room
        for (var i = 0; i < send.Length; i++)
        {
            room.Next((float)low.Next(send[i]), out var l, out var r);
            dry.Left[i] += l;
            dry.Right[i] += r;
        }
    }

    static Samples Finish(Song song, Samples dry, int length)
    {
        var clip = dry;
        if (song.Loop) clip = dry.Fold(length);
        else clip.Cut((int)(song.Seconds * Samples.Rate), Samples.Rate / 4);
        Mastering.Air(clip, song.Air);
        clip.Scale(Mastering.Gain(song.Lufs - Loudness.Integrated(clip)));
        Mastering.Compress(clip, -21, song.Loop);
        clip.Scale(Mastering.Gain(song.Lufs - Loudness.Integrated(clip)));
        Mastering.Ceiling(clip);
        return clip;
    }
}
