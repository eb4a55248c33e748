namespace Engine;

/// <summary>Small fast noise source with a fixed seed, so that every build sounds the same.</summary>
public struct WhiteNoise(int seed)
{
    uint _state = (uint)seed * 2654435761u + 12345u | 1u;

    /// <summary>-1 to 1.</summary>
    public double Next()
    {
        _state ^= _state << 13;
        _state ^= _state >> 17;
        _state ^= _state << 5;
        return _state / 2147483648.0 - 1;
    }
}
