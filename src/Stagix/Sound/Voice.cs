namespace Stagix;

/// <summary>One playback of a sound.</summary>
public sealed class Voice
{
    // At zero or below, a sound would stand still or play backward.
    private const float LowestPitch = .05f;

    private readonly float _pitch;
    private readonly Fader _fader = new();
    private float[]? _samples;
    private double _at;
    private float? _heard;
    private volatile bool _isLeaving;

    internal Voice(Sound sound, SoundGroup group, float pitch = 1, bool loops = false, float delay = 0)
    {
        Sound = sound;
        Group = group;
        _pitch = Math.Max(LowestPitch, pitch);
        Loops = loops;
        _at = -delay * Sound.SampleRate * _pitch;
    }

    public Sound Sound { get; }
    public float Volume { get; set; } = 1;
    public bool IsPlaying { get; private set; } = true;

    internal SoundGroup Group { get; }

    internal bool Loops { get; }

    /// <summary>Its share of the volume if the same sound is played several times at once.</summary>
    internal float Share { get; set; } = 1;

    /// <summary>The position in the sound, in seconds as heard. Negative until the delay is over.</summary>
    internal double Age => _at / (Sound.SampleRate * _pitch);

    internal bool IsOver => !IsPlaying && !(_heard > 0);

    /// <summary>Whether it is playing and not fading out.</summary>
    internal bool Stays => IsPlaying && !_isLeaving;

    private bool Moves => IsPlaying && !Group.IsPaused;

    public void Stop() => IsPlaying = false;

    internal void FadeIn(float seconds) => _fader.Start(0, (1, seconds));

    /// <summary>Fades out and then stops.</summary>
    internal void FadeOut(float seconds)
    {
        _fader.Go((0, seconds));
        _isLeaving = true;
    }

    /// <summary>Renders the sound if necessary, and keeps its samples until the end.</summary>
    internal void Prepare() => _samples ??= Sound.Samples;

    internal void GoTo(Voice other) => _at = other._at;

    /// <summary>
    /// Adds the voice's next samples to the buffer. A voice that is stopped, paused or made quieter fades within this buffer,
    /// because a wave that breaks off makes a click.
    /// </summary>
    internal void AddTo(Span<float> target, bool isPaused, double now)
    {
        var moves = Moves && !isPaused;
        var loudness = moves && !Group.IsMuted ? Volume * Share * Group.Volume * Group.Fader.At(now) * Fade(now) : 0;
        var heard = _heard ?? (Loops ? 0 : loudness);
        _heard = loudness;
        if (!moves && heard == 0) return;

        // The voice began before there was a device. Until the sound is rendered, only its time advances.
        if ((_samples ??= Sound.RenderedSoon) is not { } source)
        {
            _heard = 0;
            Skip(target.Length / (float)Sound.SampleRate, now);
            return;
        }
        var step = (loudness - heard) / target.Length;
        foreach (ref var sample in target)
        {
            if (!Stay(source.Length)) return;
            heard += step;
            if (_at >= 0)
            {
                var index = (int)_at;
                var next = index + 1 < source.Length ? source[index + 1] : Loops ? source[0] : 0;
                sample += heard * (source[index] + (next - source[index]) * (float)(_at - index));
            }
            _at += _pitch;
        }
    }

    /// <summary>Advances without being heard.</summary>
    internal void Skip(float seconds, double now)
    {
        if (!Moves) return;
        _ = Group.Fader.At(now);
        Fade(now);
        _at += seconds * Sound.SampleRate * _pitch;
        Stay(Sound.Seconds * Sound.SampleRate);
    }

    private float Fade(double now)
    {
        var level = _fader.At(now);
        if (_isLeaving && level == 0) IsPlaying = false;
        return level;
    }

    /// <summary>Starts again or stops at the sound's end. Returns whether it continues.</summary>
    private bool Stay(double end)
    {
        if (_at < end) return true;
        if (Loops && end > 0)
        {
            _at %= end;
            return true;
        }
        IsPlaying = false;
        _heard = 0;
        return false;
    }
}
