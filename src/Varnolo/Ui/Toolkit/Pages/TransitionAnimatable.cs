using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The animations and effects that a page plays before the book leaves it and after the book has opened it.</summary>
internal sealed class TransitionAnimatable : GComponent
{
    // Before the book leaves this page, at the end of the player's visit:

    public IReadOnlyList<AnimatableUnit> EndPageTransitions { get; init; } = [];
    public IReadOnlyList<Effect> EndPageEffect { get; init; } = [];

    /// <summary>Whether the book must wait for an animation before it leaves the page.</summary>
    public bool HasBefore() => EndPageTransitions.Any(static unit => !unit.SkipAwait);

    public Callback PlayBefore() => Play(EndPageEffect, EndPageTransitions);

    // After the book has opened this page, at the start of the visit:

    public IReadOnlyList<AnimatableUnit> StartPageTransitions { get; init; } = [];
    public IReadOnlyList<Effect> StartPageEffect { get; init; } = [];

    /// <summary>Sets the poses from which the animations start. Called before the page becomes visible.</summary>
    public void PrepareAnimations() => AnimatableUnit.PrepareSet(StartPageTransitions);

    public Callback PlayAfter() => Play(StartPageEffect, StartPageTransitions);

    private static Callback Play(IReadOnlyList<Effect> effects, IReadOnlyList<AnimatableUnit> units)
    {
        Effect.PlaySet(effects);
        return AnimatableUnit.PlaySet(units);
    }
}
