using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Embedded;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>
/// The cloud with the player's saves, gifts and remote values: a file on this machine, or the server that the game was built for.
/// The program requests the remote values before anything else, because they arrive slowly and the startup only waits briefly for them.
/// </summary>
public sealed class OwnCloud : BaseService
{
    private static Task<OwnCloud>? _preloaded;

    private readonly string? _accountPath;

    private OwnCloud(string? dataFolder, Resources resources, bool startsOffline = false) : base(autoInitialize: false)
    {
        // Set this first, because a connection to a server begins as soon as it is created.
        Conditions.IsOffline = startsOffline;
        var options = OnlineOptions.Current;
        _accountPath = InDataFolder("account.json");
        Local = new(options.CloudFile ?? InDataFolder("cloud.db"), _accountPath, Conditions);
        Cloud = FriendServer.FindOwn(options, resources) is { } server ? new RemoteCloud(server.Addresses, Local, Conditions) : Local;

        string? InDataFolder(string name) => dataFolder == null ? null : Path.Combine(dataFolder, name);
    }

    internal ICloud Cloud { get; }

    /// <summary>The cloud on this machine. If the game uses a server, this only stores data that other machines don't need.</summary>
    internal EmbeddedCloud Local { get; }

    internal CloudConditions Conditions { get; } = new();

    /// <summary>The remote values that <see cref="Begin"/> requested. Null if it wasn't called.</summary>
    internal Task<IReadOnlyDictionary<string, string>>? RemoteValues { get; private set; }

    /// <summary>Requests the remote values while the main thread opens the window. Later, all threads are busy loading tables.</summary>
    /// <param name="dataFolder">Null to store nothing.</param>
    /// <param name="startsOffline">Whether to simulate a start without a connection.</param>
    public static void Begin(string? dataFolder, bool startsOffline = false) => _preloaded = Task.Run(() =>
    {
        var cloud = new OwnCloud(dataFolder, new(), startsOffline);
        cloud.RemoteValues = cloud.Cloud.FetchRemoteValues();
        return cloud;
    });

    /// <summary>Returns the instance that <see cref="Begin"/> created. Creates one if there is none or it has already been taken.</summary>
    internal static OwnCloud Take(Stage stage)
    {
        var preloaded = Interlocked.Exchange(ref _preloaded, null);
        return preloaded == null ? new(stage.DataFolder, stage.Resources) : preloaded.GetAwaiter().GetResult();
    }

    /// <summary>Opens a cloud that the player used before, to finish what they started there. It is closed together with this object.</summary>
    /// <param name="name">The name from <see cref="OnlineOptions.Cloud"/>.</param>
    /// <returns>Null if that cloud no longer exists.</returns>
    internal ICloud? OpenFormer(string name)
    {
        BaseService? cloud = null;
        var isServer = name.Contains(Uri.SchemeDelimiter);
        if (isServer && ServerAddress.Parse(name) is { } server) cloud = new RemoteCloud(server.Addresses, null, _accountPath, Conditions);
        if (!isServer && File.Exists(name)) cloud = new EmbeddedCloud(name, _accountPath, Conditions);
        if (cloud != null) Own(cloud);
        return (ICloud?)cloud;
    }

    protected override Task OnInitialize() => Task.CompletedTask;
}
