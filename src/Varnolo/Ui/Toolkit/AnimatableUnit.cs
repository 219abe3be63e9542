using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>One of several motions that play together, such as those with which a page says hello.</summary>
/// <param name="SkipAwait">It plays, but nobody waits for it.</param>
internal sealed record AnimatableUnit(Animatable? Animatable, Clip? AnimationClip, bool Reverse = false, bool SkipAwait = false)
{
    private float Time => AnimationClip == null ? 0 : AnimationClip.Duration + (Animatable?.Delay ?? 0);

    /// <summary>Plays all of them; the answer fires with the one that takes longest.</summary>
    public static Callback PlaySet(IEnumerable<AnimatableUnit> units)
    {
        var result = Callback.Instant;
        var longest = 0f;
        foreach (var unit in units)
        {
            if (unit.Animatable == null) continue;
            var handle = unit.Play();
            if (unit.SkipAwait || unit.Time <= longest) continue;
            result = handle;
            longest = unit.Time;
        }
        return result;
    }

    public static void PrepareSet(IEnumerable<AnimatableUnit> units)
    {
        foreach (var unit in units) unit.Prepare();
    }

    public Callback Play() =>
        Animatable?.CanPlay() != true ? Callback.Instant
        : Reverse ? Animatable.PlayReverse(AnimationClip) : Animatable.PlayForward(AnimationClip);

    public void Prepare() => Animatable?.PrepareFor(AnimationClip, Reverse);

    public void SetFirstFrame() => Animatable?.SetFirstFrame(AnimationClip);

    public void SetLastFrame() => Animatable?.SetLastFrame(AnimationClip);
}
