using Varnolo.Core.Services;
using Varnolo.Online.Cloud.Embedded;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>A cloud on a server that many players share. Data that only this machine needs stays in a local file.</summary>
internal sealed class RemoteCloud : BaseService, ICloud
{
    private readonly EmbeddedCloud _local;
    private readonly ServerConnection _connection;

    /// <param name="addresses">The addresses of the server, or of several that share a database, for example "https://varnolo.example".</param>
    /// <param name="path">The file for the data that stays on this machine.</param>
    /// <param name="accountPath">The file with this installation's identity, or null to get a new identity every time.</param>
    public RemoteCloud(IReadOnlyList<Uri> addresses, string? path, string? accountPath, CloudConditions? conditions = null)
        : this(addresses, new EmbeddedCloud(path, accountPath, conditions ??= new()), conditions) { }

    /// <param name="local">The cloud for the data that stays on this machine.</param>
    internal RemoteCloud(IReadOnlyList<Uri> addresses, EmbeddedCloud local, CloudConditions conditions) : base(autoInitialize: false)
    {
        _local = local;
        _connection = new(addresses, _local.GetAccountKey(), conditions);
        Account = new RemoteAccount(_connection, _local.Account);
        Documents = new RemoteDocuments(_connection);
        Functions = new RemoteFunctions(_connection);
        // Connects in the background, since the game doesn't need the connection yet.
        _connection.Begin();
    }

    public event Action? OnConnected
    {
        add => _connection.OnConnected += value;
        remove => _connection.OnConnected -= value;
    }

    public ICloudAccount Account { get; }
    public IDocumentStore Documents { get; }
    public ITreeStore Tree => _local.Tree;
    public ICloudFunctions Functions { get; }

    public async Task<CloudStatus> Check(CancellationToken cancellation = default)
    {
        try
        {
            await _connection.Connect(cancellation);
            // If this server has lost its database, the game only switches to another server after a failed request. Send one here, because players who are
            // just waiting for an opponent send no others.
            if (_connection.HasOtherServers) await _connection.Request(CloudRequest.Players, null, cancellation);
            return CloudStatus.Available;
        }
        catch (CloudException)
        {
            return CloudStatus.Away;
        }
    }

    public async Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default)
    {
        await _connection.Connect(cancellation);
        return CloudValue.To<Dictionary<string, string>>(await _connection.Request(CloudRequest.Values, null, cancellation));
    }

    public async Task Download(string objectPath, string localPath, CancellationToken cancellation = default)
    {
        var content = CloudWire.Get<string>(await _connection.Request(CloudRequest.File, new { path = objectPath }, cancellation));
        await File.WriteAllBytesAsync(localPath, Convert.FromBase64String(content), cancellation);
    }

    public override void Dispose()
    {
        _connection.Dispose();
        _local.Dispose();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}

/// <summary>This installation's account on servers. It's the same user at every address and on every server.</summary>
internal sealed class RemoteAccount : ICloudAccount
{
    private readonly ServerConnection _connection;
    private readonly ICloudAccount _local;
    private bool _isSignInRequested;

    public RemoteAccount(ServerConnection connection, ICloudAccount local)
    {
        _connection = connection;
        _local = local;
        // Completes a sign-in that failed earlier, because callers don't retry.
        connection.OnConnected += () =>
        {
            if (_isSignInRequested) CurrentUser ??= new(connection.Account);
        };
    }

    public CloudUser? CurrentUser { get; private set; }

    public async Task SignInAnonymously(CancellationToken cancellation = default)
    {
        _isSignInRequested = true;
        // Sign in to the local data first, which also works offline.
        await _local.SignInAnonymously(cancellation);
        await _connection.Connect(cancellation);
        if (CurrentUser is not { IsValid: true }) CurrentUser = new(_connection.Account);
    }

    public async Task<IReadOnlyList<string>> FindPlayers(CancellationToken cancellation = default) =>
        CloudValue.To<string[]>(await _connection.Request(CloudRequest.Players, null, cancellation));

    public Task<string> GetInstallationId() => _local.GetInstallationId();
}

internal sealed class RemoteFunctions(ServerConnection connection) : ICloudFunctions
{
    public Task<object?> Call(string region, string name, IReadOnlyDictionary<string, object?> request, CancellationToken cancellation = default) =>
        connection.Request(CloudRequest.Call, new { region, name, request }, cancellation);
}
