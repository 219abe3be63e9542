using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Passes samples to the machine's sound device when the device requests them, and pauses it while nothing is playing.</summary>
internal sealed unsafe class SoundDevice : IDisposable
{
    // The number of samples that are mixed at a time. A voice fades within one chunk, so chunks are short.
    private const int ChunkLength = Sound.SampleRate / 200;

    private readonly Mixer _mixer;
    private readonly Lock _lock = new();
    private GCHandle _self;
    private SDL_AudioStream* _stream;
    private float[] _samples = new float[4096];

    private SoundDevice(Mixer mixer) => _mixer = mixer;

    /// <summary>Returns the device, or null if the machine has none. The game then runs without sound.</summary>
    public static IDisposable? TryOpen(Mixer mixer)
    {
        // A driver chosen through an environment variable takes precedence.
        if (SDL_GetHint(SDL_HINT_AUDIO_DRIVER) == null && PulseAudio.IsRunning() && PulseOutput.TryOpen(mixer) is { } output) return output;
        var device = new SoundDevice(mixer);
        return SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO) && device.Open() ? device : null;
    }

    public void Dispose()
    {
        _mixer.WakeDevice = null;
        // Lock, because another thread that has just rendered a sound may be waking the device.
        lock (_lock)
        {
            SDL_DestroyAudioStream(_stream);
            _stream = null;
        }
        _self.Free();
    }

    private bool Open()
    {
        _self = GCHandle.Alloc(this);
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = Sound.SampleRate };
        _stream = SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, &Fill, GCHandle.ToIntPtr(_self));
        if (_stream == null)
        {
            _self.Free();
            return false;
        }
        _mixer.WakeDevice = Wake;
        Wake();
        return true;
    }

    private void Wake()
    {
        lock (_lock)
            if (_stream != null) SDL_ResumeAudioStreamDevice(_stream);
    }

    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static void Fill(IntPtr self, SDL_AudioStream* stream, int neededBytes, int totalBytes)
    {
        if (neededBytes <= 0) return;
        var device = (SoundDevice)GCHandle.FromIntPtr(self).Target!;
        var count = (neededBytes + sizeof(float) - 1) / sizeof(float);
        if (device._samples.Length < count) device._samples = new float[count];
        for (var start = 0; start < count; start += ChunkLength)
        {
            var length = Math.Min(ChunkLength, count - start);
            device._mixer.Mix(device._samples.AsSpan(start, length));
        }
        fixed (float* first = device._samples) SDL_PutAudioStreamData(stream, (IntPtr)first, count * sizeof(float));

        // Pause the device until the next sound. If one was added in the meantime, resume immediately.
        if (!device._mixer.IsEmpty) return;
        SDL_PauseAudioStreamDevice(stream);
        if (!device._mixer.IsEmpty) SDL_ResumeAudioStreamDevice(stream);
    }
}
