namespace Stagix;

/// <summary>A point of a curve, with the slopes before and after it. An infinite slope keeps the value constant until the next point.</summary>
public readonly record struct CurveKey(float Time, float Value, float InSlope = 0, float OutSlope = 0)
{
    /// <summary>Returns a key at which the curve has no corner.</summary>
    public static CurveKey At(float time, float value, float slope = 0) => new(time, value, slope, slope);
}

public enum CurveWrap { Clamp, Loop, PingPong }

/// <summary>A value over time, smooth between its keys.</summary>
public sealed class Curve(params CurveKey[] keys)
{
    public static readonly Curve Linear = new(CurveKey.At(0, 0, slope: 1), CurveKey.At(1, 1, slope: 1));
    public static readonly Curve EaseIn = new(CurveKey.At(0, 0), CurveKey.At(1, 1, slope: 2));
    public static readonly Curve EaseOut = new(CurveKey.At(0, 0, slope: 2), CurveKey.At(1, 1));
    public static readonly Curve EaseInOut = new(CurveKey.At(0, 0), CurveKey.At(1, 1));

    /// <summary>Moves fast, overshoots slightly and returns. Used whenever something in the game comes to rest.</summary>
    public static readonly Curve Settle = new(CurveKey.At(0, 0, slope: 4), CurveKey.At(.55f, 1.08f), CurveKey.At(1, 1));

    public IReadOnlyList<CurveKey> Keys => keys;

    public CurveWrap Wrap { get; init; }

    public float Duration => keys.Length == 0 ? 0 : keys[^1].Time;

    /// <summary>Returns a smooth curve through these points. It's level at each of them, so it never goes beyond their values.</summary>
    public static Curve Through(params (float Time, float Value)[] points) =>
        new(Array.ConvertAll(points, static point => new CurveKey(point.Time, point.Value)));

    /// <summary>Returns a curve between two values that has the shape of another curve, by default <see cref="EaseInOut"/>.</summary>
    public static Curve Between(float from, float to, float seconds, Curve? like = null, float delay = 0)
    {
        var shape = (like ?? EaseInOut).Keys;
        var scale = to - from;
        CurveKey[] scaledKeys = [.. shape.Select(key => new CurveKey(
            delay + key.Time * seconds, from + key.Value * scale, key.InSlope * scale / seconds, key.OutSlope * scale / seconds))];
        return new(scaledKeys);
    }

    public float Evaluate(float time)
    {
        if (keys.Length == 0) return 0;
        time = Fold(time);
        if (time < keys[0].Time) return keys[0].Value;
        for (var i = 1; i < keys.Length; i++)
        {
            if (time >= keys[i].Time) continue;
            return Interpolate(keys[i - 1], keys[i], time);
        }
        return keys[^1].Value;
    }

    /// <summary>Returns the value between two keys, on the cubic curve that has the given values and slopes at both ends.</summary>
    private static float Interpolate(in CurveKey a, in CurveKey b, float time)
    {
        if (float.IsInfinity(a.OutSlope) || float.IsInfinity(b.InSlope)) return a.Value;
        var width = b.Time - a.Time;
        var t = (time - a.Time) / width;
        var t2 = t * t;
        var t3 = t * t * t;
        return (2 * t3 - 3 * t2 + 1) * a.Value + (t3 - 2 * t2 + t) * width * a.OutSlope
            + (3 * t2 - 2 * t3) * b.Value + (t3 - t2) * width * b.InSlope;
    }

    /// <summary>Converts a time to one between 0 and the curve's duration, if the curve repeats.</summary>
    private float Fold(float time)
    {
        if (Wrap == CurveWrap.Clamp || Duration <= 0) return time;
        var rounds = time / Duration;
        var wholeRounds = MathF.Floor(rounds);
        var share = rounds - wholeRounds;
        var runsBackward = Wrap == CurveWrap.PingPong && (int)wholeRounds % 2 != 0;
        return (runsBackward ? 1 - share : share) * Duration;
    }
}
