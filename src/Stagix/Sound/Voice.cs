namespace Stagix;

/// <summary>One playing of a sound.</summary>
public sealed class Voice
{
    // Slower than this, a sound would stand still or run backward.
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

    /// <summary>Its part of the volume among others that say the same at the same time.</summary>
    internal float Share { get; set; } = 1;

    /// <summary>The seconds since it began, as heard.</summary>
    internal double Age => _at / (Sound.SampleRate * _pitch);

    internal bool IsOver => !IsPlaying && !(_heard > 0);

    /// <summary>Whether it plays and nobody has sent it away.</summary>
    internal bool Stays => IsPlaying && !_isLeaving;

    private bool Moves => IsPlaying && !Group.IsPaused;

    public void Stop() => IsPlaying = false;

    internal void FadeIn(float seconds) => _fader.Start(0, (1, seconds));

    /// <summary>Stops once nothing is heard any more.</summary>
    internal void FadeOut(float seconds)
    {
        _fader.Go((0, seconds));
        _isLeaving = true;
    }

    /// <summary>Has the sound rendered and keeps it until the end.</summary>
    internal void Hold() => _samples ??= Sound.Samples;

    internal void GoTo(Voice other) => _at = other._at;

    /// <summary>
    /// Adds its next samples to others. A voice that is stopped, paused or made quieter fades within this buffer: a
    /// wave that breaks off clicks.
    /// </summary>
    internal void AddTo(Span<float> target, bool isPaused, double now)
    {
        var moves = Moves && !isPaused;
        var loudness = moves && !Group.IsMuted ? Volume * Share * Group.Volume * Group.Fader.At(now) * Fade(now) : 0;
        var heard = _heard ?? (Loops ? 0 : loudness);
        _heard = loudness;
        if (!moves && heard == 0) return;

        // Begun before there was a device: until it is rendered, only its time passes.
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

    /// <summary>Moves on unheard.</summary>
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

    /// <summary>Begins anew or stops at the sound's end.</summary>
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
