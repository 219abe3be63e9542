using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

/// <summary>What the game keeps and looks up outside this machine.</summary>
public interface ICloud : IService
{
    /// <summary>The current remote configuration: a text for each key.</summary>
    Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default);

    /// <summary>Copies a stored file to this machine.</summary>
    Task Download(string objectPath, string localPath, CancellationToken cancellation = default);
}

/// <summary>
/// A cloud in a folder of this machine: "remote_values.json" holds the remote configuration, the other files lie
/// under their own paths. It can be told to be away, slow or broken.
/// </summary>
public sealed class LocalCloud(string folder) : BaseService(autoInitialize: false), ICloud
{
    public const string RemoteValuesFile = "remote_values.json";

    public bool IsOffline { get; set; }
    public bool IsFailing { get; set; }
    public TimeSpan Delay { get; set; }

    public async Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default)
    {
        await Travel(cancellation);
        var path = Path.Combine(folder, RemoteValuesFile);
        if (!File.Exists(path)) return new Dictionary<string, string>();
        var text = await File.ReadAllTextAsync(path, cancellation);
        return Newtonsoft.Json.JsonConvert.DeserializeObject<Dictionary<string, string>>(text) ?? [];
    }

    public async Task Download(string objectPath, string localPath, CancellationToken cancellation = default)
    {
        await Travel(cancellation);
        var source = Path.GetFullPath(Path.Combine(folder, objectPath));
        if (!source.StartsWith(Path.GetFullPath(folder) + Path.DirectorySeparatorChar, StringComparison.Ordinal))
            throw new ArgumentException($"[LocalCloud] '{objectPath}' lies outside the cloud");
        await Task.Run(() => File.Copy(source, localPath, overwrite: true), cancellation);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;

    private async Task Travel(CancellationToken cancellation)
    {
        if (Delay > TimeSpan.Zero) await Task.Delay(Delay, cancellation);
        if (IsOffline) throw new IOException("The cloud is not online");
        if (IsFailing) throw new InvalidDataException("The cloud answered with an error");
    }
}
