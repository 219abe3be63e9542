/*
 * Listens for Saga games from Start until OnDestroy. When a duel starts, the opponent's level goes
 * into the label and the PopupBook on the same node opens; the end of the game hides it again.
 */
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Games;
using Varnolo.Players.Profiles;
using Varnolo.Ui.Toolkit.Pages;

namespace Varnolo.LegacyBoard;

/// <summary>Shows the opponent's level for as long as a match of the map runs.</summary>
public sealed partial class LevelDisplay(Label levelText) : StageletServiceReceiver, GameModeManager.GameModeListener
{
    [Injected] private partial GameModeManager GameModeManager { get; }

    public void OnGameModeStart(GameMode gameMode, GameParameters parameters)
    {
        // Other games, and duels whose opponent has no CharacterProfile, return here before the
        // label or the popup is touched.
        if ((gameMode as Duel)?.Opponent?.Profile is not CharacterProfile opponent) return;
        levelText.Says = CombinedText.Number(opponent.Level);
        Node.Get<PopupBook>()?.Popup();
    }

    public void OnGameModeEnd(GameMode gameMode, GameResults results) => Node.Get<PopupBook>()?.Hide();

    protected override void Start() => GameModeManager.AddGameModeListener(this, GameType.Saga);

    protected override void OnDestroy() => GameModeManager.RemoveGameModeListener(this);
}
