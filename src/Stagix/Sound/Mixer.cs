namespace Stagix;

/// <summary>
/// Mixes what plays. The device asks for samples from its own thread; without a device nothing is heard, but every
/// sound still takes its time.
/// </summary>
public sealed class Mixer
{
    private const int MostVoices = 48;
    private const float Gain = 1.8f, LoudestClean = .6f;
    private const double SecondsOfCrowd = .045;

    private readonly Lock _lock = new();
    private readonly List<Voice> _voices = [];
    private readonly Random _random = new();
    private double _now;

    public SoundGroup Effects { get; } = new();
    public SoundGroup Music { get; } = new();

    /// <summary>How loud all of it is together.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Silences everything, as while the window is minimised.</summary>
    public bool IsPaused { get; set; }

    /// <summary>Raised for every sound that is played, heard or not.</summary>
    public event Action<Sound>? Played;

    internal event Action? Wanted;

    /// <summary>Whether sounds pass by themselves while there is no device. Whoever mixes by hand wants to hear them.</summary>
    internal bool PassesUnheard { private get; set; } = true;

    /// <summary>Nothing plays, not even something that pauses.</summary>
    internal bool IsEmpty
    {
        get { lock (_lock) return !_voices.Exists(static voice => voice.IsPlaying); }
    }

    /// <param name="variation">How far the pitch may stray, so that repeats don't sound mechanical: 0.05 is a little.</param>
    /// <param name="delay">The seconds until it begins.</param>
    public Voice Play(Sound sound, float volume = 1, float pitch = 1, float variation = 0, SoundGroup? group = null, bool loops = false, float delay = 0)
    {
        var voice = new Voice(sound, group ?? Effects, pitch * (1 + variation * (_random.NextSingle() * 2 - 1)), loops, delay) { Volume = volume };
        Played?.Invoke(sound);
        if (Wanted == null || sound.IsRendered) Join(voice);
        else Task.Run(() =>
        {
            voice.Hold();
            Join(voice);
        });
        return voice;
    }

    /// <summary>
    /// Plays a piece round and round. If the group plays one already, this takes over at the same place, as soon as it
    /// is rendered.
    /// </summary>
    /// <param name="secondsAlone">Within which it comes when nothing has played.</param>
    /// <param name="secondsAcross">Within which it takes over.</param>
    public Voice Lead(Sound piece, SoundGroup group, float secondsAlone = 0, float secondsAcross = 0)
    {
        var voice = new Voice(piece, group, loops: true);
        lock (_lock) group.Leader = voice;
        Played?.Invoke(piece);
        if (Wanted == null) TakeOver();
        else Task.Run(RenderWhenThereIsRoom);
        return voice;

        // Such a piece takes many megabytes, so no more than two of a group lie in memory.
        async Task RenderWhenThereIsRoom()
        {
            await group.Rendering.WaitAsync();
            try
            {
                while (IsWanted() && CountPieces() > 1) await Task.Delay(50);
                if (!IsWanted()) return;
                // What was played before them would wait long for the runtime to sweep it up.
                if (!piece.IsRendered) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
                voice.Hold();
                TakeOver();
            }
            finally
            {
                group.Rendering.Release();
            }
        }

        // Somebody may have changed his mind while it waited.
        bool IsWanted() => group.Leader == voice && voice.IsPlaying;

        int CountPieces()
        {
            lock (_lock) return _voices.Count(other => other.Group == group && other.Loops);
        }

        void TakeOver()
        {
            lock (_lock)
            {
                if (!IsWanted()) return;
                var before = _voices.FindAll(other => other.Group == group && other.Loops && other.Stays);
                foreach (var other in before)
                {
                    voice.GoTo(other);
                    other.FadeOut(secondsAcross);
                }
                voice.FadeIn(before.Count > 0 ? secondsAcross : secondsAlone);
                _voices.Add(voice);
            }
            Wanted?.Invoke();
        }
    }

    /// <summary>Stops all that a group plays or is about to play.</summary>
    public void Stop(SoundGroup group)
    {
        lock (_lock)
        {
            group.Leader = null;
            foreach (var voice in _voices)
                if (voice.Group == group) voice.Stop();
        }
    }

    /// <summary>Renders on another thread what will be needed, one after the other. Without a device nobody needs it.</summary>
    public void Prepare(IEnumerable<Sound> sounds)
    {
        if (Wanted == null) return;
        new Thread(() => { foreach (var sound in sounds) _ = sound.Samples; }) { IsBackground = true, Name = "Sounds", Priority = ThreadPriority.BelowNormal }
            .Start();
    }

    /// <summary>Fills a buffer with one sample after another.</summary>
    public void Mix(Span<float> samples)
    {
        samples.Clear();
        lock (_lock)
        {
            if (!IsPaused) _now += samples.Length / (double)Sound.SampleRate;
            foreach (var voice in _voices)
            {
                // A device cannot wait; whoever else asks wants to hear everything.
                if (Wanted == null) voice.Hold();
                voice.AddTo(samples, IsPaused, _now);
            }
            _voices.RemoveAll(static voice => voice.IsOver);
        }
        foreach (ref var sample in samples) sample = Soften(Gain * sample) * Volume;
    }

    /// <summary>Lets time pass for what plays while no device does.</summary>
    internal void Advance(float seconds)
    {
        if (Wanted != null || IsPaused || !PassesUnheard) return;
        lock (_lock)
        {
            _now += seconds;
            foreach (var voice in _voices) voice.Skip(seconds, _now);
            _voices.RemoveAll(static voice => !voice.IsPlaying);
        }
    }

    internal void Join(Voice voice)
    {
        lock (_lock)
        {
            // Else all of them would begin at once when the player comes back.
            if (IsPaused && !voice.Loops)
            {
                voice.Stop();
                return;
            }
            // Forty stones that fall at once are a crowd, not forty times as loud.
            if (!voice.Loops)
                voice.Share = 1f
                    / (1 + _voices.Count(other => other.Sound == voice.Sound && other.IsPlaying && Math.Abs(other.Age - voice.Age) < SecondsOfCrowd));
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
