namespace Stagix;

/// <summary>Adds the reverb of a small wooden room: a soft, short tail that makes a sound less mechanical.</summary>
internal static class Reverb
{
    /// <summary>How much of each echo is reflected again.</summary>
    private const float Feedback = .8f;

    /// <summary>How much the walls absorb of high pitches, from 0 to 1.</summary>
    private const float Damping = .5f;

    // The lengths of the delay lines, in samples. They have no common divisor, so that the echoes don't coincide.
    private static readonly int[] Lengths = [443, 523, 619, 739, 853, 967, 1103, 1249];

    /// <param name="share">The volume of the reverb relative to the sound itself.</param>
    /// <param name="isSeamless">Whether the reverb of the end continues at the beginning, for loops.</param>
    public static void Add(Span<float> samples, float share, bool isSeamless)
    {
        var delayLines = Array.ConvertAll(Lengths, static length => new DelayLine(length));
        if (isSeamless)
        {
            // Begin with the reverb of the last second.
            var lastSecond = samples[^Math.Min(samples.Length, Sound.SampleRate)..];
            foreach (var sample in lastSecond) Process(delayLines, sample);
        }
        foreach (ref var sample in samples) sample += share * Process(delayLines, sample);
    }

    /// <summary>Feeds the next sample into the delay lines, and returns their echo.</summary>
    private static float Process(DelayLine[] delayLines, float sample)
    {
        var sum = 0f;
        foreach (var delayLine in delayLines)
        {
            delayLine.Advance();
            sum += delayLine.Output;
        }

        // Feed the output back into all delay lines, without amplifying it.
        foreach (var delayLine in delayLines) delayLine.Write(sample + Feedback * (delayLine.Output - sum * 2 / delayLines.Length));
        return sum / delayLines.Length;
    }

    /// <summary>Returns each sample after a fixed time, and softens it like a wall.</summary>
    private sealed class DelayLine(int length)
    {
        private readonly float[] _buffer = new float[length];

        /// <summary>The index of the oldest sample, which the next one replaces.</summary>
        private int _oldest;

        public float Output { get; private set; }

        /// <summary>Moves the output towards the oldest sample.</summary>
        public void Advance() => Output += (_buffer[_oldest] - Output) * (1 - Damping);

        public void Write(float sample)
        {
            _buffer[_oldest] = sample;
            _oldest++;
            if (_oldest == _buffer.Length) _oldest = 0;
        }
    }
}
