using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Engine;

/// <summary>The loudspeakers. Only a game on the player's screen is heard.</summary>
static unsafe class SoundDevice
{
    const int Block = 512;

    static SDL_AudioStream* _stream;
    static SDL_AudioDeviceID _device;
    static bool _tried;

    public static bool IsOpen => _stream != null;

    /// <summary>Opens the device at the first call; false when there is none.</summary>
    public static bool Open()
    {
        if (_tried || Window.Mode != WindowMode.Shown) return IsOpen;
        _tried = true;
        SDL_SetHint(SDL_HINT_AUDIO_DEVICE_SAMPLE_FRAMES, "1024");       // 21 ms: sooner than the eye notices, later than a collector's pause
        if (SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)) Connect(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK);
        if (!IsOpen) Log.Info($"The game plays without sound: {SDL_GetError()}");
        return IsOpen;
    }

    static void Connect(SDL_AudioDeviceID device)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 2, freq = Samples.Rate };
        _stream = SDL_OpenAudioDeviceStream(_device = device, &format, &Fill, 0);
        if (IsOpen) Pause(World.Paused);
    }

    /// <summary>A game that has found no device takes the one that is plugged in later.</summary>
    public static void Add(SDL_AudioDeviceID device) => Tweens.After(1, () =>
    {
        if (IsOpen) return;
        // The machine names a device before it sends its sound there, and may never say that it does.
        Connect(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK);
        if (!IsOpen) Connect(device);
        if (IsOpen) Mixer.PrepareAll();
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
