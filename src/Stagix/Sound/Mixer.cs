namespace Stagix;

/// <summary>
/// Mixes the sounds that are playing. The sound device requests samples from its own thread. Without a device, sounds still play for their full length, but
/// can't be heard.
/// </summary>
public sealed class Mixer
{
    private const int MaxVoices = 48;
    private const float Gain = 1.8f;

    /// <summary>The loudest sample that isn't compressed. The loudest possible one is 1.</summary>
    private const float MaxUncompressed = .6f;

    /// <summary>Sounds that start within this time count as simultaneous.</summary>
    private const double SimultaneousSeconds = .045;
    private const int FadeCheckMilliseconds = 50;

    private readonly Lock _lock = new();
    private readonly List<Voice> _voices = [];
    private readonly Random _random = new();

    /// <summary>How long the mixer has been playing, without pauses, in seconds.</summary>
    private double _now;

    public SoundGroup Effects { get; } = new();
    public SoundGroup Music { get; } = new();

    /// <summary>The overall volume.</summary>
    public float Volume { get; set; } = 1;

    /// <summary>Pauses all sounds, for example while the window is minimised.</summary>
    public bool IsPaused { get; set; }

    /// <summary>Raised for every sound that is played, heard or not.</summary>
    public event Action<Sound>? Played;

    /// <summary>Wakes the sound device, which sleeps while nothing is playing. Null while there is no device.</summary>
    internal Action? WakeDevice { private get; set; }

    /// <summary>Whether sounds advance with the frames while there is no device. Switched off by callers that request the samples themselves.</summary>
    internal bool AdvancesWithoutDevice { private get; set; } = true;

    private bool HasDevice => WakeDevice != null;

    /// <summary>True if no sound is playing or paused.</summary>
    internal bool IsEmpty
    {
        get { lock (_lock) return !_voices.Exists(static voice => voice.IsPlaying); }
    }

    /// <param name="variation">How much the pitch varies at random, so that repeated sounds don't seem mechanical. 0.05 is subtle.</param>
    /// <param name="delay">How long to wait before the sound starts, in seconds.</param>
    public Voice Play(Sound sound, float volume = 1, float pitch = 1, float variation = 0, SoundGroup? group = null, bool loops = false, float delay = 0)
    {
        var randomChange = variation * (_random.NextSingle() * 2 - 1);
        var voice = new Voice(sound, group ?? Effects, pitch * (1 + randomChange), loops, delay) { Volume = volume };
        Played?.Invoke(sound);
        if (!HasDevice || sound.IsRendered) Join(voice);
        else Task.Run(() =>
        {
            voice.Prepare();
            Join(voice);
        });
        return voice;
    }

    /// <summary>
    /// Plays a piece of music in a loop. If the group is already playing one, the new piece takes over at the same position as soon as it is rendered.
    /// </summary>
    /// <param name="fadeInSeconds">How long the piece takes to fade in if nothing was playing.</param>
    /// <param name="crossfadeSeconds">How long the crossfade from the old piece to the new one takes.</param>
    public Voice PlayLoop(Sound piece, SoundGroup group, float fadeInSeconds = 0, float crossfadeSeconds = 0)
    {
        var voice = new Voice(piece, group, loops: true);
        lock (_lock) group.CurrentLoop = voice;
        Played?.Invoke(piece);
        if (!HasDevice) TakeOver(voice, fadeInSeconds, crossfadeSeconds);
        else Task.Run(() => RenderAndTakeOver(voice, fadeInSeconds, crossfadeSeconds));
        return voice;
    }

    /// <summary>Stops everything that a group is playing or about to play.</summary>
    public void Stop(SoundGroup group)
    {
        lock (_lock)
        {
            group.CurrentLoop = null;
            foreach (var voice in _voices)
                if (voice.Group == group) voice.Stop();
        }
    }

    /// <summary>Renders sounds that will be needed, one after another on another thread. Does nothing without a device.</summary>
    public void Prepare(IEnumerable<Sound> sounds)
    {
        if (!HasDevice) return;
        var thread = new Thread(RenderAll) { IsBackground = true, Name = "Sounds", Priority = ThreadPriority.BelowNormal };
        thread.Start();

        void RenderAll()
        {
            foreach (var sound in sounds) sound.Render();
        }
    }

