namespace Stagix;

/// <summary>Adds the reverb of a small wooden room: a soft, short tail that makes a sound less mechanical.</summary>
internal static class Reverb
{
    private const float Echo = .8f;
    private const float Dullness = .5f;

    // The distances between its walls, in samples. They have no common divisor, so that the echoes don't coincide.
    private static readonly int[] Ways = [443, 523, 619, 739, 853, 967, 1103, 1249];

    /// <param name="share">The volume of the reverb relative to the sound itself.</param>
    /// <param name="isSeamless">Whether the tail of the end is heard at the beginning.</param>
    public static void Add(Span<float> samples, float share, bool isSeamless)
    {
        var delayLines = Array.ConvertAll(Ways, static way => new DelayLine(way));
        if (isSeamless)
            foreach (var sample in samples[^Math.Min(samples.Length, Sound.SampleRate)..]) Answer(delayLines, sample);
        foreach (ref var sample in samples) sample += share * Answer(delayLines, sample);
    }

    private static float Answer(DelayLine[] delayLines, float sample)
    {
        var sum = 0f;
        foreach (var delayLine in delayLines) sum += delayLine.Listen();

        // Distributes what the walls return among all of them, without amplifying it.
        foreach (var delayLine in delayLines) delayLine.Send(sample + Echo * (delayLine.Output - sum * 2 / delayLines.Length));
        return sum / delayLines.Length;
    }

    private sealed class DelayLine(int way)
    {
        private readonly float[] _underway = new float[way];
        private int _at;

        public float Output { get; private set; }

        public float Listen() => Output += (_underway[_at] - Output) * (1 - Dullness);

        public void Send(float sample)
        {
            _underway[_at] = sample;
            if (++_at == _underway.Length) _at = 0;
        }
    }
}
