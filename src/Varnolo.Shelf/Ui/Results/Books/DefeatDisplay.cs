using Stagix;
using Varnolo.Art;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Toolkit;

namespace Varnolo.Ui.Results.Books;

/// <summary>Shows a defeat, and animates the loss of a life if the level costs one.</summary>
internal sealed partial class DefeatDisplay : StageletServiceReceiver
{
    private const float LossDelay = .45f, LossDuration = .5f;

    private readonly LivesLine _lives = new();
    private bool _displayed;

    [Injected] private partial ISagaLivesConfigProvider SagaLivesConfig { get; }
    [Injected] private partial Lives Lives { get; }

    public Stagenode Build() => new("Defeat")
    {
        this,
        new Stagenode("Headline", ResultPanel.Headline)
        {
            new Label(Phrases.DefeatTitle, Typography.Bold(FontSize.Headline)) { Fit = TextFit.Shrink },
        },
        _lives.In(Rect.Around(0, -172, 680, 128)),
    };

    /// <summary>Prepares the display for the next defeat.</summary>
    public void Reset() => _displayed = false;

    /// <summary>Shows the defeat. The returned callback is called when the animation ends, or immediately if no life is lost.</summary>
    public Callback DisplayDefeat(GameResults gameResults)
    {
        if (_displayed || !HasCostLife(gameResults)) return Callback.Instant;
        _displayed = true;
        _lives.Prepare(Lives.GetSnapshot(), SagaLivesConfig.MaxSagaLives);
        var shown = new Callback();
        Callback.After(LossDelay).Then(() =>
        {
            _lives.Lose();
            Callback.After(LossDuration).Then(shown.Call);
        });
        return shown;
    }

    protected override void OnEnable()
    {
        if (!_displayed) _lives.Clear();
    }

    private bool HasCostLife(GameResults gameResults)
    {
        var opponent = gameResults.GetOpponentProfile<CharacterProfile>();
        return opponent != null && opponent.Level > SagaLivesConfig.MaxSafeLevel;
    }
}
