using Varnolo.Match.Engine;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>Checks for turns in which a player ran out of time.</summary>
internal static class TimeOuts
{
    /// <summary>Whether the player loses the duel if they also let their latest turn time out.</summary>
    public static bool IsLastChance(this MatchData match, string? player)
    {
        const int TimeOutsBeforeLastChance = DuelReferee.TimeOutsToLose - 1;
        var earlierTurns = match.PlayedRounds[^1].Turns.Where(turn => turn.TurnPlayerId == player).SkipLast(1);
        var timeOuts = earlierTurns.TakeLast(TimeOutsBeforeLastChance).Count(static turn => turn.TurnContainsMove(MoveType.TurnTimedOut, out _));
        return timeOuts == TimeOutsBeforeLastChance;
    }
}
