namespace Varnolo.Debug.Visits;

/// <summary>Random numbers for test code. They come from the game's generator, which is reseeded in replays, so every replay gets the same ones.</summary>
internal static class ProbexableRandom
{
    public static int Range(int min, int max) => Random.Range(min, max);

    public static float Range(float min, float max) => Random.Range(min, max);
}
