namespace Stagix;

/// <summary>
/// A sound as a recipe: a function from seconds to a sample between −1 and 1. It is rendered once, when it is first
/// needed.
/// </summary>
public sealed class Sound(float seconds, Func<float, float> recipe)
{
    public const int SampleRate = 48000;

    private readonly Lazy<float[]> _samples = new(() => Render(seconds, recipe));

    public float Seconds { get; } = seconds;

    internal bool IsRendered => _samples.IsValueCreated;

    internal float[] Samples => _samples.Value;

    private static float[] Render(float seconds, Func<float, float> recipe)
    {
        var samples = new float[(int)(seconds * SampleRate)];
        for (var i = 0; i < samples.Length; i++) samples[i] = Math.Clamp(recipe(i / (float)SampleRate), -1, 1);

        // Whatever the recipe does, no sound begins or ends with a click.
        var fade = Math.Min(samples.Length / 2, SampleRate / 500);
        for (var i = 0; i < fade; i++)
        {
            samples[i] *= i / (float)fade;
            samples[^(i + 1)] *= i / (float)fade;
        }
        return samples;
    }
}
