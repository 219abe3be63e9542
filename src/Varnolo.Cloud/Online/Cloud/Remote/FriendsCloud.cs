using Varnolo.Core.Services;
using Varnolo.Core.Timing;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>
/// The cloud for players who use a friend's server. The server provides duels, rooms and leagues. Saves, presents and remote values stay in
/// the cloud that the game was built for, where the friend can't tamper with them.
/// </summary>
internal sealed class FriendsCloud : BaseService, ICloud
{
    private readonly RemoteCloud _friendsCloud;

    public FriendsCloud(ICloud ownCloud, RemoteCloud friendsCloud) : base(autoInitialize: false)
    {
        OwnCloud = ownCloud;
        _friendsCloud = friendsCloud;
        Account = new FriendsAccount(ownCloud.Account, friendsCloud.Account);
        var documents = new FriendsDocuments((DocumentStore)ownCloud.Documents, (DocumentStore)friendsCloud.Documents, friendsCloud.Account);
        friendsCloud.OnConnected += documents.ResendCard;
        Documents = documents;
    }

    public event Action? OnConnected
    {
        add => _friendsCloud.OnConnected += value;
        remove => _friendsCloud.OnConnected -= value;
    }

    public ICloud OwnCloud { get; }
    public ICloudAccount Account { get; }
    public IDocumentStore Documents { get; }
    public ITreeStore Tree => OwnCloud.Tree;
    public ICloudFunctions Functions => _friendsCloud.Functions;

    public Task<CloudStatus> Check(CancellationToken cancellation = default) => _friendsCloud.Check(cancellation);

    public Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default) => OwnCloud.FetchRemoteValues(cancellation);

    public Task Download(string objectPath, string localPath, CancellationToken cancellation = default) =>
        OwnCloud.Download(objectPath, localPath, cancellation);

    public override void Dispose()
    {
        _friendsCloud.Dispose();
        ((IDisposable)OwnCloud).Dispose();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>
/// Signs in to both clouds with the same key, so the player has the same account in both. Only the player's own cloud decides which
/// saves belong to the account.
/// </summary>
internal sealed class FriendsAccount(ICloudAccount ownAccount, ICloudAccount friendsAccount) : ICloudAccount
{
    public CloudUser? CurrentUser => ownAccount.CurrentUser;

    public async Task SignInAnonymously(CancellationToken cancellation = default)
    {
        try
        {
            await ownAccount.SignInAnonymously(cancellation);
        }
        finally
        {
            // The friend's server may be available even if the player's own cloud isn't.
            _ = SignInToFriendsServer();
        }
    }

    public Task<IReadOnlyList<string>> FindPlayers(CancellationToken cancellation = default) => ownAccount.FindPlayers(cancellation);

    public Task<string> GetInstallationId() => ownAccount.GetInstallationId();

    /// <summary>Signs in to the friend's server. If it can't be reached now, the account completes the sign-in when it is connected.</summary>
    private async Task SignInToFriendsServer()
    {
        try
        {
            await friendsAccount.SignInAnonymously();
        }
        catch (CloudException exception)
        {
            Log.Info($"[FriendsCloud] Not signed in to the friend's server yet: {exception.Message}");
        }
    }
}

/// <summary>
/// Sends each request to the cloud that stores its collection: the player's own or the friend's server. A transaction can only use one of them.
/// </summary>
internal sealed class FriendsDocuments(DocumentStore ownDocuments, DocumentStore friendsDocuments, ICloudAccount friendsAccount) : DocumentStore
{
    /// <summary>The collections on the friend's server. The friend could read and change them, so all others stay in the player's own cloud.</summary>
    private static readonly string[] FriendsCollections =
    [
        FirestoreConstants.PlayerCardsCollectionName,
        FirestoreConstants.MatchQueueCollectionName,
        FirestoreConstants.PlayerMatchesCollectionName,
        FirestoreConstants.ActiveGamesCollectionName,
    ];

    /// <summary>The longest time that a friend's server can delay saving.</summary>
    private static readonly TimeSpan CardTimeout = TimeSpan.FromSeconds(2);

    private DocumentWrite? _unsentCard;

    public override Task<CloudDocument> Read(CloudPath path, CancellationToken cancellation = default) => GetStore(path).Read(path, cancellation);

    public override Task<IReadOnlyList<CloudDocument>> Find(DocumentQuery query, CancellationToken cancellation = default) =>
        GetStore(query.Collection).Find(query, cancellation);

    public override Task<int> Count(DocumentQuery query, CancellationToken cancellation = default) => GetStore(query.Collection).Count(query, cancellation);

    public override IDisposable Listen(CloudPath path, Action<CloudDocument> onChange, Action<CloudException>? onFailure = null) =>
        GetStore(path).Listen(path, onChange, onFailure);

    public override IDisposable ListenAll(CloudPath collection, Action<IReadOnlyList<CloudDocument>> onChange, Action<CloudException>? onFailure = null) =>
        GetStore(collection).ListenAll(collection, onChange, onFailure);

    protected internal override async Task<bool> TryWrite(
        IReadOnlyList<(CloudPath Path, long Version)> reads, IReadOnlyList<DocumentWrite> writes, CancellationToken cancellation)
    {
        var store = GetStore(writes.Count > 0 ? writes[0].Path : reads[0].Path);
        if (!await store.TryWrite(reads, writes, cancellation)) return false;
        if (store != ownDocuments) return true;
        foreach (var save in writes) await ShareCard(save, cancellation);
        return true;
    }

    public void ResendCard()
    {
        if (_unsentCard is { } card) SendCard(card).LogFailure("[FriendsCloud] The friend's server rejected the player's card");
    }

    /// <summary>Sends the player's card to the friend's server if a change to their save contains it. Doesn't wait long for a slow server.</summary>
    private async Task ShareCard(DocumentWrite save, CancellationToken cancellation)
    {
        const string Card = FirestoreConstants.MultiplayerProfileFieldName;
        if (!save.Fields.TryGetValue(Card, out var card)) return;
        var sending = SendCard(DocumentWrite.Merge(save.Path, new Dictionary<string, object?> { [Card] = card }));
        var firstToEnd = await Task.WhenAny(sending, Task.Delay(CardTimeout, cancellation));
        if (firstToEnd == sending) await sending;
        else sending.LogFailure("[FriendsCloud] The friend's server rejected the player's card");
    }

    private DocumentStore GetStore(CloudPath path) => FriendsCollections.Contains(path.Names[0]) ? friendsDocuments : ownDocuments;

    /// <summary>Sends the player's card, which is part of their save, to the friend's server.</summary>
    /// <exception cref="CloudException">The player's ID is already taken on that server. The game then needs another one.</exception>
    private async Task SendCard(DocumentWrite card)
    {
        _unsentCard = card;
        try
        {
            await friendsDocuments.TryWrite([], [card], default);
            _unsentCard = null;
        }
        catch (CloudException exception)
        {
            // Don't believe it if the id is derived from this account. A malicious server could make the player give up their presents and trophies.
            var belongsToSomebodyElse = exception.Code == CloudError.PermissionDenied && !IsDerivedFromAccount(card.Path.Name!);
            if (belongsToSomebodyElse) throw;
            Log.Warning($"[FriendsCloud] Could not send the player's card: {exception.Message}");
        }
    }

    private bool IsDerivedFromAccount(string player) =>
        friendsAccount.CurrentUser is { Id: var accountId } && (player == accountId || AccountKey.FindAccount(player) == accountId);
}
