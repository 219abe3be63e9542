/*
 * Fills in the base class's result book for player-versus-player games. When such a game ends, the
 * amounts are written to the labels that BuildOutcome places on the pages, and after a short delay
 * the base class picks the page, plays its animation and notifies its listeners. The button on
 * each page leads back to the duel menu instead of requesting a rematch.
 */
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

    /// <summary>The horizontal positions of the two amounts below the score.</summary>
    private const float LeftX = -150, RightX = 150;

    private static readonly TextStyle AmountStyle = Typography.Bold(FontSize.Title);

    /// <summary>
    /// Trophies need two labels, because they appear on both the victory and the loss page, and
    /// each page has its own nodes.
    /// </summary>
    private readonly Label _trophiesWonText = new(AmountStyle), _trophiesLostText = new(AmountStyle), _coinRewardText = new(AmountStyle);
    private readonly Stagenode _lifeConsequence = BuildAmount(TreasureArt.Heart, new Label(Phrases.DuelLoss(1), AmountStyle), RightX);

    [Injected] private partial CharacterManager CharacterManager { get; }
    [Injected] private partial Lives Lives { get; }
    [Injected] private partial UIService UIService { get; }

    protected override GameParametersCondition GameParametersCondition => GameConditions.IsType(GameType.PvP);

    public override void OnGameModeEnd(GameMode gameMode, GameResults results) => ShowResults(results);

    public void ShowResults(GameResults results)
    {
        // The sign picks the phrase, and a loss is passed on as a positive amount: -12 becomes
        // DuelLoss(12), while 0 and 12 become gains.
        var trophyChange = results.TrophiesEarned < 0 ? Phrases.DuelLoss(-results.TrophiesEarned) : Phrases.DuelGain(results.TrophiesEarned);
        _trophiesWonText.Phrase = trophyChange;
        _trophiesLostText.Phrase = trophyChange;
        _coinRewardText.Phrase = Phrases.DuelGain(results.CoinsEarned);
        _lifeConsequence.Active = !Lives.IsInfinite;
        // This calls the base class's overload with two parameters, so it is not recursive.
        Callback.After(ResultDelay).Then(() => ShowResults(results, CharacterManager.Player));
    }

    public void OnTapLeave() => Close().Then(() => UIService.GoToMenu(GameMenu.Pvp));

    protected override IEnumerable<Stagenode> BuildOutcome(bool isWon) => isWon
        ? [BuildAmount(LeagueArt.Trophy, _trophiesWonText, LeftX), BuildAmount(TreasureArt.Coin, _coinRewardText, RightX)]
        : [BuildAmount(LeagueArt.Trophy, _trophiesLostText, LeftX), _lifeConsequence];

    protected override MainButton BuildButton() => new(Phrases.ButtonContinue, OnTapLeave);

    /// <summary>
    /// At LeftX and RightX, the sums of width 260 span -280 to -20 and 20 to 280, which leaves a
    /// gap of 40.
    /// </summary>
    private static Stagenode BuildAmount(Sprite icon, Label amount, float x) => new("Sum", Rect.Around(x, -172, 260, 96))
    {
        new Stagenode("Thing", Rect.Around(-76, 0, 88, 88)) { new Picture(icon) },
        new Stagenode("Amount", Rect.Around(50, 0, 150, 72)) { amount },
    };
}
