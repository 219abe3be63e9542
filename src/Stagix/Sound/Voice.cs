namespace Stagix;

/// <summary>One playback of a sound.</summary>
public sealed class Voice
{
    // The lowest pitch factor. At 0, a sound would never end. Below 0, it would play backward.
    private const float LowestPitch = .05f;

    private readonly float _pitch;
    private readonly Fader _fader = new();
    private float[]? _samples;

    /// <summary>The position in the samples. It can be between two of them, and is negative until the delay is over.</summary>
    private double _position;

    /// <summary>The factor at the end of the last buffer, or null before the first one.</summary>
    private float? _lastLoudness;
    private volatile bool _isFadingOut;

    internal Voice(Sound sound, SoundGroup group, float pitch = 1, bool loops = false, float delay = 0)
    {
        Sound = sound;
        Group = group;
        _pitch = Math.Max(LowestPitch, pitch);
        Loops = loops;
        _position = -delay * Sound.SampleRate * _pitch;
    }

    public Sound Sound { get; }
    public float Volume { get; set; } = 1;
    public bool IsPlaying { get; private set; } = true;

    internal SoundGroup Group { get; }

    internal bool Loops { get; }

    /// <summary>A factor that reduces the volume if the same sound is played several times at once.</summary>
    internal float Share { get; set; } = 1;

    /// <summary>The position in the sound, in seconds of playing time. Negative until the delay is over.</summary>
    internal double Age => _position / (Sound.SampleRate * _pitch);

    /// <summary>Whether the sound has stopped and can't be heard any more.</summary>
    internal bool IsOver => !IsPlaying && (_lastLoudness ?? 0) <= 0;

    /// <summary>Whether the sound is playing and not fading out.</summary>
    internal bool IsSustained => IsPlaying && !_isFadingOut;

    private bool IsAdvancing => IsPlaying && !Group.IsPaused;

    public void Stop() => IsPlaying = false;

    internal void FadeIn(float seconds) => _fader.Start(0, (1, seconds));

    /// <summary>Fades out and then stops.</summary>
    internal void FadeOut(float seconds)
    {
        _fader.FadeThrough((0, seconds));
        _isFadingOut = true;
    }

    /// <summary>Renders the sound if necessary, and keeps its samples until the end.</summary>
    internal void Prepare() => _samples ??= Sound.Render();

    internal void GoTo(Voice other) => _position = other._position;

    /// <summary>
    /// Adds the voice's next samples to the buffer. If the voice was stopped, paused or made quieter, it fades within this buffer, because a sudden change
    /// would cause a click.
    /// </summary>
    internal void AddTo(Span<float> target, bool isMixerPaused, double now)
    {
        var isAdvancing = IsAdvancing && !isMixerPaused;
        if (isAdvancing) AdvanceFades(now);
        var endLoudness = isAdvancing && !Group.IsMuted ? Volume * Share * Group.Volume * Group.Fader.Level * _fader.Level : 0;
        // A loop may begin in the middle of a wave, so it fades in. Other sounds begin at full volume, to stay crisp.
        var startLoudness = _lastLoudness ?? (Loops ? 0 : endLoudness);
        _lastLoudness = endLoudness;
        var isSilent = !isAdvancing && startLoudness == 0;
        if (isSilent) return;

        // If the voice began before there was a device, its sound may not be rendered yet. Until it is, only advance the position.
        _samples ??= Sound.RenderInBackground();
        if (_samples == null)
        {
            // Once the sound is rendered, it begins in the middle, so it must fade in.
            _lastLoudness = 0;
            Skip(target.Length / (float)Sound.SampleRate, now);
            return;
        }
        AddSamples(target, _samples, startLoudness, endLoudness);
    }

    private void AddSamples(Span<float> target, float[] source, float startLoudness, float endLoudness)
    {
        var loudness = startLoudness;
        var step = (endLoudness - startLoudness) / target.Length;
        var afterLast = Loops ? source.FirstOrDefault() : 0;
        foreach (ref var sample in target)
        {
            if (!HandleEnd(source.Length)) return;
            loudness += step;
            if (_position >= 0)
            {
                // Interpolate between two samples, because the pitch changes how fast the position advances.
                var index = (int)_position;
                var current = source[index];
                var next = index + 1 < source.Length ? source[index + 1] : afterLast;
                sample += loudness * (current + (next - current) * (float)(_position - index));
            }
            _position += _pitch;
        }
    }

    /// <summary>Advances the sound without playing it.</summary>
    internal void Skip(float seconds, double now)
    {
        if (!IsAdvancing) return;
        AdvanceFades(now);
        _position += seconds * Sound.SampleRate * _pitch;
        HandleEnd(Sound.Seconds * Sound.SampleRate);
    }

    private void AdvanceFades(double now)
    {
        Group.Fader.Advance(now);
        _fader.Advance(now);
        if (_isFadingOut && _fader.Level == 0) IsPlaying = false;
    }

    /// <summary>At the sound's end, restarts a loop or stops the voice. Returns whether it continues.</summary>
    private bool HandleEnd(double end)
    {
        if (_position < end) return true;
        if (Loops && end > 0)
        {
            _position %= end;
            return true;
        }
        IsPlaying = false;
        _lastLoudness = 0;
        return false;
    }
}
