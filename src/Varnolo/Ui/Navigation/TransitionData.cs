using Stagix;

namespace Varnolo.Ui.Navigation;

/// <summary>How one view gives way to another.</summary>
public enum ViewTransition { Bounce, SlideLeft, SlideRight, SlideUp, SlideDown, Fade, Scale }

/// <param name="OnClip">Played by the view that comes; null lets it appear at once.</param>
/// <param name="OffClip">Played by the view that goes.</param>
public readonly record struct TransitionDataSet(ViewTransition TransitionKey, Clip? OnClip, Clip? OffClip);

/// <summary>The motions that a part of the screen has for its views.</summary>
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
