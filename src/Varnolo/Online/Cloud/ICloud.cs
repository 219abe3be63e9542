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
