using Varnolo.Core.Services;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older;
using Varnolo.Players.Loadouts;
using Varnolo.Tracking;
using Varnolo.Tracking.Game;

namespace Varnolo.LegacyBoard;

/// <summary>Tracks games on the older board for analytics and crash reports.</summary>
internal sealed partial class BoardTracking : StageletServiceReceiver
{
    private readonly BoardFlow _board;

    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IGameActivityTrackerService Activity { get; }
    [Injected] private partial GameTracking GameTracking { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }

    public BoardTracking(BoardFlow board)
    {
        _board = board;
        board.OnPlayed += Count;
        board.OnRoundWon += winner =>
        {
            if (board.Terms?.Rounds > 1) TrackingManager.TrackRound(board.Standings.Round, winner.IsPlayerControlled);
        };
        board.OnAiTimedOut += () => TrackingManager.LogAiComputedTimedOut();
        board.OnChanged += Describe;
    }

    /// <summary>Describes the current game for crash reports.</summary>
    private void Describe()
    {
        if (!_board.IsTurn) return;
        CrashReporter.RegisterBoard(_board.Players.Select(static player => ((IEnumerable<int>)player.CountPits(), player.Score)));
        InventoryManager.ReportLoadout();
    }

    private void Count(Player player, BoardMove move, IReadOnlyList<BoardStep> steps)
    {
        var isOwn = player.IsPlayerControlled;
        var store = _board.CountStore(player);
        if (move.IsSow) TrackingManager.TrackMove(isOwn, store);
        else
        {
            Activity.CountActivation(isOwn, move.PowerupId!, move.PowerupId == PowerupRule.Perk);
            if (isOwn && move.PowerupId != PowerupRule.Perk) GameTracking.ReportBoost();
        }
        if (steps.Any(static step => step.Kind == BoardStepKind.Capture)) TrackingManager.TrackRoundScore(isOwn, store);
    }
}
