using Stagix;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Widgets;

/// <summary>Lights up what a newcomer is shown. Each light follows its target until it is put out.</summary>
/// <param name="highlighter">Builds a light. It comes and goes with the <see cref="Animatable"/> on it.</param>
public sealed class OnboardingDisplay(Stagemold highlighter) : Stagelet
{
    private readonly Dictionary<Stagenode, Stagenode> _highlights = [];

    public void OnHighlight(Stagenode target)
    {
        // One light is enough.
        OnUnHighlight(target);
        var highlight = highlighter.Instantiate(Node);
        _highlights[target] = highlight;
        Follow(target, highlight);
        highlight.Get<Animatable>()?.PlayForward();
    }

    public void OnUnHighlight(Stagenode target)
    {
        if (!_highlights.Remove(target, out var highlight)) return;
        (highlight.Get<Animatable>()?.PlayReverse() ?? Callback.Instant).WhenSettled(highlight.Destroy);
    }

    protected override void LateUpdate()
    {
        foreach (var (target, highlight) in _highlights) Follow(target, highlight);
    }

    private static void Follow(Stagenode target, Stagenode highlight) => highlight.WorldPosition = target.WorldPosition;
}
