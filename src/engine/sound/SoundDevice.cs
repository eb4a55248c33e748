using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The loudspeakers. Only a game on the player's screen is heard.</summary>
static unsafe class SoundDevice
{
    const int Block = 512;

    /// <summary>A machine that is well answers long before.</summary>
    static readonly TimeSpan Patience = TimeSpan.FromSeconds(2);

    static SDL_AudioStream* _stream;
    static SDL_AudioDeviceID _device;
    static bool _tried, _started, _searches;

    public static bool IsOpen => _stream != null;

    /// <summary>Opens the device at the first call; false when there is none.</summary>
    public static bool Open()
    {
        if (_tried || Window.Mode != WindowMode.Shown) return IsOpen;
        _tried = true;
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "1024");       // 21 ms: sooner than the eye notices, later than a collector's pause
        Connect(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK);
        return IsOpen;
    }

    /// <summary>
    /// Takes the first of these devices that can be opened. The machine's sound may stand still, as some does after a sleep, and never answer: the
    /// game goes on without it, and takes it when it comes.
    /// </summary>
    static void Connect(params SDL_AudioDeviceID[] devices)
    {
        _searches = true;
        var search = Task.Factory.StartNew(() => Find(devices), default, TaskCreationOptions.LongRunning, TaskScheduler.Default);
        if (search.Wait(Patience))
        {
            Take(search.Result);
            return;
        }
        Log.Info("The machine's sound does not answer. The game plays without it until it does.");
        search.ContinueWith(late => World.Post(() => Take(late.Result)), TaskScheduler.Default);
    }

    static (nint Stream, SDL_AudioDeviceID Device, string? Trouble) Find(SDL_AudioDeviceID[] devices)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Samples.Rate };
        if (_started || (_started = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)))
            foreach (var device in devices)
                if ((nint)SDL_OpenAudioDeviceStream(device, &format, &Fill, 0) is var stream and not 0) return (stream, device, null);
        return (0, default, SDL_GetError());
    }

    static void Take((nint Stream, SDL_AudioDeviceID Device, string? Trouble) found)
    {
        _searches = false;
        _stream = (SDL_AudioStream*)found.Stream;
        _device = found.Device;
        if (IsOpen) Mixer.PrepareAll();
        else Log.Warning($"The game plays without sound: {found.Trouble}");
        Pause(World.Paused);
    }

    /// <summary>A game that has found no device takes the one that is plugged in later.</summary>
    public static void Add(SDL_AudioDeviceID device) => Tweens.After(1, () =>
    {
        // The machine names a device before it sends its sound there, and may never say that it does.
        if (_searches) Add(device);     // the search that goes on may find nothing
        else if (!IsOpen) Connect(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, device);
    });

    /// <summary>A stream that was opened for one device by name does not move on to another: the game opens one that is left, or the next that comes.</summary>
    public static void Remove(SDL_AudioDeviceID device)
    {
        if (!IsOpen || device != _device) return;
        SDL_DestroyAudioStream(_stream);
        _stream = null;
        using var left = SDL_GetAudioPlaybackDevices();
        if (left is { Count: > 0 }) Add(left[0]);
    }

    /// <summary>Holds everything where it is while the player cannot see the game.</summary>
    public static void Pause(bool paused)
    {
        if (!IsOpen) return;
        if (paused) SDL_PauseAudioStreamDevice(_stream);
        else SDL_ResumeAudioStreamDevice(_stream);
    }

    // On the device's own thread.
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    static void Fill(nint user, SDL_AudioStream* stream, int wanted, int total)
    {
        float* samples = stackalloc float[Block * 2];
        for (int bytes = Block * 2 * sizeof(float); wanted > 0; wanted -= bytes)
        {
            Mixer.Mix(new(samples, Block * 2));
            SDL_PutAudioStreamData(stream, (nint)samples, bytes);
        }
    }
}
