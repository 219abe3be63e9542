/*
 * Scores the last match again for a chosen player and shows the configuration, the points of each
 * component and the star thresholds. RefreshData is the single way to update the state: it runs
 * Recalculate, which replaces the match, configuration and breakdown that DrawGUI then only reads.
 * It runs once the player ID is known, and again whenever the tester edits a field or presses the
 * button. The details section calls the scoring operations directly, so that their results can be
 * compared with the stored breakdown.
 */
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Match.Session.Stars;
using Varnolo.Online;

namespace Varnolo.Debug.Match;

/// <summary>Recalculates the stars of the last match and shows how each part contributes.</summary>
internal sealed partial class DebugScreenStarScoring : DebugScreen
{
    /// <summary>The level of the last match. If the tester enters another one, it is replaced at once, because only that match can be scored.</summary>
    private int _level = 7;

    private string _playerId = "Player1";
    private MatchData? _match;
    private LevelBasedScoringConfig? _config;
    private StarScoringBreakdown? _breakdown;

    [Injected] private partial IBoardGameService BoardGameService { get; }
    [Injected] private partial IStarScoringConfigProvider StarScoringConfig { get; }
    [Injected] private partial IPlayerIdProvider PlayerIds { get; }

    public override string GetName() => "Game/Star Scoring";

    public override void DrawGUI(int width, int height)
    {
        Gui.Heading("Star Scoring Debug Controls");
        if (Gui.Number("Level:", ref _level)) RefreshData();
        // The ID decides whose moves are scored, so entering the opponent's ID shows the match
        // from the other side.
        if (Gui.Field("Player ID:", ref _playerId, 400)) RefreshData();
        if (Gui.Button("Refresh Data")) RefreshData();

        Gui.Heading("Match Data Status");
        if (_match == null)
        {
            Gui.Label("❌ No match data available", Gui.Red);
            Gui.Label("Play a match first to see star scoring calculations");
            return;
        }
        Gui.Label("✅ Match data loaded", Gui.Green);
        Gui.Lines(
            $"Match ID: {_match.MatchParameters.MatchId ?? "Unknown"}",
            $"Player ID: {_match.MatchParameters.PlayerId ?? "Unknown"}",
            $"Rounds Played: {_match.PlayedRounds.Count}");
        // A match without a breakdown, such as one that isn't a map level, gets only the status
        // lines above.
        if (_config == null || _breakdown is not { } breakdown) return;
        DrawConfiguration(_config);
        DrawBreakdown(breakdown, _config);
        DrawDetails(_match);
    }

    public void RefreshData()
    {
        // An exception is logged here rather than passed on to the drawing code or to Begin.
        try
        {
            Recalculate();
        }
        catch (Exception exception)
        {
            Log.Error($"[DebugScreenStarScoring] Error refreshing data: {exception.Message}");
        }
    }

    private void Recalculate()
    {
        _match = BoardGameService.VarnoloCoreService?.LastGameMatchData;
        // Cleared before anything can return or throw, so that the points of an earlier match are
        // never shown next to the new one. The old configuration may remain, but it isn't drawn
        // without a breakdown.
        _breakdown = null;
        if (_match == null) return;
        // Only map levels carry the level number that selects the scoring configuration.
        if (_match.MatchParameters.Metadata is not PvEMatchMetadata { SagaLevel: var level })
        {
            Log.Warning("[DebugScreenStarScoring] Error refreshing data: the last match was not a map level");
            return;
        }
        _level = level;
        _config = StarScoringConfig.GetConfigForLevel(level);
        // Needs the configuration from the line above, which supplies both the points and the
        // thresholds.
        _breakdown = StarScoringOperations.GetScoringBreakdown(_config.ScoringPoints, _match, _playerId, _config.StarThresholds);
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver) => Begin();

    private async void Begin()
    {
        // The screen can be drawn before this completes. It then has no match yet and uses the
        // initial player ID.
        _playerId = await PlayerIds.Initialize();
        // Matches identify the player by the profile's ID rather than the machine's.
        if (BoardGameService.VarnoloCoreService?.LastGameMatchData?.MatchParameters.PlayerId is { } player) _playerId = player;
        // Must come after the ID is settled, because the breakdown is calculated for that player.
        RefreshData();
    }

    private void DrawConfiguration(LevelBasedScoringConfig config)
    {
        var points = config.ScoringPoints;
        Gui.Heading("Configuration Details");
        Gui.Label($"Level: {_level}\nMax Level for Config: {config.MaxLevel}");
        Gui.Bold("Scoring Points:", Gui.Yellow);
        Gui.Lines(
            $"  Victory: {points.VictoryPoints}",
            $"  Stone Collected: {points.StoneCollectedPoints}",
            $"  Extra Turn: {points.ExtraTurnPoints}",
            $"  Capture: {points.CapturePoints}");
        Gui.Lines(
            $"  Booster Usage: {points.BoosterUsagePoints}",
            $"  Final Diff: {points.FinalDiffPoints}",
            $"  Score Above Target: {points.ScoreAboveTargetPoints}",
            $"  Cheat: {points.CheatPoints}");
    }

