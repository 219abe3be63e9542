using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

public enum CloudStatus
{
    Available,

    /// <summary>It doesn't respond.</summary>
    Away,

    /// <summary>It responds but can't do its work.</summary>
    Broken,
}

/// <summary>Everything that the game stores or looks up outside this machine. Failures throw a <see cref="CloudException"/>.</summary>
public interface ICloud : IService
{
    /// <summary>
    /// The cloud with the player's saves, presents and remote values. It's a different one while the player uses a
    /// friend's server, and each can be unavailable without the other.
    /// </summary>
    ICloud OwnCloud => this;

    ICloudAccount Account { get; }
    IDocumentStore Documents { get; }
    ITreeStore Tree { get; }
    ICloudFunctions Functions { get; }

    /// <summary>
    /// Raised on any thread whenever a connection has been established or restored. Earlier changes may have been reported
    /// late. A cloud on this machine needs no connection.
    /// </summary>
    event Action? OnConnected { add { } remove { } }

    /// <summary>Whether the cloud can be used now. Problems are returned, not thrown.</summary>
    Task<CloudStatus> Check(CancellationToken cancellation = default);

    /// <summary>Downloads the current remote configuration, with a text for each key.</summary>
    Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default);

    /// <summary>Copies a stored file to this machine.</summary>
    Task Download(string objectPath, string localPath, CancellationToken cancellation = default);
}
