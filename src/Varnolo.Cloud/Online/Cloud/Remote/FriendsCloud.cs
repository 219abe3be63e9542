using Varnolo.Core.Services;
using Varnolo.Core.Timing;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// The cloud of a player who meets others on a friend's server, which provides duels, rooms and leagues. Saves, presents
/// and remote values stay in the cloud that the game was built for, where the friend can't do any harm.
/// </summary>
internal sealed class FriendsCloud : BaseService, ICloud
{
    private readonly RemoteCloud _friends;

    public FriendsCloud(ICloud own, RemoteCloud friends) : base(autoInitialize: false)
    {
        OwnCloud = own;
        _friends = friends;
        Account = new FriendsAccount(own.Account, friends.Account);
        var documents = new FriendsDocuments((DocumentStore)own.Documents, (DocumentStore)friends.Documents, friends.Account);
        friends.OnConnected += documents.ShowCardAgain;
        Documents = documents;
    }

    public event Action? OnConnected
    {
        add => _friends.OnConnected += value;
        remove => _friends.OnConnected -= value;
    }

    public ICloud OwnCloud { get; }
    public ICloudAccount Account { get; }
    public IDocumentStore Documents { get; }
    public ITreeStore Tree => OwnCloud.Tree;
    public ICloudFunctions Functions => _friends.Functions;

    public Task<CloudStatus> Check(CancellationToken cancellation = default) => _friends.Check(cancellation);

    public Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default) => OwnCloud.FetchRemoteValues(cancellation);

    public Task Download(string objectPath, string localPath, CancellationToken cancellation = default) =>
        OwnCloud.Download(objectPath, localPath, cancellation);

    public override void Dispose()
    {
        _friends.Dispose();
        ((IDisposable)OwnCloud).Dispose();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>
/// The same key signs in to both clouds, so the player is the same. Only the player's own cloud decides who they are and
/// which records are theirs.
/// </summary>
internal sealed class FriendsAccount(ICloudAccount own, ICloudAccount friends) : ICloudAccount
{
    public CloudUser? CurrentUser => own.CurrentUser;

    public async Task SignInAnonymously(CancellationToken cancellation = default)
    {
        try
        {
            await own.SignInAnonymously(cancellation);
        }
        finally
        {
            _ = SignInAtFriends();
        }
    }

    public Task<IReadOnlyList<string>> FindPlayers(CancellationToken cancellation = default) => own.FindPlayers(cancellation);

    public Task<string> GetInstallationId() => own.GetInstallationId();

    /// <summary>Nothing waits for this. Once it has been called, the player is signed in as soon as there is a connection.</summary>
    private async Task SignInAtFriends()
    {
        try
        {
            await friends.SignInAnonymously();
        }
        catch (CloudException exception)
        {
            Log.Info($"[FriendsCloud] The friend's server does not know the player yet: {exception.Message}");
        }
    }
}

/// <summary>Each collection is stored in one of the two clouds, and no write goes to both at once.</summary>
internal sealed class FriendsDocuments(DocumentStore own, DocumentStore friends, ICloudAccount account) : DocumentStore
{
    private static readonly CloudPath[] OwnCollections =
    [
        CloudPath.Of(FirestoreConstants.UserSavesCollectionName),
        CloudPath.Of(FirestoreConstants.UserSessionsCollectionName),
        CloudPath.Of(FirestoreConstants.PlayerRewardsCollectionName),
    ];

    /// <summary>How long saving waits for a friend's server, which could delay it on purpose.</summary>
    private static readonly TimeSpan PatienceForCard = TimeSpan.FromSeconds(2);

    private DocumentWrite? _unseenCard;

    public override Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) => Find(path).Read(path, cancellation);

    public override Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        Find(query.Collection).Find(query, cancellation);

    public override Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) => Find(query.Collection).Count(query, cancellation);

    public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null) =>
        Find(path).Listen(path, onChange, onFailure);

    public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null) =>
        Find(collection).ListenAll(collection, onChange, onFailure);

    protected internal override async Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation)
    {
        var place = Find(writes.Select(static write => write.Path).Concat(reads.Select(static read => read.Path)).First());
        var isWritten = await place.TryWrite(reads, writes, cancellation);
        if (place != own) return isWritten;
        foreach (var write in writes)
            if (write.Fields.Where(static field => field.Key == FirestoreConstants.MultiplayerProfileFieldName).ToDictionary() is { Count: > 0 } card)
            {
                var showing = ShowCard(DocumentWrite.Merge(write.Path, card));
                if (await Task.WhenAny(showing, Task.Delay(PatienceForCard, cancellation)) == showing) await showing;
                else showing.LogFailure("[FriendsCloud] The player's card is not taken");
            }
        return isWritten;
    }

    public void ShowCardAgain()
    {
        if (_unseenCard is { } card) ShowCard(card).LogFailure("[FriendsCloud] The player's card is not taken");
    }

    private DocumentStore Find(CloudPath path) => OwnCollections.Contains(CloudPath.Of(path.Names[0])) ? own : friends;

    /// <summary>
    /// Sends the player's card, which is part of their save, to the friend's server. A failure there must not prevent
    /// saving, but the player must be told if the server says that their id belongs to somebody else. An id that only
    /// this account can have is never given up, whatever the server says. Otherwise the server could take it away, along
    /// with the presents and trophies that it has in the player's own cloud.
    /// </summary>
    private async Task ShowCard(DocumentWrite card)
    {
        _unseenCard = card;
        try
        {
            await friends.TryWrite([], [card], default);
            _unseenCard = null;
        }
        catch (CloudException exception) when (exception.Code != CloudError.PermissionDenied || IsOwn(card.Path.Name!))
        {
            Log.Warning($"[FriendsCloud] Could not send the player's card: {exception.Message}");
        }
    }

    private bool IsOwn(string player) => account.CurrentUser is { Id: var own } && (player == own || AccountKey.FindAccount(player) == own);
}
