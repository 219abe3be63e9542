using Varnolo.Core.Services;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online.Cloud.Embedded;

/// <summary>
/// A cloud in a file on this machine. It behaves like a server: users must sign in, can't access other users' data, and may find the cloud unavailable.
/// </summary>
internal sealed class EmbeddedCloud : BaseService, ICloud
{
    private readonly CloudDatabase _database;
    private readonly CloudLink _link;

    /// <param name="path">The file, which several games can share, or null for an in-memory cloud.</param>
    /// <param name="accountPath">The file with this installation's identity, or null to get a new identity every time.</param>
    public EmbeddedCloud(string? path, string? accountPath, CloudConditions? conditions = null, TimeProvider? clock = null) : base(autoInitialize: false)
    {
        _database = new(path, clock);
        _link = new(_database, conditions ?? new());
        Account = new EmbeddedAccount(_link, accountPath);
        Documents = new EmbeddedDocuments(_link);
        Tree = new EmbeddedTree(_link);
        Functions = new EmbeddedFunctions(_link);
    }

    public ICloudAccount Account { get; }
    public IDocumentStore Documents { get; }
    public ITreeStore Tree { get; }
    public ICloudFunctions Functions { get; }

    public async Task<CloudStatus> Check(CancellationToken cancellation = default)
    {
        try
        {
            await _link.RunWithoutUser(static _ => true, cancellation);
            return CloudStatus.Available;
        }
        catch (CloudException exception)
        {
            return exception.Code == CloudError.Unavailable ? CloudStatus.Away : CloudStatus.Broken;
        }
    }

    public async Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default) =>
        (await _link.RunWithoutUser(
            static session => session.Query("SELECT key, text FROM remote_values", static row => (Key: row.GetString(0), Text: row.GetString(1))),
            cancellation))
        .ToDictionary(static value => value.Key, static value => value.Text);

    public async Task Download(string objectPath, string localPath, CancellationToken cancellation = default)
    {
        var found = await _link.RunWithoutUser(
            session => session.Query("SELECT content FROM files WHERE path = $0", static row => (byte[])row.GetValue(0), objectPath), cancellation);
        if (found.Count == 0) throw new CloudException(CloudError.NotFound, $"'{objectPath}' not found in the cloud");
        await File.WriteAllBytesAsync(localPath, found[0], cancellation);
    }

    internal AccountKey GetAccountKey() => ((EmbeddedAccount)Account).GetKey();

    public override void Dispose()
    {
        ((EmbeddedAccount)Account).Dispose();
        _database.Dispose();
        base.Dispose();
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
