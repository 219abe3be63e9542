namespace Stagix;

/// <summary>
/// A sound defined by a function that returns a sample between −1 and 1 for each point in time. It is rendered on demand and then cached.
/// </summary>
public sealed class Sound
{
    public const int SampleRate = 48000;

    private const double FadeInSeconds = .002, FadeOutSeconds = .04;

    private readonly Lock _lock = new();
    private readonly Func<float[]> _render;

    /// <summary>Whether the samples stay in memory. Those of long pieces don't, after the last voice that plays them has ended.</summary>
    private readonly bool _isKept;
    private readonly WeakReference<float[]> _weakSamples = new(null!);
    private float[]? _samples;
    private Task? _rendering;

    /// <param name="room">The amount of small-room reverb.</param>
    /// <param name="isSeamless">For loops: whether the end blends into the beginning.</param>
    public Sound(float seconds, Func<float, float> recipe, float room = 0, bool isSeamless = false)
    {
        Seconds = seconds;
        Recipe = recipe;
        _render = () => Render(seconds, recipe, room, isSeamless);
        _isKept = true;
    }

    /// <summary>
    /// Creates a long piece that is rendered as a whole and played in a loop. It only takes memory while it is being played.
    /// </summary>
    public Sound(float seconds, Func<float[]> score, float room = 0)
    {
        Seconds = seconds;
        _render = () =>
        {
            var samples = score();
            if (room > 0) Reverb.Add(samples, room, isSeamless: true);
            return samples;
        };
    }

    /// <summary>Whether the samples are ready.</summary>
    public bool IsRendered => Rendered != null;

    public float Seconds { get; }

    /// <summary>Returns the sample at a given second. Null for a long piece.</summary>
    internal Func<float, float>? Recipe { get; }

    /// <summary>The samples, if they have been rendered and are still in memory.</summary>
    private float[]? Rendered
    {
        get
        {
            if (_samples != null) return _samples;
            return _weakSamples.TryGetTarget(out var samples) ? samples : null;
        }
    }

    /// <summary>Returns the samples, after rendering them if they aren't ready.</summary>
    public float[] Render()
    {
        lock (_lock)
        {
            if (Rendered is { } ready) return ready;
            var samples = _render();
            _weakSamples.SetTarget(samples);
            if (_isKept) _samples = samples;
            return samples;
        }
    }

    /// <summary>Returns the samples if they are ready. Otherwise, starts rendering them on another thread and returns null.</summary>
    internal float[]? RenderInBackground()
    {
        if (Rendered is { } samples) return samples;
        if (_rendering is not { IsCompleted: false }) _rendering = Task.Run(Render);
        return null;
    }

    private static float[] Render(float seconds, Func<float, float> recipe, float room, bool isSeamless)
    {
        var samples = new float[(int)(seconds * SampleRate)];
        for (var i = 0; i < samples.Length; i++) samples[i] = recipe(i / (float)SampleRate);
        if (room > 0) Reverb.Add(samples, room, isSeamless);
        foreach (ref var sample in samples.AsSpan()) sample = Math.Clamp(sample, -1, 1);
        if (isSeamless) return samples;

        // Fade both ends, so that no sound begins or ends with a click.
        var maxLength = samples.Length / 4;
        var rise = Math.Min(maxLength, (int)(FadeInSeconds * SampleRate));
        var fall = Math.Min(maxLength, (int)(FadeOutSeconds * SampleRate));
        for (var i = 0; i < rise; i++) samples[i] *= i / (float)rise;
        for (var i = 0; i < fall; i++) samples[^(i + 1)] *= i / (float)fall;
        return samples;
    }
}
