namespace Stagix;

/// <summary>Adds the reverb of a small wooden room: a soft, short tail that makes a sound less mechanical.</summary>
internal static class Room
{
    private const float Echo = .8f;
    private const float Dullness = .5f;

    // The distances between its walls, in samples. They have no common divisor, so that the echoes don't coincide.
    private static readonly int[] Ways = [443, 523, 619, 739, 853, 967, 1103, 1249];

    /// <param name="share">The volume of the reverb relative to the sound itself.</param>
    /// <param name="isSeamless">Whether the tail of the end is heard at the beginning.</param>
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

        // Distributes what the walls return among all of them, without amplifying it.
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
