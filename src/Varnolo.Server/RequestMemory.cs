using Varnolo.Online;
using Varnolo.Online.Cloud.Backend;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// Limits the memory that all requests together take up: as text while they are waiting, when they are parsed, and for their responses. Players who have sent
/// and received little data overtake those with a lot.
/// </summary>
sealed class RequestMemory(Limits limits)
{
    /// <summary>
    /// How many characters of requests may be parsed at a time. Each character may take up a hundred bytes of memory. Requests that are no longer than a
    /// move don't count.
    /// </summary>
    private const int MaxParsedCharacters = 2 * 1024 * 1024;

    /// <summary>How many characters of long responses are written at a time.</summary>
    private const int MaxResponseCharacters = 6 * 1024 * 1024;

    /// <summary>The space for data that the operator provides to all players. It may be as long as all level tables.</summary>
    private const int MaxOperatorDataLength = MaxResponseCharacters / 4;

    private static readonly TimeSpan ResponseSpaceTimeout = TimeSpan.FromSeconds(2);

    private static readonly string SavesCollection = FirestoreConstants.UserSavesCollectionName.Trim('/');

    /// <summary>The requests that are waiting, limited in characters. After an outage, all games may have something to save.</summary>
    private readonly MemoryLimit _queuedRequests = new(32 * 1024 * 1024);

    private readonly PrioritySemaphore _parsingSpace = new(MaxParsedCharacters), _responseSpace = new(MaxResponseCharacters);

    /// <summary>Counts a request that stays in memory until it has been handled.</summary>
    /// <param name="cancel">Called to cancel the request if too many characters are waiting.</param>
    /// <returns>Dispose this when the request has been handled.</returns>
    public IDisposable CountQueued(string account, int length, Action cancel) => _queuedRequests.Add(account, length, cancel);

    /// <summary>
    /// Waits until there is space to parse the request. The space is released when the returned object is disposed.
    /// Moves don't wait, and get null.
    /// </summary>
    public async Task<IDisposable?> WaitToParse(string account, int length, CancellationToken cancellation)
    {
        // Earlier requests may have used up the allowance.
        limits.CheckAllowance(account);
        return !RequestQueues.IsLong(length) ? null : await _parsingSpace.Acquire(limits.GetTrafficRank(account), length, cancellation);
    }

    /// <summary>
    /// Waits until there is space for the response. Even a short request may have a long response, which takes up several times its length in memory, so only a
    /// few long ones are written at a time. The space is released after a while, even if the game hasn't received the response.
    /// </summary>
    /// <returns>
    /// The reserved space. Reduce it to the response's length, and dispose it when the game has received the response. Null if no long response is possible.
    /// </returns>
    public async Task<PrioritySemaphore.Lease?> WaitToRespond(
        string account, CloudRequest kind, IReadOnlyDictionary<string, object?> input, CancellationToken cancellation)
    {
        var maxLength = FindMaxResponseLength(kind, input);
        if (maxLength == 0) return null;
        var lease = await _responseSpace.Acquire(limits.GetTrafficRank(account), maxLength, cancellation);
        lease.DisposeAfter(ResponseSpaceTimeout);
        return lease;
    }

    /// <summary>Returns the maximum length of a request's response, or 0 if it's always short.</summary>
    private static int FindMaxResponseLength(CloudRequest kind, IReadOnlyDictionary<string, object?> input)
    {
        switch (kind)
        {
            case CloudRequest.Values or CloudRequest.File:
                return MaxOperatorDataLength;
            case CloudRequest.Read or CloudRequest.Listen when Limits.IsInCollection(input, SavesCollection):
                return AccessRule.MaxTotalSaveLength;
            case CloudRequest.Find when FindsCards(input):
                var requestedCount = input.GetValueOrDefault("limit") as long? ?? CardTable.MaxAtOnce;
                return CardTable.LongestShown * (int)Math.Clamp(requestedCount, 1, CardTable.MaxAtOnce);
            default:
                return 0;
        }
    }

    private static bool FindsCards(IReadOnlyDictionary<string, object?> input) =>
        Limits.IsInCollection(input, SavesCollection) || Limits.IsInCollection(input, FirestoreConstants.PlayerCardsCollectionName);
}
