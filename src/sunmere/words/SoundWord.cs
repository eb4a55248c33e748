using System.Buffers.Binary;
using System.Runtime.InteropServices;
using Engine;

namespace Sunmere;

/// <summary>"./play sound NAME ...": writes sounds to out/NAME.wav, to listen to what a recipe gives.</summary>
static class SoundWord
{
    [Word("sound", "NAME ...", "writes sounds to out/NAME.wav")]
    static int Run(Arguments arguments)
    {
        var names = arguments.Names;
        World.Reset();      // wakes the rooms of the engine, which know how to read a sound
        if (names.Count == 0) Console.Error.WriteLine($"Which sound? {Words.Typed("sound click_1 title")}");
        int missing = names.Count == 0 ? 1 : 0;
        foreach (var name in names)
        {
            var sound = Resources.Load<Sound>("sounds/" + name) ?? Resources.Load<Sound>("sounds/music/" + name);
            if (sound == null)
            {
                Console.Error.WriteLine($"No recipe in content/sounds is called {name}");
                missing++;
                continue;
            }
            var samples = sound.ToPcm();
            var file = Session.Output(name + ".wav");
            Write(file, samples);
            Console.WriteLine($"{file}  {Figures(samples)}");
        }
        return missing;
    }

    static string Figures(short[] samples)
    {
        var clip = new Samples(samples.Length / 2);
        for (int i = 0; i < clip.Length; i++) (clip.Left[i], clip.Right[i]) = (samples[2 * i] / 32768f, samples[2 * i + 1] / 32768f);
        return $"{clip.Seconds:0.00} s, peak {20 * Math.Log10(clip.Peak):0.0} dB, "
            + $"loudest 0.4 s {Loudness.Momentary(clip):0.0} LUFS, whole {Loudness.Integrated(clip):0.0} LUFS";
    }

    static void Write(string file, short[] samples)
    {
        var data = MemoryMarshal.AsBytes(samples.AsSpan());
        Span<byte> head = stackalloc byte[44];
        "RIFF"u8.CopyTo(head);
        "WAVEfmt "u8.CopyTo(head[8..]);
        "data"u8.CopyTo(head[36..]);
        // Plain samples, two sides, 48000 a second of 4 bytes, 16 bits each.
        foreach (var (at, value) in (ReadOnlySpan<(int, int)>)[(4, 36 + data.Length), (16, 16), (20, 1 | 2 << 16),
            (24, Samples.Rate), (28, 4 * Samples.Rate), (32, 4 | 16 << 16), (40, data.Length)])
            BinaryPrimitives.WriteInt32LittleEndian(head[at..], value);
        using var stream = File.Create(file);
        stream.Write(head);
        stream.Write(data);
    }
}
