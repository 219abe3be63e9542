namespace Varnolo.Core.Utilities;

/// <summary>Curves for motion, each from <c>start</c> at 0 to <c>end</c> at 1.</summary>
public static partial class Mathfx
{
    /// <summary>Overshoots the end like a rubber band and settles back.</summary>
    public static float Berp(float start, float end, float value)
    {
        var v = Math.Clamp(value, 0, 1);
        var way = (MathF.Sin(v * MathF.PI * (.2f + 2.5f * v * v * v)) * MathF.Pow(1 - v, 2.2f) + v) * (1 + 1.2f * (1 - v));
        return start + (end - start) * way;
    }

    /// <summary>The height of a ball that comes to rest; each bounce is lower than the one before.</summary>
    public static float Bounce(float x, float bounceFrequency) => (1 - x) * MathF.Abs(MathF.Sin((x + 1) * bounceFrequency * MathF.PI));
}
