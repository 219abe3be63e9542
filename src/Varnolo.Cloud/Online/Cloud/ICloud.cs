using Varnolo.Core.Services;

namespace Varnolo.Online.Cloud;

public enum CloudStatus
{
    Available,

    /// <summary>The cloud doesn't respond.</summary>
    Away,

    /// <summary>The cloud responds but isn't working.</summary>
    Broken,
}

/// <summary>Gives access to everything that the game stores or looks up in the cloud. Failures throw a <see cref="CloudException"/>.</summary>
public interface ICloud : IService
{
    /// <summary>
    /// The cloud with the player's saves, presents and remote values. While the player uses a friend's server, this is a different cloud, and each can be
    /// unavailable independently of the other.
    /// </summary>
    ICloud OwnCloud => this;

    /// <summary>Whether this is a friend's server, which is only for playing with others. The player's saves are in their own cloud then.</summary>
    bool IsFriendsServer => OwnCloud != this;

    ICloudAccount Account { get; }
    IDocumentStore Documents { get; }
    ITreeStore Tree { get; }
    ICloudFunctions Functions { get; }

    /// <summary>
    /// Raised on any thread when a connection has been established or restored. Changes made before that may be reported late. Never raised by a cloud on this
    /// machine.
    /// </summary>
    event Action? OnConnected { add { } remove { } }

    /// <summary>Checks whether the cloud can be used now. Returns problems instead of throwing them.</summary>
    Task<CloudStatus> Check(CancellationToken cancellation = default);

    /// <summary>Downloads the current remote configuration: a string for each key.</summary>
    Task<IReadOnlyDictionary<string, string>> FetchRemoteValues(CancellationToken cancellation = default);

    /// <summary>Downloads a stored file to the given path.</summary>
    Task Download(string objectPath, string localPath, CancellationToken cancellation = default);
}
