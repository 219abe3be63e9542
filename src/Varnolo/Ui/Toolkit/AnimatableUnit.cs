using Stagix;

namespace Varnolo.Ui.Toolkit;

/// <summary>One of several animations that play together, for example when a page appears.</summary>
/// <param name="SkipAwait">Plays the animation without waiting for it.</param>
internal sealed record AnimatableUnit(Animatable? Animatable, Clip? AnimationClip, bool Reverse = false, bool SkipAwait = false)
{
    private float Time => AnimationClip == null ? 0 : AnimationClip.Duration + (Animatable?.Delay ?? 0);

    /// <summary>Plays all units. The returned callback is called when the longest one ends.</summary>
    public static Callback PlaySet(IEnumerable<AnimatableUnit> units)
    {
        var result = Callback.Instant;
        var maxTime = 0f;
        foreach (var unit in units)
        {
            if (unit.Animatable == null) continue;
            var handle = unit.Play();
            if (unit.SkipAwait || unit.Time <= maxTime) continue;
            result = handle;
            maxTime = unit.Time;
        }
        return result;
    }

    public static void PrepareSet(IEnumerable<AnimatableUnit> units)
    {
        foreach (var unit in units) unit.Prepare();
    }

    public Callback Play()
    {
        if (Animatable?.CanPlay() != true) return Callback.Instant;
        return Reverse ? Animatable.PlayReverse(AnimationClip) : Animatable.PlayForward(AnimationClip);
    }

    public void Prepare() => Animatable?.PrepareFor(AnimationClip, Reverse);

    public void SetFirstFrame() => Animatable?.SetFirstFrame(AnimationClip);

    public void SetLastFrame() => Animatable?.SetLastFrame(AnimationClip);
}
