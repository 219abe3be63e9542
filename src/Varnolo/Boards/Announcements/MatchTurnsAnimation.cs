/*
 * Turns the match's moves into panel changes, and for a bot's move into a short busy period.
 * OnMove picks a panel by comparing the move's player with the local one, and PauseBeforeBot
 * stores a deadline on the stage clock. IsBusy only compares the clock with that deadline, so the
 * pause runs out by itself, without a timer or callback.
 */
using Stagix;
using Varnolo.Match.Engine;
using Varnolo.Ui.Widgets;

namespace Varnolo.Boards.Announcements;

/// <summary>
/// Shows whose turn it is with one of two panels. The panel bumps on an extra move. Before a bot's turn, the match
/// pauses briefly so that players notice the change.
/// </summary>
internal sealed class MatchTurnsAnimation : MatchFollower
{
    private const float PauseSeconds = .35f;

    /// <summary>
    /// In the time of the stage clock. A pause set at 10 seconds keeps IsBusy true until 10.35.
    /// </summary>
    private double _pauseEnd;

    public override bool IsBusy => Stage.Clock.Time < _pauseEnd;

    public required Stagenode TurnPanelPlayer { get; init; }
    public required Stagenode TurnPanelOpponent { get; init; }

    public override void OnMove(ProcessedMove processedMove)
    {
        if (!VarnoloCoreService.TryGetMatchParameters(out var match)) return;
        switch (processedMove.MovePlayed.MoveData)
        {
            case StartMatchMoveData or EndRoundMoveData:
                Show(null);
                break;
            case StartTurnMoveData turn:
                Show(turn.TurnPlayerId == match.PlayerId ? TurnPanelPlayer : TurnPanelOpponent);
                PauseBeforeBot(turn.TurnPlayerId, match);
                break;
            // Doesn't call Show, so the bump relies on the panel that the start of the turn has
            // made active.
            case ExtraMoveData turn:
                var panel = turn.TurnPlayerId == match.PlayerId ? TurnPanelPlayer : TurnPanelOpponent;
                panel.Get<ClipPlayer>()?.Play(Motions.Bump);
                PauseBeforeBot(turn.TurnPlayerId, match);
                break;
        }
    }

    protected override void StartFollowing() => Show(null);

    private void PauseBeforeBot(string? playerId, MatchParameters match)
    {
        if (match.GameMode == GameModeType.PvE && playerId == match.OpponentId) _pauseEnd = Stage.Clock.Time + PauseSeconds;
    }

    /// <summary>
    /// Null matches neither panel and therefore hides both.
    /// </summary>
    private void Show(Stagenode? panel)
    {
        TurnPanelPlayer.Active = panel == TurnPanelPlayer;
        TurnPanelOpponent.Active = panel == TurnPanelOpponent;
    }
}
