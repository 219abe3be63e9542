namespace Varnolo.Ui.Toolkit.Pages;

internal static class TransitionAnimatableExtensions
{
    extension(TransitionAnimatable animations)
    {
        /// <summary>Whether there is an animation to wait for after the book has opened the page.</summary>
        public bool HasAfter() => animations.StartPageTransitions.Any(static unit => !unit.SkipAwait);
    }
}
