using System.Runtime.CompilerServices;
using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>What happens at the end of a clip. By default the clip itself decides.</summary>
public enum WrapMode { Default, Once, Loop, PingPong }

/// <summary>Creates and caches copies of clips with a different wrap mode.</summary>
internal static class WrappedClip
{
    private static readonly ConditionalWeakTable<Clip, Clip> PlayedOnce = [], Looping = [], PingPong = [];

    public static bool IsEndless(Clip clip, WrapMode mode) => mode == WrapMode.Default ? clip.Loops : mode != WrapMode.Once;

    public static Clip Of(Clip clip, WrapMode mode) => mode switch
    {
        WrapMode.Once => PlayedOnce.GetValue(clip, static clip => new Clip([.. clip.Tracks]) { Duration = clip.Duration }),
        WrapMode.Loop => Looping.GetValue(clip, static clip => new Clip([.. clip.Tracks]) { Duration = clip.Duration, Loops = true }),
        WrapMode.PingPong => PingPong.GetValue(clip, MakePingPong),
        _ => clip,
    };

    private static Clip MakePingPong(Clip clip)
    {
        var tracks = clip.Tracks.Select(track => track with { Curve = ToPingPong(track.Curve, clip.Duration) });
        return new Clip([.. tracks]) { Duration = 2 * clip.Duration, Loops = true };
    }

    // All curves must reverse at the end of the clip, even those that finish earlier.
    private static Curve ToPingPong(Curve curve, float duration)
    {
        List<CurveKey> keys = [.. curve.Keys];
        if (keys.Count > 0 && curve.Duration < duration)
        {
            var last = keys[^1];
            keys[^1] = last with { OutSlope = 0 };
            keys.Add(new(duration, last.Value));
        }
        return new([.. keys]) { Wrap = CurveWrap.PingPong };
    }
}
