using Varnolo.Ui.Toolkit.Effects;

namespace Varnolo.Ui.Toolkit.Pages;

/// <summary>The animations and effects that a page plays before the book leaves it and after the book has opened it.</summary>
internal sealed class TransitionAnimatable : GComponent
{
    // These start the player's visit to the page: they play after the book has opened it.
    public IReadOnlyList<AnimatableUnit> StartPageTransitions { get; init; } = [];
    public IReadOnlyList<Effect> StartPageEffect { get; init; } = [];

    // These end the visit: they play before the book leaves the page.
    public IReadOnlyList<AnimatableUnit> EndPageTransitions { get; init; } = [];
    public IReadOnlyList<Effect> EndPageEffect { get; init; } = [];

    /// <summary>Whether the book must wait for an animation before it leaves the page.</summary>
    public bool HasBefore() => EndPageTransitions.Any(static unit => !unit.SkipAwait);

    /// <summary>Whether there is an animation to wait for after the book has opened the page.</summary>
    public bool HasAfter() => StartPageTransitions.Any(static unit => !unit.SkipAwait);

    /// <summary>Plays what ends the visit, before the book leaves the page.</summary>
    public Callback PlayBefore() => Play(EndPageEffect, EndPageTransitions);

    /// <summary>Plays what starts the visit, after the book has opened the page.</summary>
    public Callback PlayAfter() => Play(StartPageEffect, StartPageTransitions);

    /// <summary>Sets the poses from which the animations after the opening start.</summary>
    public void PrepareAnimations() => AnimatableUnit.PrepareSet(StartPageTransitions);

    private static Callback Play(IReadOnlyList<Effect> effects, IReadOnlyList<AnimatableUnit> units)
    {
        Effect.PlaySet(effects);
        return AnimatableUnit.PlaySet(units);
    }
}
