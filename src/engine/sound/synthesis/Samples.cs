using System.Numerics;

namespace Engine;

/// <summary>Stereo audio at 48 kHz while it is being made: one float per sample and side.</summary>
public sealed class Samples(float[] left, float[] right)
{
    public const int Rate = 48000;

    public Samples(int length) : this(new float[length], new float[length]) { }

    public float[] Left { get; private set; } = left;
    public float[] Right { get; private set; } = right;
    public int Length => Left.Length;
    public double Seconds => (double)Length / Rate;

    public float Peak => Math.Max(PeakOf(Left), PeakOf(Right));

    public void Scale(float gain)
    {
        for (var i = 0; i < Left.Length; i++)
        {
            Left[i] *= gain;
            Right[i] *= gain;
        }
    }

    /// <summary>A loop of the given length: what rings past its end is heard at its start.</summary>
    public Samples Fold(int length)
    {
        var loop = new Samples(length);
        for (var at = 0; at < Length; at += length)
        {
            var n = Math.Min(length, Length - at);
            Add(loop.Left, 0, Left.AsSpan(at, n), 1);
            Add(loop.Right, 0, Right.AsSpan(at, n), 1);
        }
        return loop;
    }

    /// <summary>Cuts the silent end and fades the last samples out.</summary>
    public void TrimEnd(double floorDb, int fade)
    {
        float floor = Peak * (float)Math.Pow(10, floorDb / 20);
        int end = Length;
        while (end > 1 && Math.Abs(Left[end - 1]) < floor && Math.Abs(Right[end - 1]) < floor) end--;
        Cut(Math.Min(Length, end + fade), fade);
    }

    public void Cut(int end, int fade)
    {
        (Left, Right) = (Left[..end], Right[..end]);
        fade = Math.Min(fade, end);
        for (int i = 0; i < fade; i++)
        {
            Left[end - 1 - i] *= (float)i / fade;
            Right[end - 1 - i] *= (float)i / fade;
        }
    }

    /// <summary>Interleaved 16-bit samples, with a little noise that hides the steps of quiet ends.</summary>
    public short[] ToPcm()
    {
        var pcm = new short[Length * 2];
        var noise = new WhiteNoise(5);
        for (int i = 0; i < Length; i++) (pcm[2 * i], pcm[2 * i + 1]) = (Step(Left[i]), Step(Right[i]));
        return pcm;

        short Step(float x) => x == 0 ? (short)0 : (short)Math.Clamp(Math.Round(x * 32767 + noise.Next() * 0.5), -32768, 32767);
    }

    /// <summary>Adds gain * source to target, from a position on; what lies outside is dropped.</summary>
    public static void Add(float[] target, int at, ReadOnlySpan<float> source, float gain)
    {
        if (at < 0)
        {
            if (-at >= source.Length) return;
            source = source[-at..];
            at = 0;
        }
        var n = Math.Min(source.Length, target.Length - at);
        if (n <= 0 || gain == 0) return;
        var to = target.AsSpan(at, n);
        var i = 0;
        var g = new Vector<float>(gain);
        for (; i <= n - Vector<float>.Count; i += Vector<float>.Count)
        {
            var slot = to[i..];
            (new Vector<float>(slot) + new Vector<float>(source[i..]) * g).CopyTo(slot);
        }
        for (; i < n; i++) to[i] += source[i] * gain;
    }

    static float PeakOf(float[] data)
    {
        var peak = 0f;
        foreach (var x in data) peak = Math.Max(peak, Math.Abs(x));
        return peak;
    }
}
