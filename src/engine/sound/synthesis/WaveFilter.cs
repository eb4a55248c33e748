namespace Engine;

public enum FilterPass { Low, High, Band }

/// <summary>Two-pole state-variable filter; stays stable while its cutoff moves.</summary>
public struct WaveFilter(FilterPass kind, double q)
{
    double _g, _k, _a1, _a2, _a3, _s1, _s2;

    public void Tune(double hertz)
    {
        _g = Math.Tan(Math.PI * Math.Clamp(hertz, 10, 20000) / Samples.Rate);
        _k = 1 / q;
        _a1 = 1 / (1 + _g * (_g + _k));
        _a2 = _g * _a1;
        _a3 = _g * _a2;
    }

    public double Next(double x)
    {
        var v3 = x - _s2;
        var v1 = _a1 * _s1 + _a2 * v3;
        var v2 = _s2 + _a2 * _s1 + _a3 * v3;
        _s1 = 2 * v1 - _s1;
        _s2 = 2 * v2 - _s2;
        return kind switch
        {
            FilterPass.Low => v2,
            FilterPass.Band => _k * v1,
            _ => x - _k * v1 - v2,
        };
    }
}
