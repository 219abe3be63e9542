namespace Stagix;

/// <summary>A small wooden room. What sounds in it gathers a soft, short tail, and sounds less like a machine.</summary>
internal static class Room
{
    private const float Echo = .8f;
    private const float Dullness = .5f;

    // The ways between its walls, in samples; without a common divisor they don't ring together.
    private static readonly int[] Ways = [443, 523, 619, 739, 853, 967, 1103, 1249];

    /// <param name="share">How loud the room is beside the sound itself.</param>
    /// <param name="isSeamless">Whether the tail of the end is to be heard at the beginning.</param>
    public static void Add(Span<float> samples, float share, bool isSeamless)
    {
        var walls = Array.ConvertAll(Ways, static way => new Wall(way));
        if (isSeamless)
            foreach (var sample in samples[^Math.Min(samples.Length, Sound.SampleRate)..]) Answer(walls, sample);
        foreach (ref var sample in samples) sample += share * Answer(walls, sample);
    }

    private static float Answer(Wall[] walls, float sample)
    {
        var sum = 0f;
        foreach (var wall in walls) sum += wall.Listen();

        // What the walls return is shared among them anew, and nothing grows on its way.
        foreach (var wall in walls) wall.Send(sample + Echo * (wall.Heard - sum * 2 / walls.Length));
        return sum / walls.Length;
    }

    private sealed class Wall(int way)
    {
        private readonly float[] _underway = new float[way];
        private int _at;

        public float Heard { get; private set; }

        public float Listen() => Heard += (_underway[_at] - Heard) * (1 - Dullness);

        public void Send(float sample)
        {
            _underway[_at] = sample;
            if (++_at == _underway.Length) _at = 0;
        }
    }
}
