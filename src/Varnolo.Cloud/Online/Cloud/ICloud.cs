using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

public enum CloudStatus
{
    Available,

    /// <summary>It does not answer.</summary>
    Away,

    /// <summary>It answers, but cannot do its work.</summary>
    Broken,
}

/// <summary>What the game keeps and looks up outside this machine. Its failures are <see cref="CloudException"/>s.</summary>
public interface ICloud : IService
{
    /// <summary>
    /// Where the player's saves, presents and remote values lie. While he meets others at a friend's server, that is another cloud, and each of
    /// the two may be away without the other.
    /// </summary>
    ICloud OwnCloud => this;

    ICloudAccount Account { get; }
    IDocumentStore Documents { get; }
    ITreeStore Tree { get; }
    ICloudFunctions Functions { get; }

    /// <summary>
    /// The line to it stands, for the first time or again, and what happened before may have been told late. Any thread may tell. A cloud on
    /// this machine needs no line.
    /// </summary>
    event Action? OnConnected { add { } remove { } }

    /// <summary>Whether it can be used now. A cloud in trouble is an answer here, not an exception.</summary>
    Task<CloudStatus> Check(CancellationToken cancellation = default);

    /// <summary>The current remote configuration: a text for each key.</summary>
    Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default);

    /// <summary>Copies a stored file to this machine.</summary>
    Task Download(string objectPath, string localPath, CancellationToken cancellation = default);
}
