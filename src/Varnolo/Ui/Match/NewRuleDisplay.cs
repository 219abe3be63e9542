using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Levels;

namespace Varnolo.Ui.Match;

/// <summary>The rule that a level brings, in words, until the level has been won.</summary>
public sealed class NewRuleDisplay : StageletServiceReceiver
{
    private readonly Label _text = new("", Words.Text) { Fit = TextFit.WrapAndShrink };
    private IBoardGameService _boardGameService = null!;
    private IBoardRulesUnlockConfigDataProvider _boardRules = null!;
    private IBoardRulesSlidesConfigDataProvider _slides = null!;

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver)
    {
        dependencyResolver.Inject(out _boardGameService);
        dependencyResolver.Inject(out _boardRules);
        dependencyResolver.Inject(out _slides);
    }

    protected override void Awake()
    {
        base.Awake();
        Node.Add(_text);
    }

    // The menu comes with each match.
    protected override void OnEnable() => _text.Text = FindRule()?.Body ?? "";

    private Slide? FindRule() =>
        _boardGameService?.VarnoloCoreService?.LastGameMatchData?.MatchParameters.Metadata is PvEMatchMetadata { HasPreviouslyCompleted: false, SagaLevel: var level }
        && _boardRules.TryGetRuleUnlockSetForLevel(level, out var set) && _slides.GetSlides(set.Key, out var deck)
            ? deck.Slides.MinBy(static slide => slide.Order) : null;
}
