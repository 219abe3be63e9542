namespace Stagix;

/// <summary>Adds the reverb of a small wooden room: a soft, short tail that makes a sound less mechanical.</summary>
internal static class Reverb
{
    private const float Feedback = .8f;
    private const float Damping = .5f;

    // The lengths of the delay lines, in samples. They have no common divisor, so that the echoes don't coincide.
    private static readonly int[] Lengths = [443, 523, 619, 739, 853, 967, 1103, 1249];

    /// <param name="share">The volume of the reverb relative to the sound itself.</param>
    /// <param name="isSeamless">Whether the reverb of the end continues at the beginning, for loops.</param>
    public static void Add(Span<float> samples, float share, bool isSeamless)
    {
        var delayLines = Array.ConvertAll(Lengths, static length => new DelayLine(length));
        if (isSeamless)
            foreach (var sample in samples[^Math.Min(samples.Length, Sound.SampleRate)..]) Process(delayLines, sample);
        foreach (ref var sample in samples) sample += share * Process(delayLines, sample);
    }

    private static float Process(DelayLine[] delayLines, float sample)
    {
        var sum = 0f;
        foreach (var delayLine in delayLines) sum += delayLine.Read();

        // Feed the output back into all delay lines, without amplifying it.
        foreach (var delayLine in delayLines) delayLine.Write(sample + Feedback * (delayLine.Output - sum * 2 / delayLines.Length));
        return sum / delayLines.Length;
    }

    private sealed class DelayLine(int length)
    {
        private readonly float[] _buffer = new float[length];
        private int _at;

        public float Output { get; private set; }

        public float Read() => Output += (_buffer[_at] - Output) * (1 - Damping);

        public void Write(float sample)
        {
            _buffer[_at] = sample;
            if (++_at == _buffer.Length) _at = 0;
        }
    }
}
