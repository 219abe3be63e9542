namespace Stagix;

/// <summary>Sounds that are loud, muted or paused together: effects, music.</summary>
public sealed class SoundGroup
{
    public float Volume { get; set; } = 1;
    public bool IsMuted { get; set; }
    public bool IsPaused { get; set; }
}

/// <summary>
/// Mixes what plays. The device asks for samples from its own thread; without a device nothing is heard, but every
/// sound still takes its time.
/// </summary>
public sealed class Mixer
{
    private const int MostVoices = 48;
    private const float LoudestClean = .6f;
    private const double SecondsOfCrowd = .045;

    private readonly Lock _lock = new();
    private readonly List<Voice> _voices = [];
    private readonly Random _random = new();

    public SoundGroup Effects { get; } = new();
    public SoundGroup Music { get; } = new();

    /// <summary>How loud all of it is together.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Silences everything, as while the window is minimised.</summary>
    public bool IsPaused { get; set; }

    /// <summary>Raised for every sound that is played, heard or not.</summary>
    public event Action<Sound>? Played;

    internal event Action? Wanted;

    /// <summary>Nothing plays, not even something that pauses.</summary>
    internal bool IsEmpty
    {
        get { lock (_lock) return !_voices.Exists(static voice => voice.IsPlaying); }
    }

    internal bool IsSilent
    {
        get { lock (_lock) return !_voices.Exists(voice => voice.IsHeard || voice.Moves && !IsPaused); }
    }

    /// <param name="variation">How far the pitch may stray, so that repeats don't sound mechanical: 0.05 is a little.</param>
    /// <param name="delay">The seconds until it begins.</param>
    public Voice Play(Sound sound, float volume = 1, float pitch = 1, float variation = 0, SoundGroup? group = null, bool loops = false, float delay = 0)
    {
        var voice = new Voice(sound, group ?? Effects, pitch * (1 + variation * (_random.NextSingle() * 2 - 1)), loops, delay) { Volume = volume };
        Played?.Invoke(sound);
        if (Wanted == null || sound.IsRendered) Join(voice);
        else Task.Run(() => { _ = sound.Samples; Join(voice); });
        return voice;
    }

    /// <summary>Fills a buffer with one sample after another.</summary>
    public void Mix(Span<float> samples)
    {
        samples.Clear();
        lock (_lock)
        {
            foreach (var voice in _voices) voice.AddTo(samples, IsPaused);
            _voices.RemoveAll(static voice => voice.IsOver);
        }
        foreach (ref var sample in samples) sample = Soften(sample) * Volume;
    }

    /// <summary>Lets time pass for what plays while no device does.</summary>
    internal void Advance(float seconds)
    {
        if (Wanted != null || IsPaused) return;
        lock (_lock)
        {
            foreach (var voice in _voices) voice.Skip(seconds);
            _voices.RemoveAll(static voice => !voice.IsPlaying);
        }
    }

    internal void Join(Voice voice)
    {
        lock (_lock)
        {
            // Forty stones that fall at once are a crowd, not forty times as loud.
            if (!voice.Loops) voice.Share = 1f / (1 + _voices.Count(other => other.Sound == voice.Sound && other.IsPlaying && Math.Abs(other.Age - voice.Age) < SecondsOfCrowd));
            if (_voices.Count >= MostVoices) _voices.Find(static old => old is { IsPlaying: true, Loops: false })?.Stop();
            _voices.Add(voice);
        }
        Wanted?.Invoke();
    }

    /// <summary>Many sounds at once are pressed together softly instead of being cut off; a few stay as they are.</summary>
    private static float Soften(float sample)
    {
        var excess = MathF.Abs(sample) - LoudestClean;
        return excess <= 0 ? sample : MathF.CopySign(LoudestClean + (1 - LoudestClean) * MathF.Tanh(excess / (1 - LoudestClean)), sample);
    }
}
