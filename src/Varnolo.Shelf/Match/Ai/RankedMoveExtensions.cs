namespace Varnolo.Match.Ai.Search;

/// <summary>Members of <see cref="RankedMove"/> that the game doesn't use.</summary>
internal static class RankedMoveExtensions
{
    /// <summary>Whether the move has decided the round by reaching the target. An empty side doesn't count.</summary>
    public static bool IsOver(this RankedMove move) => (move.Events & TurnEvents.ScoreVictory) != 0;

    public static bool HasCaptureOrExtraMove(this RankedMove move) => (move.Events & TurnEvents.CaptureOrExtraMove) != 0;

    public static bool HasBoost(this RankedMove move) => (move.Events & TurnEvents.Boost) != 0;
}
