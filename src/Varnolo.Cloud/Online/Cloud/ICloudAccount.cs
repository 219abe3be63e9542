namespace Varnolo.Online.Cloud;

/// <summary>This installation's identity in the cloud. All other requests are made as this user.</summary>
public interface ICloudAccount
{
    /// <summary>The signed-in user, if any.</summary>
    CloudUser? CurrentUser { get; }

    /// <summary>Signs in without a name or password. The same installation always gets the same user.</summary>
    Task SignInAnonymously(CancellationToken cancellation = default);

    /// <summary>The ids of the user's players. An id belongs to the first user who writes under it.</summary>
    Task<IReadOnlyList<string>> FindPlayers(CancellationToken cancellation = default);

    /// <summary>A random id that this installation has created for itself. It's available offline, too.</summary>
    Task<string> GetInstallationId();
}

/// <summary>A signed-in user, valid until the cloud rejects them.</summary>
public sealed class CloudUser(string id)
{
    public string Id { get; } = id;
    public bool IsValid { get; internal set; } = true;
}
