using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.Boards.Announcements;

/// <summary>Shows whose turn it is: one panel for each player, at most one at a time.</summary>
public sealed class MatchTurnsAnimation : MatchFollower
{
    public required Stagenode TurnPanelPlayer { get; init; }
    public required Stagenode TurnPanelOpponent { get; init; }

    public override void OnMove(ProcessedMove processedMove)
    {
        if (processedMove.MovePlayed.MoveData is StartMatchMoveData or EndRoundMoveData) Show(null);
        else if (processedMove.MovePlayed.MoveData is StartTurnMoveData turn && VarnoloCoreService.TryGetMatchParameters(out var parameters))
            Show(turn.TurnPlayerId == parameters.PlayerId ? TurnPanelPlayer : TurnPanelOpponent);
    }

    protected override void StartFollowing() => Show(null);

    private void Show(Stagenode? panel)
    {
        TurnPanelPlayer.Active = panel == TurnPanelPlayer;
        TurnPanelOpponent.Active = panel == TurnPanelOpponent;
    }
}
