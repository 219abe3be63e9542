using Varnolo.Match.Engine;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>Turns that a player has let pass.</summary>
internal static class TimeOuts
{
    /// <summary>Whether he loses the duel with his latest turn if he lets that pass, too.</summary>
    public static bool IsLastChance(this MatchData match, string? player) => match.PlayedRounds[^1].Turns.Where(turn => turn.TurnPlayerId == player)
        .SkipLast(1)
        .TakeLast(DuelReferee.TimeOutsToLose - 1)
        .Count(static turn => turn.TurnContainsMove(MoveType.TurnTimedOut, out _)) == DuelReferee.TimeOutsToLose - 1;
}
