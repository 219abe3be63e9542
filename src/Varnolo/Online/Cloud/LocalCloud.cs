/*
 * Serves configuration values and downloads from a local folder through the ICloud interface.
 * FetchRemoteValues and Download both pass through Travel first, which applies the configured
 * delay and outage before any file is touched. Check only reads the switches, so it reports an
 * outage as a status, without waiting or throwing.
 */
using Newtonsoft.Json;
using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

/// <summary>
/// A cloud in a folder of this machine: "remote_values.json" holds the remote configuration, the other files lie
/// under their own paths. It can be told to be away, slow or broken.
/// </summary>
public sealed class LocalCloud(string folder) : BaseService(autoInitialize: false), ICloud
{
    public const string RemoteValuesFile = "remote_values.json";

    private readonly string _folder = Path.GetFullPath(folder);

    public bool IsOffline { get; set; }
    public bool IsFailing { get; set; }
    public TimeSpan Delay { get; set; }

    public Task<CloudStatus> Check(CancellationToken cancellation = default) =>
        Task.FromResult(IsOffline ? CloudStatus.Away : IsFailing ? CloudStatus.Broken : CloudStatus.Available);

    public async Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default)
    {
        await Travel(cancellation);
        var path = Path.Combine(_folder, RemoteValuesFile);
        // A missing file counts as an empty configuration, and so does a file that contains just
        // the JSON word null. Malformed JSON throws.
        if (!File.Exists(path)) return new Dictionary<string, string>();
        var text = await File.ReadAllTextAsync(path, cancellation);
        return JsonConvert.DeserializeObject<Dictionary<string, string>>(text) ?? [];
    }

    public async Task Download(string objectPath, string localPath, CancellationToken cancellation = default)
    {
        await Travel(cancellation);
        // Cancellation can only keep the copy from starting; once begun, it runs to its end.
        await Task.Run(() => File.Copy(Find(objectPath), localPath, overwrite: true), cancellation);
    }

    public override void ResolveDependencies(ServiceDependencyResolver dependencyResolver) { }

    protected override Task OnInitialize() => Task.CompletedTask;

    private string Find(string objectPath)
    {
        var path = Path.GetFullPath(objectPath, _folder);
        // With the folder /cloud, "a/../../x" resolves to /x, whose relative path "../x" is
        // rejected. The rooted case covers a path on another Windows drive, which has no relative
        // form.
        if (Path.GetRelativePath(_folder, path) is var relative && (relative.StartsWith("..", StringComparison.Ordinal) || Path.IsPathRooted(relative)))
            throw new ArgumentException($"[LocalCloud] '{objectPath}' lies outside the cloud");
        return File.Exists(path) ? path : throw new FileNotFoundException($"There is no '{objectPath}' in the cloud");
    }

    private async Task Travel(CancellationToken cancellation)
    {
        // The delay comes first, so failures arrive late too. Offline wins over failing, as in
        // Check.
        if (Delay > TimeSpan.Zero) await Task.Delay(Delay, cancellation);
        if (IsOffline) throw new IOException("The cloud is not online");
        if (IsFailing) throw new InvalidDataException("The cloud answered with an error");
    }
}
