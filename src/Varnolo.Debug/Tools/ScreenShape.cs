/*
 * Reduces width and height by their common divisor and adds their quotient as a decimal.
 */
namespace Varnolo.Debug.Tools;

/// <summary>Formats screen sizes and proportions for testers.</summary>
internal static class ScreenShape
{
    /// <summary>
    /// Euclid's algorithm: 1080 and 2400 pass through 240 and end at 120, giving 9:20.
    /// </summary>
    public static int GreatestCommonDivisor(int a, int b)
    {
        while (b != 0) (a, b) = (b, a % b);
        return a;
    }

    /// <summary>For example "1080x2400 Windowed 9:20 0.450".</summary>
    public static string Describe(int width, int height, bool fillsScreen) =>
        $"{width}x{height} {(fillsScreen ? "FullScreen" : "Windowed")} {Ratio(width, height)}";

    public static string Ratio(int width, int height)
    {
        // Two zero sizes have divisor 0, which would make the integer divisions throw.
        var divisor = Math.Max(1, GreatestCommonDivisor(width, height));
        return $"{width / divisor}:{height / divisor} {width / (float)Math.Max(1, height):F3}";
    }
}
