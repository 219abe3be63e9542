namespace Varnolo.Core.Utilities;

/// <summary>Easing functions that return <c>start</c> at 0 and <c>end</c> at 1, and other small helpers for motion.</summary>
public static partial class Mathfx
{
    /// <summary>Overshoots the end like a rubber band and settles back.</summary>
    public static float Berp(float start, float end, float value)
    {
        var v = Math.Clamp(value, 0, 1);
        var progress = (MathF.Sin(v * MathF.PI * (.2f + 2.5f * v * v * v)) * MathF.Pow(1 - v, 2.2f) + v) * (1 + 1.2f * (1 - v));
        return start + (end - start) * progress;
    }

    /// <summary>Returns the height of a ball that bounces at even intervals, lower each time, and comes to rest at 1.</summary>
    public static float Bounce(float x, float bounceFrequency) => (1 - x) * MathF.Abs(MathF.Sin((x + 1) * bounceFrequency * MathF.PI));
}
