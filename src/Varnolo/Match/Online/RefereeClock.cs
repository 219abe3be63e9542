using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>Asks the referee how much time is left in a turn. After an outage, only the referee knows.</summary>
internal static class RefereeClock
{
    /// <summary>How many seconds the referee may take to decide a match after the player whose turn it was counts as having left.</summary>
    private const float SecondsToDecide = 25;

    /// <summary>How many seconds players get to look at the board before they move.</summary>
    private const float SecondsToSee = 6;

    /// <summary>How many seconds a move may take to reach the referee.</summary>
    private const float SecondsToSend = 3;

    /// <summary>
    /// Returns how long to wait for the referee's decision: a whole turn, the silence that is allowed after it, and some time to decide. A referee that
    /// hasn't decided by then never will.
    /// </summary>
    public static TimeSpan GetDecisionTimeout(DuelTerms terms) =>
        TimeSpan.FromSeconds(terms.TurnSeconds + DuelReferee.DisconnectBufferSeconds + SecondsToDecide);

    /// <summary>
    /// Returns how many seconds to show players who return to their own turn. They get a moment to look at the
    /// board, because the referee still accepts their move for a while after the time is up.
    /// </summary>
    public static float GetSecondsToShow(float secondsLeft)
    {
        var secondsUntilTooLate = secondsLeft + DuelReferee.DisconnectBufferSeconds - SecondsToSend;
        return Math.Max(secondsLeft, Math.Min(SecondsToSee, secondsUntilTooLate));
    }

    /// <summary>
    /// Leaves a match that the player has given up but the referee hasn't decided. An open match would keep the player from finding
    /// a new opponent. Does nothing while the turn still has time, because leaving would then count as a loss.
    /// </summary>
    public static async Task LeaveUndecided(ICloud cloud, DuelTerms terms, string player)
    {
        if (await FindTimeLeft(cloud, terms, player) <= 0) await cloud.Documents.Write([DuelDocument.CreatePresenceWrite(terms, player, isPresent: false)]);
    }

    /// <returns>How many seconds the referee allows for the current turn, or null if it doesn't say.</returns>
    public static async Task<float?> FindTimeLeft(ICloud cloud, DuelTerms terms, string player)
    {
        var request = new Dictionary<string, object?> { [FirebaseFunctionParameterConstants.QueuePlayerId] = player, ["matchId"] = terms.MatchId };
        try
        {
            var answer = await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.ReadUptime, request)
                as IReadOnlyDictionary<string, object?>;
            if (answer?.GetValueOrDefault("seconds") is not (double uptime and >= 0)) return null;
            if (answer.GetValueOrDefault("turnLeft") is double secondsLeft and <= DuelTerms.MaxTurnSeconds) return (float)secondsLeft;
            // The server is older and only reports its uptime, or the time left is impossible. If the uptime is short, the turn restarted when the server did.
            return uptime < terms.TurnSeconds ? (float)(terms.TurnSeconds - uptime) : null;
        }
        catch (CloudException exception)
        {
            Log.Info($"[RefereeClock] Could not request the time left in the turn: {exception.Message}");
            return null;
        }
    }
}
