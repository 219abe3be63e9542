namespace Varnolo.Online.Cloud.Embedded;

/// <summary>What the cloud does by itself, with all rights: functions that players call, and what follows a write.</summary>
internal static class ServerFunctions
{
    private const int RoomCodeLength = 6;

    // Without letters and digits that look alike.
    private const string RoomCodeLetters = "ABCDEFGHJKLMNPQRSTUVWXYZ23456789";

    private delegate object? Function(CloudSession session, Access caller, IReadOnlyDictionary<string, object?> request);

    private static readonly Dictionary<(string Region, string Name), Function> Functions = new()
    {
        [(FirebaseFunctionParameterConstants.Region, FirebaseFunctionConstants.CreateMatchQueueEntry)] = CreateMatchQueueEntry,
    };

    public static object? Call(CloudSession session, Access caller, string region, string name, IReadOnlyDictionary<string, object?> request) =>
        Functions.TryGetValue((region, name), out var function)
            ? function(session, caller, request)
            : throw new CloudException(CloudError.NotFound, $"There is no function {name} in {region}");

    /// <summary>Opens a room: the caller waits in the queue under a code that nobody else has.</summary>
    private static object CreateMatchQueueEntry(CloudSession session, Access caller, IReadOnlyDictionary<string, object?> request)
    {
        if (request.GetValueOrDefault(FirebaseFunctionParameterConstants.PlayerID) is not string { Length: > 0 } player)
            throw new CloudException(CloudError.InvalidArgument, "The player is missing");
        caller.ActAs(player);

        var documents = new DocumentTable(session);
        var queue = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName);
        string code;
        do code = System.Security.Cryptography.RandomNumberGenerator.GetString(RoomCodeLetters, RoomCodeLength);
        while (documents.Find(new DocumentQuery(queue).Where("room_code", Comparison.Equal, code)).Count > 0);
        documents.Write(DocumentWrite.Set(queue.Child(player), new { level = request.GetValueOrDefault(FirebaseFunctionParameterConstants.Level), room_code = code }));
        return new Dictionary<string, object?> { [FirebaseFunctionParameterConstants.RoomID] = code };
    }
}