    /// <summary>Fills a buffer with the next samples.</summary>
    public void Mix(Span<float> samples)
    {
        samples.Clear();
        lock (_lock)
        {
            if (!IsPaused) _now += samples.Length / (double)Sound.SampleRate;
            foreach (var voice in _voices)
            {
                // A device can't wait until a sound is rendered. Other callers can, and must not miss any sound.
                if (!HasDevice) voice.Prepare();
                voice.AddTo(samples, IsPaused, _now);
            }
            _voices.RemoveAll(static voice => voice.IsOver);
        }
        foreach (ref var sample in samples) sample = Soften(Gain * sample) * Volume;
    }

    /// <summary>Advances the sounds that are playing while there is no device.</summary>
    internal void Advance(float seconds)
    {
        if (HasDevice || IsPaused || !AdvancesWithoutDevice) return;
        lock (_lock)
        {
            _now += seconds;
            foreach (var voice in _voices) voice.Skip(seconds, _now);
            _voices.RemoveAll(static voice => !voice.IsPlaying);
        }
    }

    /// <summary>Starts playing a sound, unless everything is paused.</summary>
    internal void Join(Voice voice)
    {
        lock (_lock)
        {
            // Drop sounds that start during a pause. Otherwise they would all be heard at once when the player returns.
            if (IsPaused && !voice.Loops)
            {
                voice.Stop();
                return;
            }
            // Identical sounds that start together share the volume. Forty stones falling at once aren't forty times as loud.
            if (!voice.Loops) voice.Share = 1f / (1 + CountSimultaneous(voice));
            if (_voices.Count >= MaxVoices) _voices.Find(static old => old is { IsPlaying: true, Loops: false })?.Stop();
            _voices.Add(voice);
        }
        WakeDevice?.Invoke();
    }

    /// <summary>Returns how many voices have started the same sound at almost the same time.</summary>
    private int CountSimultaneous(Voice voice) =>
        _voices.Count(other => other.Sound == voice.Sound && other.IsPlaying && Math.Abs(other.Age - voice.Age) < SimultaneousSeconds);

    /// <summary>Renders a piece and then plays it. A long piece takes many megabytes, so a group never keeps more than two in memory.</summary>
    private async Task RenderAndTakeOver(Voice voice, float fadeInSeconds, float crossfadeSeconds)
    {
        var group = voice.Group;
        await group.Rendering.WaitAsync();
        try
        {
            // Wait until at most one earlier piece is left. The others are still fading out.
            while (IsCurrent(voice) && CountPieces(group) > 1) await Task.Delay(FadeCheckMilliseconds);
            if (!IsCurrent(voice)) return;
            // Free the memory of earlier pieces. The garbage collector would take a long time to do so by itself.
            if (!voice.Sound.IsRendered) GC.Collect(GC.MaxGeneration, GCCollectionMode.Forced, blocking: false);
            voice.Prepare();
            TakeOver(voice, fadeInSeconds, crossfadeSeconds);
        }
        finally
        {
            group.Rendering.Release();
        }
    }

    /// <summary>Plays a piece in place of those that its group is playing, from the same position.</summary>
    private void TakeOver(Voice voice, float fadeInSeconds, float crossfadeSeconds)
    {
        lock (_lock)
        {
            if (!IsCurrent(voice)) return;
            var replaced = _voices.FindAll(other => other.Group == voice.Group && other.Loops && other.IsSustained);
            foreach (var other in replaced)
            {
                voice.GoTo(other);
                other.FadeOut(crossfadeSeconds);
            }
            voice.FadeIn(replaced.Count > 0 ? crossfadeSeconds : fadeInSeconds);
            _voices.Add(voice);
        }
        WakeDevice?.Invoke();
    }

    /// <summary>Whether a piece is still the one to play. Another one may have been chosen while it was waiting to be rendered.</summary>
    private static bool IsCurrent(Voice voice) => voice.Group.CurrentLoop == voice && voice.IsPlaying;

    private int CountPieces(SoundGroup group)
    {
        lock (_lock) return _voices.Count(other => other.Group == group && other.Loops);
    }

    /// <summary>Softly compresses loud peaks, which many simultaneous sounds cause, instead of clipping them. Quieter samples stay unchanged.</summary>
    private static float Soften(float sample)
    {
        const float headroom = 1 - MaxUncompressed;
        var excess = MathF.Abs(sample) - MaxUncompressed;
        if (excess <= 0) return sample;
        return MathF.CopySign(MaxUncompressed + headroom * MathF.Tanh(excess / headroom), sample);
    }
}