    private static void DrawBreakdown(StarScoringBreakdown breakdown, LevelBasedScoringConfig config)
    {
        // Victory points and component points are shown separately, while the total below comes
        // from the breakdown itself.
        var victory = breakdown.VictoryScoring;
        var points = config.ScoringPoints;
        Gui.Heading("Scoring Breakdown");
        Gui.Bold("Victory Scoring:", Gui.Yellow);
        // Without a victory, the scores, target and differences are left out.
        if (!victory.HasVictory) Gui.Label("  ❌ No Victory", Gui.Red);
        else
        {
            Gui.Label($"  ✅ Victory Achieved: {victory.VictoryPoints} points", Gui.Green);
            Gui.Lines($"  Final Scores: {victory.FinalPlayerScore} vs {victory.FinalOpponentScore}", $"  Target Score: {victory.TargetScore}");
            Gui.Lines(
                $"  Score Difference: {victory.ScoreDifference} ({victory.ScoreDifferencePoints} points)",
                $"  Above Target: {victory.ScoreAboveTarget} ({victory.ScoreAboveTargetPoints} points)");
        }
        Gui.Bold("Component Breakdown:", Gui.Yellow);
        (string Name, int Count, int Each, int Points)[] components =
        [
            ("Stones Collected", breakdown.StonesCollected, points.StoneCollectedPoints, breakdown.StonePoints),
            ("Extra Turns", breakdown.ExtraTurns, points.ExtraTurnPoints, breakdown.ExtraTurnPoints),
            ("Captures", breakdown.Captures, points.CapturePoints, breakdown.CapturePoints),
            ("Boost Usages", breakdown.BoostUsages, points.BoosterUsagePoints, breakdown.BoostPoints),
            ("Cheat Usages", breakdown.CheatUsages, points.CheatPoints, breakdown.CheatPoints),
        ];
        // The result is taken from the breakdown and not multiplied here. With a count of 3 and 10
        // points each, the line reads "3 × 10 = 30" only if the scoring also arrived at 30.
        foreach (var part in components) Gui.Label($"  {part.Name}: {part.Count} × {part.Each} = {part.Points} points");
        Gui.Bold($"TOTAL POINTS: {breakdown.TotalPoints}", Gui.Cyan);
        Gui.Bold($"STAR LEVEL: {breakdown.StarLevel} ⭐", Gui.Cyan);

        Gui.Heading("Star Thresholds");
        foreach (var threshold in config.StarThresholds)
        {
            // Reaching the exact number is enough: with 100 points required, 100 passes and 99
            // doesn't.
            var isReached = breakdown.TotalPoints >= threshold.PointsRequired;
            Gui.Label($"  {(isReached ? "✅" : "❌")} {threshold.StarLevel} Star: {threshold.PointsRequired} points", isReached ? Gui.Green : null);
        }
    }

    private void DrawDetails(MatchData match)
    {
        Gui.Heading("Detailed Calculations");
        // The list goes to the log and not to this screen, because it has a line for each move.
        if (Gui.Button("Show Move-by-Move Breakdown")) LogMoveBreakdown(match);
        Gui.Bold("Calculation Verification:", Gui.Yellow);
        // These values are calculated again whenever the screen is drawn, using the current player
        // ID, and should match the counts in the component list.
        Gui.Label($"  Stones Collected (Direct): {StarScoringOperations.CalculateStonesCollected(match, _playerId)}");
        Gui.Label($"  Extra Turns (Direct): {StarScoringOperations.CountExtraTurns(match, _playerId)}");
        Gui.Label($"  Captures (Direct): {StarScoringOperations.CountCaptures(match, _playerId)}");
        Gui.Label($"  Boost Usages (Direct): {StarScoringOperations.CountBoostUsages(match, _playerId)}");
        Gui.Label($"  Cheat Usages (Direct): {StarScoringOperations.CountCheatUsages(match, _playerId)}");
        // Only the victory flag and the raw differences are shown, so no point values are needed.
        var victory = StarScoringOperations.GetVictoryScoring(points: default, match, _playerId);
        Gui.Label($"  Victory Data: {victory.HasVictory} (Diff: {victory.ScoreDifference}, Above: {victory.ScoreAboveTarget})");
    }

    private void LogMoveBreakdown(MatchData match)
    {
        Log.Info("=== MOVE-BY-MOVE STAR SCORING BREAKDOWN ===");
        // Counts through the whole match without restarting at a new turn or round, so a number
        // identifies one move.
        var number = 0;
        foreach (var round in match.PlayedRounds)
        {
            Log.Info($"Round {round.Index}:");
            foreach (var turn in round.Turns)
            {
                Log.Info($"  Turn {turn.Index} (Player: {turn.TurnPlayerId}):");
                foreach (var move in turn.Moves)
                {
                    number++;
                    // Marks the moves that the scoring attributes to the chosen player, which
                    // helps to trace an unexpected count to its moves.
                    var mark = StarScoringOperations.IsPlayerMove(move, _playerId) ? " [PLAYER MOVE]" : "";
                    Log.Info($"    Move {number}: {move.MoveType}{mark}");
                }
            }
        }
        Log.Info("=== END BREAKDOWN ===");
    }
}
