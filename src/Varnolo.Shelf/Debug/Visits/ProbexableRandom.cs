namespace Varnolo.Debug.Visits;

/// <summary>Draws for test code, from the source that a replay seeds again.</summary>
internal static class ProbexableRandom
{
    public static int Range(int min, int max) => Random.Range(min, max);

    public static float Range(float min, float max) => Random.Range(min, max);
}
