namespace Stagix;

/// <summary>One playing of a sound.</summary>
public sealed class Voice
{
    // Slower than this, a sound would stand still or run backward.
    private const float LowestPitch = .05f;

    private readonly SoundGroup _group;
    private readonly float _pitch;
    private double _at;
    private float? _heard;

    internal Voice(Sound sound, SoundGroup group, float pitch = 1, bool loops = false, float delay = 0)
    {
        (Sound, _group, _pitch, Loops) = (sound, group, Math.Max(LowestPitch, pitch), loops);
        _at = -delay * Sound.SampleRate * _pitch;
    }

    public Sound Sound { get; }
    public float Volume { get; set; } = 1;
    public bool IsPlaying { get; private set; } = true;

    internal bool Loops { get; }

    /// <summary>Its part of the volume among others that say the same at the same time.</summary>
    internal float Share { get; set; } = 1;

    /// <summary>The seconds since it began, as heard.</summary>
    internal double Age => _at / (Sound.SampleRate * _pitch);

    internal bool Moves => IsPlaying && !_group.IsPaused;

    internal bool IsHeard => _heard > 0;

    internal bool IsOver => !IsPlaying && !IsHeard;

    public void Stop() => IsPlaying = false;

    /// <summary>
    /// Adds its next samples to others. A voice that is stopped, paused or made quieter fades within this buffer: a
    /// wave that breaks off clicks.
    /// </summary>
    internal void AddTo(Span<float> target, bool isPaused)
    {
        var moves = Moves && !isPaused;
        var loudness = moves && !_group.IsMuted ? Volume * Share * _group.Volume : 0;
        var heard = _heard ?? loudness;
        _heard = loudness;
        if (!moves && heard == 0) return;

        var source = Sound.Samples;
        var step = (loudness - heard) / target.Length;
        foreach (ref var sample in target)
        {
            if (!Stay(source.Length - 1)) return;
            heard += step;
            if (_at >= 0)
            {
                var index = (int)_at;
                sample += heard * (source[index] + (source[index + 1] - source[index]) * (float)(_at - index));
            }
            _at += _pitch;
        }
    }

    /// <summary>Moves on unheard.</summary>
    internal void Skip(float seconds)
    {
        if (!Moves) return;
        _at += seconds * Sound.SampleRate * _pitch;
        Stay(Sound.Seconds * Sound.SampleRate);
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
        (IsPlaying, _heard) = (false, 0);
        return false;
    }
}
