using System.Runtime.InteropServices;

namespace Engine;

/// <summary>
/// A sound effect or a piece of music. The first time it is played from its recipe in the background, later read from the cache;
/// its length is known before.
/// </summary>
public sealed class Sound
{
    /// <summary>Three minutes. A longer piece of music gets an array of its own.</summary>
    const int Room = 180 * 2 * Samples.Rate;

    /// <summary>
    /// Each piece of music is read to where the last one lay. A new array for each would lie about for a quarter of an hour, and to have it collected
    /// now and then holds the game up for fifty milliseconds.
    /// </summary>
    static short[]? _room;

    readonly Func<Samples> _render;
    readonly string? _file;
    short[]? _samples;
    int _players;

    /// <param name="seconds">How long it lasts; the samples may end sooner, in silence.</param>
    /// <param name="isMusic">Long: kept in memory only while it plays.</param>
    /// <param name="file">Where the samples are kept between starts; null keeps them nowhere.</param>
    public Sound(string name, double seconds, bool isMusic, string? file, Func<Samples> render) =>
        (Name, Frames, IsMusic, _file, _render) = (name, (int)Math.Round(seconds * Samples.Rate), isMusic, file, render);

    public string Name { get; }
    /// <summary>In seconds.</summary>
    public float Length => (float)Frames / Samples.Rate;

    internal bool IsMusic { get; }
    /// <summary>Tells it from another of its name.</summary>
    internal string? Kept => _file;
    internal int Frames { get; }

    /// <summary>Interleaved stereo at 48 kHz; null until it is made. The silent end of an effect is left out.</summary>
    internal short[]? Pcm => Volatile.Read(ref _samples);

    /// <summary>Told of everybody who begins and ends to play it: a piece of music takes up to 30 MB, and leaves them to the next.</summary>
    internal void Use(bool on)
    {
        lock (_render)
        {
            _players += on ? 1 : -1;
            if (!IsMusic || _players > 0 || _samples == null) return;
            _room = _samples;
            _samples = null;
        }
    }

    /// <summary>Reads the samples from the cache, or plays the recipe and puts them there. One thread at a time.</summary>
    public void Make()
    {
        if (Pcm != null || IsMusic && _players == 0 && File.Exists(_file)) return;
        short[] made = [];      // a recipe that fails is a silence of the same length: who waits for its end must not wait forever
        try { made = ToPcm(IsMusic && File.Exists(_file) ? Interlocked.Exchange(ref _room, null) ?? new short[Room] : null); }
        catch (Exception e) { Log.Error(e, Name); }
        lock (_render) if (!IsMusic || _players > 0) Volatile.Write(ref _samples, made);
    }

    /// <summary>All samples, interleaved stereo at 48 kHz: from the cache, or played now.</summary>
    /// <param name="room">What the cache has is read into it, if it is long enough. Silence follows.</param>
    public short[] ToPcm(short[]? room = null)
    {
        if (DiskCache.Read(_file, room) is { } kept) return kept;
        var made = _render().ToPcm();
        if (_file != null) DiskCache.Keep(_file, MemoryMarshal.AsBytes(made.AsSpan()));
        // A piece of music leaves hundreds of megabytes behind, which would otherwise stay taken for long.
        if (IsMusic) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
        return made;
    }

    public override string ToString() => Name;
}
