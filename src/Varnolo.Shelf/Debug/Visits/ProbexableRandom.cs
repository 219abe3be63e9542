namespace Varnolo.Debug.Visits;

/// <summary>Random numbers for test code, from the generator that a replay reseeds.</summary>
internal static class ProbexableRandom
{
    public static int Range(int min, int max) => Random.Range(min, max);

    public static float Range(float min, float max) => Random.Range(min, max);
}
