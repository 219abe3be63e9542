using Varnolo.Match.Duels;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Online.Referee;

namespace Varnolo.Match.Online;

/// <summary>Asks the referee how long a turn still lasts. After an outage, only the referee knows.</summary>
internal static class RefereeClock
{
    /// <summary>
    /// How long to wait for the referee's decision. This is longer than a restarted turn and
    /// the silence allowed after it, so a referee that hasn't decided by then never will.
    /// </summary>
    public static readonly TimeSpan DecisionTimeout = TimeSpan.FromMinutes(1);

    private const float SecondsToSee = 6, SecondsToSend = 3;

    /// <summary>
    /// Returns how many seconds to show when players return to their own turn. The referee accepts
    /// a move until the opponent may report silence, so there is a moment to look at the board.
    /// </summary>
    public static float GetSecondsToShow(float secondsLeft) =>
        Math.Max(secondsLeft, Math.Min(SecondsToSee, secondsLeft + DuelReferee.DisconnectBufferSeconds - SecondsToSend));

    /// <summary>
    /// Leaves a match that the player has given up because the referee doesn't decide it. Otherwise it would stay open for a while,
    /// and the player could not meet anyone else. If the turn still has time, the player stays, because leaving would be a loss.
    /// </summary>
    public static async Task LeaveUndecided(ICloud cloud, DuelTerms terms, string player)
    {
        if (await FindTimeLeft(cloud, terms, player) <= 0) await cloud.Documents.Write([DuelDocument.Announce(terms, player, isPresent: false)]);
    }

    /// <returns>How many seconds the referee allows for the current turn, or null if it doesn't say.</returns>
    public static async Task<float?> FindTimeLeft(ICloud cloud, DuelTerms terms, string player)
    {
        var request = new Dictionary<string, object?> { [FirebaseFunctionParameterConstants.QueuePlayerId] = player, ["matchId"] = terms.MatchId };
        try
        {
            if (await cloud.Functions.Call(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.ReadUptime, request)
                        is not IReadOnlyDictionary<string, object?> answer
                    || answer.GetValueOrDefault("seconds") is not (double and >= 0 and var uptime))
                return null;
            if (answer.GetValueOrDefault("turnLeft") is double and <= DuelTerms.MaxTurnSeconds and var secondsLeft) return (float)secondsLeft;
            // An older server only reports its uptime. If that is short, the turn restarted when the server did.
            return uptime < terms.TurnSeconds ? (float)(terms.TurnSeconds - uptime) : null;
        }
        catch (CloudException exception)
        {
            Log.Info($"[RefereeClock] Could not ask the cloud how much time is left: {exception.Message}");
            return null;
        }
    }
}
