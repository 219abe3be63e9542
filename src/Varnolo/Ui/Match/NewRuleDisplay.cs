using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;

namespace Varnolo.Ui.Match;

/// <summary>The rule that a level brings, in words, until the level has been won.</summary>
public sealed partial class NewRuleDisplay : StageletServiceReceiver
{
    private readonly Label _text = new(Words.Text) { Fit = TextFit.WrapAndShrink };

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial IBoardRulesSlidesConfigDataProvider Slides { get; }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_text);
    }

    // The menu comes with each match.
    protected override void OnEnable() => _text.Says = CombinedText.FromTable(FindRule()?.Body);

    private Slide? FindRule() =>
        BoardGameService?.VarnoloCoreService?.LastGameMatchData?.MatchParameters.Metadata is PvEMatchMetadata { HasPreviouslyCompleted: false, SagaLevel: var level }
        && BoardRules.TryGetRuleUnlockSetForLevel(level, out var set) && Slides.GetSlides(set.Key, out var deck)
            ? deck.Slides.MinBy(static slide => slide.Order) : null;
}
