namespace Varnolo.Online.Cloud.Backend;

/// <summary>What keeps all that a cloud knows.</summary>
internal interface ICloudDatabase
{
    /// <summary>What has been written, also by other processes if the database tells; on any thread.</summary>
    event Action<IReadOnlyList<DocumentChange>>? OnChange;

    /// <summary>Does the work in one transaction: all of it is kept or nothing. It may run more than once.</summary>
    /// <param name="locks">What nobody else may change meanwhile; see <see cref="CloudLocks"/>.</param>
    Task<T> Run<T>(Func<CloudSession, T> work, IReadOnlyCollection<string>? locks = null);

    /// <summary>Answers a question, after which everything is as it was. It need not wait for those who write.</summary>
    Task<T> Look<T>(Func<CloudSession, T> question) => Run(question);
}

/// <summary>
/// The names of what a transaction locks before it reads. A match is locked with all that belongs to it, and whoever looks
/// for an opponent with the places where both will find their match.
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

    /// <summary>Whether other players need it, too.</summary>
    public static bool IsShared(string name) => name == Queue || name.StartsWith(FirestoreConstants.ActiveGamesCollectionName, StringComparison.Ordinal);

    public static string OfMatch(string match) => CloudPath.Of(FirestoreConstants.ActiveGamesCollectionName, match).ToString();
}
