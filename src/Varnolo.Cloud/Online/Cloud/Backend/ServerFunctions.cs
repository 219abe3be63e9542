/*
 * Lets games call a fixed set of functions by region and name. FindLocks needs only the request
 * and no session, so the locks can be determined before a transaction starts; Call then does the
 * work in a session. Both look the function up in the same table and read the same request fields,
 * so the locks match what the work touches. The functions check and unpack the request and leave
 * the rules of the game to MatchQueue, MatchCoordinator and BotDuels.
 */
using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>Functions that games can call. They run in the cloud, with rights that players don't have.</summary>
internal static class ServerFunctions
{
    /// <summary>
    /// A transaction may run its work more than once, so an implementation should make its changes
    /// through the session only.
    /// </summary>
    private delegate object? Work(CloudSession session, string player, IReadOnlyDictionary<string, object?> request);

    /// <param name="FindLocks">Returns the locks for everything that the function reads and changes.</param>
    private sealed record Function(Work Work, Func<IReadOnlyDictionary<string, object?>, string[]> FindLocks)
    {
        /// <summary>The name of the request field that contains the id of the calling player.</summary>
        public string PlayerField { get; init; } = FirebaseFunctionParameterConstants.QueuePlayerId;
    }

    /// <summary>
    /// A function that starts to use more data also needs more locks here. VoidMatch names two, its
    /// match and the queue, while ReadUptime runs without any.
    /// </summary>
    private static readonly Dictionary<string, Function> Functions = new()
    {
        [FirebaseFunctionConstants.CreateMatchQueueEntry] = new(OpenRoom, static _ => [CloudLocks.Queue])
        {
            PlayerField = FirebaseFunctionParameterConstants.PlayerID,
        },
        [FirebaseFunctionConstants.EnqueuePlayer] = new(Search, static _ => [CloudLocks.Queue]),
        [FirebaseFunctionConstants.VoidMatch] = new(VoidMatch, static request => [CloudLocks.OfMatch(ReadMatchId(request)), CloudLocks.Queue]),
        [FirebaseFunctionConstants.ReadUptime] = new(ReadUptime, static _ => []),
        [FirebaseFunctionConstants.SettleBotDuel] = new(SettleBotDuel, FindBotDuelLock),
    };

    /// <summary>The locks for everything that the function reads and changes.</summary>
    public static string[] FindLocks(string region, string name, IReadOnlyDictionary<string, object?> request) => Find(region, name).FindLocks(request);

    public static object? Call(CloudSession session, Access caller, string region, string name, IReadOnlyDictionary<string, object?> request)
    {
        var function = Find(region, name);
        // A missing, null, empty or non-string id ends the call before any work is done.
        if (request.GetValueOrDefault(function.PlayerField) is not string { Length: > 0 } player)
            throw new CloudException(CloudError.InvalidArgument, $"The request has no valid {function.PlayerField}");
        // The id is only what the request claims, so it goes through ActAs before the function
        // works with it.
        caller.Players.ActAs(player);
        return CloudValue.From(function.Work(session, player, request));
    }

    private static object OpenRoom(CloudSession session, string player, IReadOnlyDictionary<string, object?> request) =>
        new Dictionary<string, object?> { [FirebaseFunctionParameterConstants.RoomID] = MatchQueue.OpenRoom(session, player, request) };

    /// <summary>
    /// The answer is empty whatever the search leads to.
    /// </summary>
    private static object Search(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        MatchQueue.Search(session, player, request);
        return new Dictionary<string, object?>();
    }

    private static object VoidMatch(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        // Only a real boolean true counts; a missing field or the text "true" is read as false.
        var isLeaving = request.GetValueOrDefault("isLeaving") is true;
        var isUnseen = request.GetValueOrDefault("isUnseen") is true;
        var reason = VoidReason.OpponentMissing;
        // Being unseen matters only when leaving: isUnseen without isLeaving still gives
        // OpponentMissing.
        if (isLeaving) reason = isUnseen ? VoidReason.LeavingUnseen : VoidReason.Leaving;
        return new Dictionary<string, object?> { ["isVoid"] = MatchCoordinator.TryVoid(session, ReadMatchId(request), player, reason) };
    }

    /// <summary>Returns how long the cloud has been up and, if the request names a match, how much time is left in the current turn.</summary>
    private static object ReadUptime(CloudSession session, string player, IReadOnlyDictionary<string, object?> request)
    {
        var answer = new Dictionary<string, object?> { ["seconds"] = (session.Now.ToDateTime() - Heartbeat.DetermineOutageEnd(session)).TotalSeconds };
        // A request without matchId gets just the uptime, but one with an invalid matchId fails.
        // If no time is found, turnLeft is left out instead of being null.
        if (request.ContainsKey("matchId") && MatchCoordinator.FindTimeLeft(session, ReadMatchId(request), player) is { } secondsLeft)
            answer["turnLeft"] = secondsLeft;
        return answer;
    }

    /// <summary>
    /// The player comes from the same request field as the id in the lock's name. Setting another
    /// PlayerField for this function would separate the two.
    /// </summary>
    private static object SettleBotDuel(CloudSession session, string player, IReadOnlyDictionary<string, object?> request) =>
        BotDuels.Settle(session, player, ReadMatchId(request), request);

    /// <summary>Returns the player's own lock, because a duel against a bot affects no other player.</summary>
    private static string[] FindBotDuelLock(IReadOnlyDictionary<string, object?> request) =>
        [$"{FirebaseFunctionConstants.SettleBotDuel}/{request.GetValueOrDefault(FirebaseFunctionParameterConstants.QueuePlayerId)}"];

    private static Function Find(string region, string name)
    {
        // A wrong region and an unknown name give the same error, which FindLocks already throws.
        if (region != FirebaseFunctionParameterConstants.Region || !Functions.TryGetValue(name, out var function))
            throw new CloudException(CloudError.NotFound, $"There is no function {name} in {region}");
        return function;
    }

    /// <summary>
    /// Accepts 1 to MaxIdLength characters. VoidMatch reads the id once for its lock and again for
    /// its work, so an invalid one already fails when the locks are determined.
    /// </summary>
    private static string ReadMatchId(IReadOnlyDictionary<string, object?> request) =>
        request.GetValueOrDefault("matchId") is string { Length: > 0 and <= DuelDocument.MaxIdLength } match
            ? match
            : throw new CloudException(CloudError.InvalidArgument, "The request has no valid matchId");
}
