namespace Varnolo.Online.Cloud.Backend;

/// <summary>The database in which a cloud stores everything.</summary>
internal interface ICloudDatabase
{
    /// <summary>Raised on any thread with the documents that were written. Includes changes by other processes if the database reports them.</summary>
    event Action<IReadOnlyList<DocumentChange>>? OnChange;

    /// <summary>Runs the work in one transaction, which stores either all of its changes or none. The work may run more than once.</summary>
    /// <param name="locks">The locks that the transaction needs; see <see cref="CloudLocks"/>.</param>
    Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null);

    /// <summary>Runs a query that changes nothing. It doesn't have to wait for transactions that write.</summary>
    Task<T> Query<T>(Func<CloudSession, T> query) => Run(query);
}

/// <summary>
/// The names of the locks that a transaction takes before it reads. There is one lock for each match and everything that belongs to it, and one for
/// matchmaking, including the documents that tell players about their match. Every other document has its own lock.
/// </summary>
internal static class CloudLocks
{
    public const string Queue = FirestoreConstants.MatchQueueCollectionName;

    public static IReadOnlyCollection<string> Of(IEnumerable<CloudPath> paths) => [.. paths.Select(Of).Distinct()];

    public static string Of(CloudPath path) => path.Names switch
    {
        [FirestoreConstants.MatchQueueCollectionName or FirestoreConstants.PlayerMatchesCollectionName, ..] => Queue,
        [FirestoreConstants.ActiveGamesCollectionName, var match, ..] => OfMatch(match),
        _ => path.ToString(),
    };

    /// <summary>Whether transactions of several players need this lock.</summary>
    public static bool IsShared(string name) => name == Queue || name.StartsWith(FirestoreConstants.ActiveGamesCollectionName, StringComparison.Ordinal);

    public static string OfMatch(string match) => CloudPath.Of(FirestoreConstants.ActiveGamesCollectionName, match).ToString();
}
