using System.Security.Cryptography;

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

    // They belong to the write: if one of them fails, nothing is written.
    private static readonly (PathPattern Path, Action<CloudSession, string[], DocumentWrite> Work)[] Followers =
    [
        (new("active_games/{match}/{player}/{move}"), AcceptMove),
    ];

    public static object? Call(CloudSession session, Access caller, string region, string name, IReadOnlyDictionary<string, object?> request) =>
        Functions.TryGetValue((region, name), out var function)
            ? function(session, caller, request)
            : throw new CloudException(CloudError.NotFound, $"There is no function {name} in {region}");

    /// <summary>Does what follows when a player has written.</summary>
    public static void Follow(CloudSession session, string[] names, DocumentWrite write)
    {
        foreach (var (path, work) in Followers)
            if (path.Fits(names)) work(session, names, write);
    }

    /// <summary>A move that a player submits stands from then on where his opponent looks for it. The first one counts.</summary>
    private static void AcceptMove(CloudSession session, string[] names, DocumentWrite write)
    {
        var documents = new DocumentTable(session);
        var accepted = CloudPath.Of(names[0], names[1], "Actions", names[3]);
        if (documents.Read(accepted).Exists || !documents.Read(write.Path).TryGet<string>(FirestoreConstants.MoveDataFieldName, out var move)) return;
        documents.Write(DocumentWrite.Set(accepted, new Dictionary<string, object?> { [FirestoreConstants.MoveDataFieldName] = move, [FirestoreConstants.TimestampFieldName] = ServerTime.Now }));
    }

    /// <summary>Opens a room: the caller waits in the queue under a code that nobody else has.</summary>
    private static object CreateMatchQueueEntry(CloudSession session, Access caller, IReadOnlyDictionary<string, object?> request)
    {
        if (request.GetValueOrDefault(FirebaseFunctionParameterConstants.PlayerID) is not string { Length: > 0 } player)
            throw new CloudException(CloudError.InvalidArgument, "The player is missing");
        caller.ActAs(player);

        var documents = new DocumentTable(session);
        var queue = CloudPath.Of(FirestoreConstants.MatchQueueCollectionName);
        string code;
        do code = RandomNumberGenerator.GetString(RoomCodeLetters, RoomCodeLength);
        while (documents.Find(new DocumentQuery(queue).Where("room_code", Comparison.Equal, code)).Count > 0);
        documents.Write(DocumentWrite.Set(queue.Child(player), new { level = request.GetValueOrDefault(FirebaseFunctionParameterConstants.Level), room_code = code }));
        return new Dictionary<string, object?> { [FirebaseFunctionParameterConstants.RoomID] = code };
    }
}
