namespace Engine;

/// <summary>
/// Adds up everything that sounds. The sound device's thread asks for the samples; without a device the game's clock moves the same
/// voices on, unheard, so that every sound ends when it should.
/// </summary>
/// <remarks>
/// The two threads share no lock. The game's thread alone takes and frees voices; the mixer only moves one that is taken, and marks it as
/// ended. Numbers that both use are read and written whole.
/// </remarks>
public static class Mixer
{
    /// <summary>More than this are not told apart by ear; the few voices beyond it fade out while others begin.</summary>
    public const int Audible = 48;
    const float Knee = .6f, Top = .89f;

    static readonly Voice[] Voices = [.. Enumerable.Range(0, Audible + 16).Select(_ => new Voice())];

    /// <summary>One sound on its way.</summary>
    internal sealed class Voice
    {
        enum State { Free, Playing, Ended }

        volatile State _state;
        volatile bool _fades;
        double _at;                 // in frames of the sound
        float _left, _right;        // as last heard
        float _fade;                // 0 to 1
        volatile float _pace;       // what a frame adds to the fade

        public AudioSource? Owner { get; private set; }
        public Sound? Sound { get; private set; }
        public float Volume { get; private set; }
        /// <summary>Tells one use of the voice from the next.</summary>
        public int Ticket { get; private set; }

        public bool Loop;
        public float Left, Right, Pitch;

        public bool IsFree => _state == State.Free;
        public bool IsPlaying => _state == State.Playing && !_fades;
        public bool HasEnded => _state == State.Ended;
        public double Seconds => Volatile.Read(ref _at) / Samples.Rate;

        public void Start(AudioSource owner, Sound sound, float volume, bool loop, float fadeIn)
        {
            Owner = owner;
            Sound = sound;
            Volume = volume;
            Loop = loop;
            _at = 0;
            _fades = false;
            Ticket++;
            (_fade, _pace) = fadeIn > 0 ? (0, 1 / (fadeIn * Samples.Rate)) : (1, 1);
            sound.Use(true);
            owner.Place(this);
            (_left, _right) = (Left * _fade, Right * _fade);
            _state = State.Playing;
        }

        /// <summary>Ends it, after a fade; even a sudden end takes one block, so that it does not click.</summary>
        public void End(float seconds = 0)
        {
            _pace = seconds > 0 ? -1 / (seconds * Samples.Rate) : -1;
            _fades = true;
        }

        public void Free()
        {
            Sound?.Use(false);
            Owner = null;
            Sound = null;
            _state = State.Free;
        }

        /// <summary>Moves the sound on and adds it to the output, if there is one (interleaved stereo).</summary>
        public void Play(Span<float> output, double frames)
        {
            if (_state != State.Playing || Sound is not { } sound) return;
            float pitch = Math.Max(Pitch, 0);
            var pcm = sound.Pcm;
            if (output.Length > 0 && pcm == null)
            {
                if (_fades) _state = State.Ended;
                return;     // still being made: it begins when it is there
            }
            _fade = Math.Clamp(_fade + (float)(_pace * frames), 0, 1);
            var (left, right) = (Left * _fade, Right * _fade);
            if (output.Length > 0) Add(output, pcm!, sound.Frames, pitch, left, right);
            (_left, _right) = (left, right);
            double at = _at + frames * pitch;
            if (at >= sound.Frames && Loop) at %= sound.Frames;
            Volatile.Write(ref _at, at);
            if (at >= sound.Frames || _fades && _fade == 0) _state = State.Ended;
        }

        void Add(Span<float> output, short[] pcm, int length, float pitch, float left, float right)
        {
            int frames = output.Length / 2;
            float l = _left / 32768, r = _right / 32768, dl = (left / 32768 - l) / frames, dr = (right / 32768 - r) / frames;
            if (l == 0 && r == 0 && dl == 0 && dr == 0) return;
            double at = _at;
            int last = pcm.Length / 2 - 1;
            for (int i = 0; i < frames; i++, at += pitch, l += dl, r += dr)
            {
                if (at >= length)
                {
                    if (!Loop) return;
                    at %= length;
                }
                int n = (int)at, next = n < last ? n + 1 : Loop ? 0 : last;
                if (n > last) continue;
                float part = (float)(at - n);
                output[2 * i] += l * (pcm[2 * n] + part * (pcm[2 * next] - pcm[2 * n]));
                output[2 * i + 1] += r * (pcm[2 * n + 1] + part * (pcm[2 * next + 1] - pcm[2 * n + 1]));
            }
        }
    }

    internal static void Start()
    {
        World.On(Phase.Late, Step);
        Resources.Teach(SoundLibrary.Find);
    }

    // After the late hooks: what moves through the town has arrived where it will be seen.
    static void Step()
    {
        if (!SoundDevice.IsOpen) foreach (var voice in Voices) voice.Play([], Time.Delta * Samples.Rate);
        foreach (var voice in Voices)
        {
            // While the device rests nobody else fades out what has been stopped.
            if (voice.HasEnded || World.Paused && !voice.IsFree && !voice.IsPlaying) voice.Free();
            else if (!voice.IsFree) voice.Owner!.Place(voice);
        }
    }

    /// <summary>Begins a sound; null when everything that sounds already is more important.</summary>
    internal static Voice? Play(AudioSource owner, Sound sound, float volume, bool loop = false, float fadeIn = 0)
    {
        Voice? free = null, least = null;
        int busy = 0;
        foreach (var voice in Voices)
        {
            if (voice.HasEnded) voice.Free();       // the next piece of music takes its room
            if (voice.IsFree) free ??= voice;
            if (!voice.IsPlaying) continue;
            busy++;
            if (least == null || voice.Owner!.Priority > least.Owner!.Priority) least = voice;
        }
        if (free == null) return null;
        if (busy >= Audible)
        {
            if (least!.Owner!.Priority < owner.Priority) return null;
            least.End();
        }
        free.Start(owner, sound, volume, loop, fadeIn);
        SoundLibrary.Prepare(sound, now: true);
        return free;
    }

    /// <summary>What has played unheard is made now.</summary>
    internal static void PrepareAll()
    {
        foreach (var voice in Voices) if (voice.IsPlaying) SoundLibrary.Prepare(voice.Sound!, now: true);
    }

    /// <summary>The names of what sounds now, or would with a device.</summary>
    public static IEnumerable<string> Heard => Voices.Where(voice => voice.IsPlaying && voice.Left + voice.Right > 0).Select(voice => voice.Sound!.Name);

    /// <summary>Ends everything that a source plays.</summary>
    internal static void End(AudioSource owner)
    {
        foreach (var voice in Voices) if (ReferenceEquals(voice.Owner, owner)) voice.End();
    }

    /// <summary>Fills a block of interleaved stereo with all voices.</summary>
    public static void Mix(Span<float> output)
    {
        output.Clear();
        foreach (var voice in Voices) voice.Play(output, output.Length / 2);
        foreach (ref float x in output)
        {
            float loud = MathF.Abs(x);
            if (loud > Knee) x = MathF.CopySign(Knee + (Top - Knee) * MathF.Tanh((loud - Knee) / (Top - Knee)), x);
        }
    }

    internal static void Reset()
    {
        // With a device, what the destroyed sources played is fading out on its own.
        if (!SoundDevice.IsOpen) foreach (var voice in Voices) if (!voice.IsFree) voice.Free();
    }
}
