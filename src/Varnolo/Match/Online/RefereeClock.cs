using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>After an outage only the referee knows how long a turn still lasts.</summary>
internal static class RefereeClock
{
    /// <summary>Longer than a turn that begins anew, with the silence after it. A referee who has said nothing by then never will.</summary>
    public static readonly TimeSpan LongestDoubt = TimeSpan.FromMinutes(1);

    private const float SecondsToSee = 6, SecondsToSend = 3;

    /// <summary>
    /// What the player's own turn shows when he comes back to it. The referee takes his move until the other one may report him, so he has
    /// a moment to see the board.
    /// </summary>
    public static float GiveTimeToSee(float secondsLeft) =>
        Math.Max(secondsLeft, Math.Min(SecondsToSee, secondsLeft + DuelReferee.DisconnectBufferSeconds - SecondsToSend));

    /// <summary>
    /// Leaves a match that a player has given up since the referee does not decide. Else it would go on there for a while, and he meet nobody
    /// else. Where the turn still has time, that would be a defeat.
    /// </summary>
    public static async Task LeaveUndecided(ICloud cloud, DuelTerms terms, string player)
    {
        if (await FindTimeLeft(cloud, terms, player) <= 0) await cloud.Documents.Write([DuelDocument.Announce(terms, player, isPresent: false)]);
    }

    /// <returns>How many seconds he leaves the running turn; null if he does not say.</returns>
    public static async Task<float?> FindTimeLeft(ICloud cloud, DuelTerms terms, string player)
    {
        var request = new Dictionary<string, object?> { [FirebaseFunctionParameterConstants.QueuePlayerId] = player, ["matchId"] = terms.MatchId };
        try
        {
            if (await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.ReadUptime, request)
                        is not IReadOnlyDictionary<string, object?> answer
                    || answer.GetValueOrDefault("seconds") is not (double and >= 0 and var uptime))
                return null;
            if (answer.GetValueOrDefault("turnLeft") is double and <= DuelTerms.LongestTurn and var left) return (float)left;
            // An older server only says since when it has been there: where that is not long, the turn began anew.
            return uptime < terms.TurnSeconds ? (float)(terms.TurnSeconds - uptime) : null;
        }
        catch (CloudException exception)
        {
            Log.Info($"[RefereeClock] The cloud does not say how long the turn lasts: {exception.Message}");
            return null;
        }
    }
}
