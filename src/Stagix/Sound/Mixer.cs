namespace Stagix;

/// <summary>Sounds that are loud, muted or paused together: effects, music.</summary>
public sealed class SoundGroup
{
    public float Volume { get; set; } = 1;
    public bool IsMuted { get; set; }
    public bool IsPaused { get; set; }
}

/// <summary>One playing of a sound.</summary>
public sealed class Voice
{
    private bool _isStopped;

    internal Voice(Sound sound, SoundGroup group, float pitch, bool loops) => (Sound, Group, Pitch, Loops) = (sound, group, pitch, loops);

    public Sound Sound { get; }
    public float Volume { get; set; } = 1;
    public bool IsPlaying => !_isStopped && IsOver?.Invoke() != true;

    internal SoundGroup Group { get; }
    internal float Pitch { get; }
    internal bool Loops { get; }
    internal double At { get; set; }

    /// <summary>Tells when a sound would be over that nobody hears.</summary>
    internal Func<bool>? IsOver { get; set; }

    public void Stop() => _isStopped = true;
}

/// <summary>Mixes what plays. The device asks for samples from its own thread; without a device nothing is heard.</summary>
public sealed class Mixer(Clock clock)
{
    private const int MostVoices = 48;

    private readonly Lock _lock = new();
    private readonly List<Voice> _voices = [];
    private readonly Random _random = new();

    public SoundGroup Effects { get; } = new();
    public SoundGroup Music { get; } = new();

    /// <summary>Silences everything, as while the window is minimised.</summary>
    public bool IsPaused { get; set; }

    /// <summary>Raised for every sound that is played, heard or not.</summary>
    public event Action<Sound>? Played;

    internal event Action? Wanted;

    /// <summary>Nothing plays, not even something that pauses.</summary>
    internal bool IsEmpty
    {
        get { lock (_lock) return _voices.Count == 0; }
    }

    internal bool IsSilent
    {
        get { lock (_lock) return IsPaused || !_voices.Exists(static voice => !voice.Group.IsPaused); }
    }

    /// <param name="variation">How far the pitch may stray, so that repeats don't sound mechanical: 0.05 is a little.</param>
    public Voice Play(Sound sound, float volume = 1, float pitch = 1, float variation = 0, SoundGroup? group = null, bool loops = false)
    {
        var voice = new Voice(sound, group ?? Effects, pitch * (1 + variation * (_random.NextSingle() * 2 - 1)), loops) { Volume = volume };
        Played?.Invoke(sound);
        if (Wanted == null)
        {
            var end = clock.UnscaledTime + sound.Seconds / voice.Pitch;
            voice.IsOver = () => !loops && clock.UnscaledTime >= end;
            return voice;
        }

        if (sound.IsRendered) Join(voice);
        else Task.Run(() => { _ = sound.Samples; Join(voice); });
        return voice;
    }

    /// <summary>Fills a buffer with one sample after another.</summary>
    public void Mix(Span<float> samples)
    {
        samples.Clear();
        if (IsPaused) return;
        lock (_lock)
        {
            foreach (var voice in _voices) Add(voice, samples);
            _voices.RemoveAll(static voice => !voice.IsPlaying);
        }
        // Many sounds at once are pressed together softly instead of being cut off.
        foreach (ref var sample in samples) sample = MathF.Tanh(sample);
    }

    internal void Join(Voice voice)
    {
        lock (_lock)
        {
            if (_voices.Count >= MostVoices)
            {
                var oldest = Math.Max(0, _voices.FindIndex(static old => !old.Loops));
                _voices[oldest].Stop();
                _voices.RemoveAt(oldest);
            }
            _voices.Add(voice);
        }
        Wanted?.Invoke();
    }

    private static void Add(Voice voice, Span<float> target)
    {
        if (!voice.IsPlaying || voice.Group.IsPaused) return;
        var source = voice.Sound.Samples;
        var volume = voice.Group.IsMuted ? 0 : voice.Volume * voice.Group.Volume;
        var at = voice.At;
        foreach (ref var sample in target)
        {
            if (at >= source.Length - 1)
            {
                if (!voice.Loops || source.Length < 2)
                {
                    voice.Stop();
                    break;
                }
                at -= source.Length - 1;
            }
            var index = (int)at;
            sample += volume * (source[index] + (source[index + 1] - source[index]) * (float)(at - index));
            at += voice.Pitch;
        }
        voice.At = at;
    }
}
