/// <summary>The WELL512 generator of Panneton, L'Ecuyer and Matsumoto.</summary>
public sealed class Well512
{
    readonly uint[] _state = new uint[16];
    int _at;

    public Well512(long seed)
    {
        // Any start but all zeros will do: a plain congruential sequence spreads the seed.
        ulong spread = (ulong)seed;
        for (int n = 0; n < _state.Length; n++) _state[n] = (uint)((spread = spread * 6364136223846793005 + 1442695040888963407) >> 32);
    }

    public uint Next()
    {
        uint a = _state[_at], b = _state[_at + 13 & 15], c = _state[_at + 9 & 15];
        b ^= a ^ a << 16 ^ b << 15;
        c ^= c >> 11;
        uint mixed = _state[_at] = b ^ c;
        _at = _at + 15 & 15;
        a = _state[_at];
        return _state[_at] = a ^ b ^ mixed ^ mixed << 5 & 0xDA442D24 ^ a << 2 ^ b << 18 ^ c << 28;
    }
}

/// <summary>The 32-bit Mersenne Twister (MT19937) of Matsumoto and Nishimura.</summary>
public sealed class MersenneTwister
{
    const int Size = 624, Shift = 397;
    readonly uint[] _state = new uint[Size];
    int _at = Size;

    public MersenneTwister(uint seed)
    {
        _state[0] = seed;
        for (uint n = 1; n < Size; n++) _state[n] = 1812433253 * (_state[n - 1] ^ _state[n - 1] >> 30) + n;
    }

    public MersenneTwister(ReadOnlySpan<uint> seeds) : this(19650218)
    {
        int at = 1, seed = 0;
        for (int n = Math.Max(Size, seeds.Length); n > 0; n--)
        {
            _state[at] = (_state[at] ^ (_state[at - 1] ^ _state[at - 1] >> 30) * 1664525) + seeds[seed] + (uint)seed;
            Step();
            seed = (seed + 1) % seeds.Length;
        }
        for (int n = Size - 1; n > 0; n--)
        {
            _state[at] = (_state[at] ^ (_state[at - 1] ^ _state[at - 1] >> 30) * 1566083941) - (uint)at;
            Step();
        }
        _state[0] = 0x80000000;

        void Step()
        {
            if (++at < Size) return;
            _state[0] = _state[Size - 1];
            at = 1;
        }
    }

    public uint Next()
    {
        if (_at == Size) Twist();
        uint drawn = _state[_at++];
        drawn ^= drawn >> 11;
        drawn ^= drawn << 7 & 0x9D2C5680;
        drawn ^= drawn << 15 & 0xEFC60000;
        return drawn ^ drawn >> 18;
    }

    /// <summary>0 to 1, both ends included.</summary>
    public double NextReal() => Next() / (double)uint.MaxValue;

    void Twist()
    {
        for (int n = 0; n < Size; n++)
        {
            uint joined = _state[n] & 0x80000000 | _state[(n + 1) % Size] & 0x7FFFFFFF;
            _state[n] = _state[(n + Shift) % Size] ^ joined >> 1 ^ ((joined & 1) != 0 ? 0x9908B0DF : 0);
        }
        _at = 0;
    }
}
