using SDL;
using static SDL.SDL3;

namespace Stagix;

/// <summary>Feeds the machine's loudspeaker from a thread of its own, which sleeps while nothing plays.</summary>
internal sealed unsafe class SoundDevice : IDisposable
{
    private const int Chunk = Sound.SampleRate / 200;
    private const int QueuedBytes = Chunk * sizeof(float) * 5;

    private readonly Mixer _mixer;
    private readonly SDL_AudioStream* _stream;
    private readonly AutoResetEvent _wanted = new(false);
    private readonly Thread _thread;
    private volatile bool _isOver;

    private SoundDevice(Mixer mixer, SDL_AudioStream* stream)
    {
        _mixer = mixer;
        _stream = stream;
        _mixer.Wanted += Wake;
        _thread = new(Feed) { IsBackground = true, Name = "Sound", Priority = ThreadPriority.AboveNormal };
        _thread.Start();
    }

    /// <summary>The device, or null on a machine that has none: the game goes on without sound.</summary>
    public static SoundDevice? TryOpen(Mixer mixer)
    {
        var format = new SDL_AudioSpec { format = SDL_AUDIO_F32, channels = 1, freq = Sound.SampleRate };
        var stream = SDL_InitSubSystem(SDL_InitFlags.SDL_INIT_AUDIO)
            ? SDL_OpenAudioDeviceStream(SDL_AUDIO_DEVICE_DEFAULT_PLAYBACK, &format, null, 0)
            : null;
        if (stream != null) return new(mixer, stream);
        Log.Warning($"[SoundDevice] There is no sound: {SDL_GetError()}");
        return null;
    }

    public void Dispose()
    {
        _mixer.Wanted -= Wake;
        _isOver = true;
        _wanted.Set();
        _thread.Join();
        SDL_DestroyAudioStream(_stream);
        _wanted.Dispose();
    }

    private void Wake() => _wanted.Set();

    private void Feed()
    {
        Span<float> samples = stackalloc float[Chunk];
        while (!_isOver)
        {
            if (_mixer.IsSilent)
            {
                Rest();
                continue;
            }
            SDL_ResumeAudioStreamDevice(_stream);
            while (SDL_GetAudioStreamQueued(_stream) < QueuedBytes)
            {
                _mixer.Mix(samples);
                fixed (float* first = samples) SDL_PutAudioStreamData(_stream, (IntPtr)first, Chunk * sizeof(float));
            }
            Thread.Sleep(3);
        }
    }

    private void Rest()
    {
        // The end of the last sound is still on its way out.
        if (SDL_GetAudioStreamQueued(_stream) > 0 && !_isOver)
        {
            Thread.Sleep(3);
            return;
        }
        SDL_PauseAudioStreamDevice(_stream);
        _wanted.WaitOne(_mixer.IsEmpty ? Timeout.Infinite : 50);
    }
}
