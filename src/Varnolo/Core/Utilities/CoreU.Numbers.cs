namespace Varnolo.Core.Utilities;

/// <summary>Stateless helper functions for numbers, strings, time, versions, chance, positions and paths.</summary>
public static partial class CoreU
{
    /// <summary>Returns the remainder, which is never negative: −1 gives the last number of the cycle.</summary>
    public static int Cycle(int value, int within)
    {
        var remainder = value % within;
        return remainder < 0 ? remainder + within : remainder;
    }

    /// <summary>Eases in and out.</summary>
    public static float Ease(float alpha) => alpha < .5f ? 4 * alpha * alpha * alpha : 1 - MathF.Pow(2 - 2 * alpha, 3) / 2;
}
