using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>
/// The cloud that has the player's saves, presents and remote values: a file of this machine, or the server that the game was
/// built for. The start waits only a moment for remote values, and the way to them is long, so the program begins with it.
/// </summary>
public sealed class OwnCloud : BaseService
{
    private static Task<OwnCloud>? _begun;

    private readonly string? _accountPath;

    private OwnCloud(string? dataFolder, Resources resources) : base(autoInitialize: false)
    {
        var options = OnlineOptions.Current;
        _accountPath = InDataFolder("account.json");
        Local = new(options.CloudFile ?? InDataFolder("cloud.db"), _accountPath, Conditions);
        Cloud = FriendServer.FindOwn(options, resources) is { } server ? new RemoteCloud(server.Addresses, Local, Conditions) : Local;

        string? InDataFolder(string name) => dataFolder == null ? null : Path.Combine(dataFolder, name);
    }

    internal ICloud Cloud { get; }

    /// <summary>What stays on this machine in any case.</summary>
    internal EmbeddedCloud Local { get; }

    internal CloudConditions Conditions { get; } = new();

    /// <summary>The remote values, if they were asked for before anybody needed them.</summary>
    internal Task<IReadOnlyDictionary<string, string>>? RemoteValues { get; private set; }

    /// <summary>Asks it for the remote values while the main thread opens the window. Later all threads are busy with the tables.</summary>
    /// <param name="dataFolder">Null to keep nothing.</param>
    public static void Begin(string? dataFolder) => _begun = Task.Run(() =>
    {
        var cloud = new OwnCloud(dataFolder, new());
        cloud.RemoteValues = cloud.Cloud.FetchRemoteValues();
        return cloud;
    });

    /// <summary>The one that was begun, once; after that a new one each time.</summary>
    internal static OwnCloud Take(Stage stage) => Interlocked.Exchange(ref _begun, null)?.GetAwaiter().GetResult() ?? new(stage.DataFolder, stage.Resources);

    /// <summary>One at which the player was before, to end there what he has begun. It closes with this one at the latest.</summary>
    /// <param name="name">As <see cref="OnlineOptions.Cloud"/> tells it.</param>
    /// <returns>Null where there is none any more.</returns>
    internal ICloud? OpenFormer(string name)
    {
        BaseService? cloud = name.Contains(Uri.SchemeDelimiter)
            ? ServerAddress.Parse(name) is { } server ? new RemoteCloud(server.Addresses, null, _accountPath, Conditions) : null
            : File.Exists(name) ? new EmbeddedCloud(name, _accountPath, Conditions) : null;
        if (cloud != null) Own(cloud);
        return (ICloud?)cloud;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
