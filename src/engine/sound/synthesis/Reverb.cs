namespace Engine;

/// <summary>Warm room: eight delay lines that feed each other and lose their highs.</summary>
public sealed class Reverb
{
    static readonly int[] Sizes = [1123, 1327, 1499, 1709, 1913, 2141, 2339, 2557];
    readonly float[][] _lines = new float[8][];
    readonly int[] _at = new int[8];
    readonly float[] _soft = new float[8];
    readonly float[] _gain = new float[8];
    readonly float _damp;

    public Reverb(double seconds, double size = 1, double cutoff = 3800)
    {
        for (var i = 0; i < 8; i++)
        {
            _lines[i] = new float[(int)(Sizes[i] * size)];
            _gain[i] = (float)Math.Pow(10, -3.0 * _lines[i].Length / (seconds * Samples.Rate));
        }
        _damp = (float)(1 - Math.Exp(-2 * Math.PI * cutoff / Samples.Rate));
    }

    public void Next(float input, out float left, out float right)
    {
        Span<float> x = stackalloc float[8];
        var sum = 0f;
        for (var i = 0; i < 8; i++)
        {
            _soft[i] += _damp * (_lines[i][_at[i]] - _soft[i]);
            x[i] = _soft[i] * _gain[i];
            sum += x[i];
        }
        left = x[0] - x[2] + x[4] - x[6];
        right = x[1] - x[3] + x[5] - x[7];
        sum *= 0.25f;
        for (var i = 0; i < 8; i++)
        {
            var line = _lines[i];
            line[_at[i]] = input * ((i & 1) == 0 ? 0.5f : -0.5f) + x[i] - sum;
            if (++_at[i] == line.Length) _at[i] = 0;
        }
    }
}
