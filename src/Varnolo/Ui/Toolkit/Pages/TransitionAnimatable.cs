using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The animations and effects that a page plays before the book leaves it and after the book has opened it.</summary>
internal sealed class TransitionAnimatable : GComponent
{
    public IReadOnlyList<AnimatableUnit> StartPageTransitions { get; init; } = [];
    public IReadOnlyList<AnimatableUnit> EndPageTransitions { get; init; } = [];
    public IReadOnlyList<Effect> StartPageEffect { get; init; } = [];
    public IReadOnlyList<Effect> EndPageEffect { get; init; } = [];

    /// <summary>Whether the book must wait for an animation before it leaves the page.</summary>
    public bool HasBefore() => EndPageTransitions.Any(static unit => !unit.SkipAwait);

    public bool HasAfter() => StartPageTransitions.Any(static unit => !unit.SkipAwait);

    public Callback PlayBefore() => Play(EndPageEffect, EndPageTransitions);

    public Callback PlayAfter() => Play(StartPageEffect, StartPageTransitions);

    public void PrepareAnimations() => AnimatableUnit.PrepareSet(StartPageTransitions);

    private static Callback Play(IReadOnlyList<Effect> effects, IReadOnlyList<AnimatableUnit> units)
    {
        Effect.PlaySet(effects);
        return AnimatableUnit.PlaySet(units);
    }
}
