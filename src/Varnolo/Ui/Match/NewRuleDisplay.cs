/*
 * Shows the text of the rule that the current level introduces, looked up anew each time the
 * display is enabled. The level leads to an unlock set, the set's key to a deck of slides, and the
 * deck to the text.
 */
using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Match.Session.Levels;
using Varnolo.Players;

namespace Varnolo.Ui.Match;

/// <summary>The rule that a level brings, in words, until the level has been won.</summary>
public sealed partial class NewRuleDisplay : StageletServiceReceiver
{
    private readonly Label _text = new(Words.Text) { Fit = TextFit.WrapAndShrink };

    [Injected] private partial GameModeManager? GameModeManager { get; }
    [Injected] private partial PlayerState PlayerState { get; }
    [Injected] private partial IBoardRulesUnlockConfigDataProvider BoardRules { get; }
    [Injected] private partial IBoardRulesSlidesConfigDataProvider Slides { get; }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_text);
    }

    // The menu comes with each match.
    protected override void OnEnable() => _text.Says = CombinedText.FromTable(FindRule()?.Body);

    /// <summary>
    /// Rank 0 stands for a level not yet won. Without a match, a level or a matching deck, the
    /// result is null.
    /// </summary>
    private Slide? FindRule() =>
        GameModeManager?.CurrentLevel is { } level && PlayerState.GetRank(level) == 0
        && BoardRules.TryGetRuleUnlockSetForLevel(level, out var set) && Slides.GetSlides(set.Key, out var deck)
            ? deck.Slides.MinBy(static slide => slide.Order) : null;
}
