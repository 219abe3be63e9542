namespace Stagix;

/// <summary>
/// A sound as a recipe: a function from seconds to a sample between −1 and 1. It is rendered once, when it is first
/// needed.
/// </summary>
/// <param name="room">How much of a small room is heard around it.</param>
/// <param name="isSeamless">For what is played round and round: its end leads into its beginning.</param>
public sealed class Sound(float seconds, Func<float, float> recipe, float room = 0, bool isSeamless = false)
{
    public const int SampleRate = 48000;

    private readonly Lazy<float[]> _samples = new(() => Render(seconds, recipe, room, isSeamless));

    public float Seconds { get; } = seconds;

    /// <summary>Whether it has been needed yet.</summary>
    public bool IsRendered => _samples.IsValueCreated;

    internal float[] Samples => _samples.Value;

    private static float[] Render(float seconds, Func<float, float> recipe, float room, bool isSeamless)
    {
        var samples = new float[(int)(seconds * SampleRate)];
        for (var i = 0; i < samples.Length; i++) samples[i] = recipe(i / (float)SampleRate);
        if (room > 0) Room.Add(samples, room, isSeamless);
        foreach (ref var sample in samples.AsSpan()) sample = Math.Clamp(sample, -1, 1);
        if (isSeamless) return samples;

        // Whatever the recipe does, no sound begins or ends with a click.
        var (rise, fall) = (Math.Min(samples.Length / 4, SampleRate / 500), Math.Min(samples.Length / 4, SampleRate / 25));
        for (var i = 0; i < rise; i++) samples[i] *= i / (float)rise;
        for (var i = 0; i < fall; i++) samples[^(i + 1)] *= i / (float)fall;
        return samples;
    }
}
