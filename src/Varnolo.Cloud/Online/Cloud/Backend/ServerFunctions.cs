using Varnolo.Online.Referee;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>Functions that games can call. They run in the cloud, with rights that players don't have.</summary>
internal static class ServerFunctions
{
    private delegate object? Work(CloudSession session, string player, IReadOnlyDictionary<string, object?> request);

    /// <param name="Player">The name of the request field that contains the player's id.</param>
    private sealed record Function(string Player, Work Work, Func<IReadOnlyDictionary<string, object?>, string[]> Locks);

    private static readonly Dictionary<(string Region, string Name), Function> Functions = new()
    {
        [(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.CreateMatchQueueEntry)] = new(
            FirebaseFunctionParameterConstants.PlayerID,
            static (session, player, request) => new Dictionary<string, object?>
            {
                [FirebaseFunctionParameterConstants.RoomID] = MatchQueue.OpenRoom(session, player, request),
            },
            static _ => [CloudLocks.Queue]),
        [(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.EnqueuePlayer)] = new(
            FirebaseFunctionParameterConstants.QueuePlayerId,
            static (session, player, request) =>
            {
                MatchQueue.Search(session, player, request);
                return new Dictionary<string, object?>();
            },
            static _ => [CloudLocks.Queue]),
        [(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.VoidMatch)] = new(
            FirebaseFunctionParameterConstants.QueuePlayerId,
            static (session, player, request) => new Dictionary<string, object?>
            {
                ["isVoid"] = MatchCoordinator.TryVoid(
                    session, GetMatch(request), player, request.GetValueOrDefault("isLeaving") is true, request.GetValueOrDefault("isUnseen") is true),
            },
            static request => [CloudLocks.OfMatch(GetMatch(request)), CloudLocks.Queue]),
        [(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.ReadUptime)] = new(
            FirebaseFunctionParameterConstants.QueuePlayerId,
            static (session, player, request) =>
            {
                var answer = new Dictionary<string, object?> { ["seconds"] = (session.Now.ToDateTime() - Heartbeat.EndOutage(session)).TotalSeconds };
                if (request.ContainsKey("matchId") && MatchCoordinator.FindTimeLeft(session, GetMatch(request), player) is { } secondsLeft)
                    answer["turnLeft"] = secondsLeft;
                return answer;
            },
            static _ => []),
        [(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.SettleBotDuel)] = new(
            FirebaseFunctionParameterConstants.QueuePlayerId,
            static (session, player, request) => BotDuels.Settle(session, player, GetMatch(request), request),
            static request => [$"{FirebaseFunctionConstants.SettleBotDuel}/{request.GetValueOrDefault(FirebaseFunctionParameterConstants.QueuePlayerId)}"]),
    };

    /// <summary>The locks for everything that the function reads and changes.</summary>
    public static string[] FindLocks(string region, string name, IReadOnlyDictionary<string, object?> request) => Find(region, name).Locks(request);

    public static object? Call(CloudSession session, Access caller, string region, string name, IReadOnlyDictionary<string, object?> request)
    {
        var function = Find(region, name);
        if (request.GetValueOrDefault(function.Player) is not string { Length: > 0 } player)
            throw new CloudException(CloudError.InvalidArgument, $"The request has no valid {function.Player}");
        caller.Players.ActAs(player);
        return CloudValue.From(function.Work(session, player, request));
    }

    private static Function Find(string region, string name) =>
        Functions.TryGetValue((region, name), out var function)
            ? function
            : throw new CloudException(CloudError.NotFound, $"There is no function {name} in {region}");

    private static string GetMatch(IReadOnlyDictionary<string, object?> request) =>
        request.GetValueOrDefault("matchId") is string { Length: > 0 and <= 64 } match
            ? match
            : throw new CloudException(CloudError.InvalidArgument, "The request has no valid matchId");
}
