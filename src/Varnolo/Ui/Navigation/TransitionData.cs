using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>How one view replaces another.</summary>
public enum ViewTransition { Bounce, SlideLeft, SlideRight, SlideUp, SlideDown, Fade, Scale }

/// <param name="OnClip">The animation of the new view. Null to show it immediately.</param>
/// <param name="OffClip">The animation of the old view.</param>
public readonly record struct TransitionDataSet(ViewTransition TransitionKey, Clip? OnClip, Clip? OffClip);

/// <summary>The transitions available to a region of the screen.</summary>
public sealed class TransitionData(params TransitionDataSet[] transitionDataSets)
{
    public IReadOnlyList<TransitionDataSet> TransitionDataSets => transitionDataSets;

    public TransitionDataSet GetTransition(ViewTransition transitionKey)
    {
        foreach (var set in transitionDataSets)
            if (set.TransitionKey == transitionKey) return set;
        throw new InvalidOperationException($"No transition found for {transitionKey}");
    }
}
