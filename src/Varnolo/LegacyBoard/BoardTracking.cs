/*
 * Forwards what happens on one board to the tracking services and the crash reporter. The
 * constructor subscribes to the events of the flow and its bot, and after that the handlers run
 * only when those events are raised. TrackMove reports played moves, while UpdateCrashReport
 * registers the pits and scores as the flow changes.
 */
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
    private readonly BoardFlow _flow;

    [Injected] private partial ITrackingManager TrackingManager { get; }
    [Injected] private partial IGameActivityTrackerService Activity { get; }
    [Injected] private partial GameTracking GameTracking { get; }
    [Injected] private partial ICrashReporter CrashReporter { get; }
    [Injected] private partial InventoryManager InventoryManager { get; }

    public BoardTracking(BoardFlow flow)
    {
        _flow = flow;
        flow.OnPlayed += TrackMove;
        flow.OnRoundWon += winner =>
        {
            // If Terms is null the comparison is false, so games without terms go unreported, just
            // like those with a single round.
            if (flow.Terms?.Rounds > 1) TrackingManager.TrackRound(flow.Standings.Round, winner.IsPlayerControlled);
        };
        flow.Bot.OnTimedOut += () => TrackingManager.LogAiComputedTimedOut();
        flow.OnChanged += UpdateCrashReport;
    }

    private void UpdateCrashReport()
    {
        if (!_flow.IsTurn) return;
        CrashReporter.RegisterBoard(_flow.Players.Select(static player => ((IEnumerable<int>)player.CountPits(), player.Score)));
        InventoryManager.ReportLoadout();
    }

    private void TrackMove(Player player, BoardMove move, IReadOnlyList<BoardStep> steps)
    {
        var isLocalPlayer = player.IsPlayerControlled;
        var score = _flow.CountStore(player);
        if (move.IsSow) TrackingManager.TrackMove(isLocalPlayer, score);
        else
        {
            // A move that isn't a sow must carry a PowerupId. The perk counts as an activation,
            // marked by the last argument, but not as a boost below.
            Activity.CountActivation(isLocalPlayer, move.PowerupId!, move.PowerupId == PowerupRule.Perk);
            if (isLocalPlayer && move.PowerupId != PowerupRule.Perk) GameTracking.ReportBoost();
        }
        // This covers sows and powerups alike, and reports once even if the move made several
        // captures.
        if (steps.Any(static step => step.Kind == BoardStepKind.Capture)) TrackingManager.TrackRoundScore(isLocalPlayer, score);
    }
}
