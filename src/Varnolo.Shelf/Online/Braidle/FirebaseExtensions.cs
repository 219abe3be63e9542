/*
 * Lets callers write tree operations as methods of a node, which forward to TreePromises, and
 * holds the string codes that name failures.
 */
using Varnolo.Online.Cloud;
using Varnolo.Online.Promises;
using Varnolo.Online.Realtime;

namespace Varnolo.Online.Braidle;

/// <summary>The older operations on the cloud's tree, which have their own error codes.</summary>
internal static class FirebaseExtensions
{
    public static Promise Set(this TreeNode reference, object? value) => TreePromises.Set(reference, value);

    public static Promise Remove(this TreeNode reference) => TreePromises.Remove(reference);

    public static Promise<T> Get<T>(this TreeNode query)
    {
        // Logs the request before it starts, so the log doesn't depend on the outcome.
        TreePromises.LogGet<T>(query);
        return TreePromises.Get<T>(query, Fail.InvalidResponseType);
    }

    /// <summary>
    /// The explicit type argument selects the generic overload, so this doesn't call itself, and
    /// untyped reads are logged too.
    /// </summary>
    public static Promise<object> Get(this TreeNode query) => query.Get<object>();
}

/// <summary>Error codes.</summary>
internal static class Fail
{
    /// <summary>
    /// Get passes InvalidResponseType on as its error code.
    /// </summary>
    public const string
        RoomNotFound = "ROOM_NOT_FOUND",
        PlayerNotFound = "PLAYER_NOT_FOUND",
        TimeOut = "TIME_OUT",
        NoConnection = "NO_CONNECTION",
        JoinRoomAborted = "JOIN_ROOM_ABORTED",
        InvalidResponseType = "INVALID_RESPONSE_TYPE";
}
