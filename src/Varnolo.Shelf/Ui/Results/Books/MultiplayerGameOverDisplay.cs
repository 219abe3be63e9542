using Stagix;
using Varnolo.Art;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players;
using Varnolo.Players.SaveGame;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Toolkit;
using Varnolo.Ui.Widgets;

namespace Varnolo.Ui.Results.Books;

/// <summary>Shows the result of a duel: the change in trophies, and the coins won or the life lost.</summary>
internal sealed partial class MultiplayerGameOverDisplay : GameOverDisplay
{
    private const float ResultDelay = .5f;

    private readonly Label[] _trophyChangeTexts = [new(Typography.Bold(Typography.Title)), new(Typography.Bold(Typography.Title))];
    private readonly Label _coinRewardText = new(Typography.Bold(Typography.Title));
    private readonly Stagenode _lifeConsequence = BuildAmount(TreasureArt.Heart, new(Phrases.DuelLoss(1), Typography.Bold(Typography.Title)), 150);

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial UIService UIService { get; }

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType.PvP);

    public override void OnGameModeEnd(GameMode gameMode, GameResults results) => ShowResults(results);

    public void ShowResults(GameResults results)
    {
        foreach (var text in _trophyChangeTexts)
            text.Phrase = results.TrophiesEarned < 0 ? Phrases.DuelLoss(-results.TrophiesEarned) : Phrases.DuelGain(results.TrophiesEarned);
        _coinRewardText.Phrase = Phrases.DuelGain(results.CoinsEarned);
        _lifeConsequence.Active = !Lives.IsInfinite;
        Callback.After(ResultDelay).Then(() => ShowResults(results, CharacterManager.Player));
    }

    public void OnTapLeave() => Close().Then(() => UIService.GoToMenu(GameMenu.Pvp));

    protected override IEnumerable<Stagenode> BuildOutcome(bool isWon) =>
    [
        BuildAmount(LeagueArt.Trophy, _trophyChangeTexts[isWon ? 0 : 1], -150),
        isWon ? BuildAmount(TreasureArt.Coin, _coinRewardText, 150) : _lifeConsequence,
    ];

    protected override MainButton BuildButton() => new(Phrases.ButtonContinue, OnTapLeave);

    private static Stagenode BuildAmount(Sprite icon, Label amount, float x) => new("Sum", Rect.Around(x, -172, 260, 96))
    {
        new Stagenode("Thing", Rect.Around(-76, 0, 88, 88)) { new Picture(icon) },
        new Stagenode("Amount", Rect.Around(50, 0, 150, 72)) { amount },
    };
}
