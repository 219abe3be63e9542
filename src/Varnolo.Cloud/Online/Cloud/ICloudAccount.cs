namespace Varnolo.Online.Cloud;

/// <summary>Who this installation is to the cloud. Everything else that is asked there is asked in the name of this user.</summary>
public interface ICloudAccount
{
    /// <summary>The user who is signed in, if there is one.</summary>
    CloudUser? CurrentUser { get; }

    /// <summary>Signs in without a name or a password. The same installation is the same user for ever.</summary>
    Task SignInAnonymously(CancellationToken cancellation = default);

    /// <summary>The players whose records are the signed-in user's: himself, and those in whose name he was the first to write.</summary>
    Task<IReadOnlyList<string>> FindPlayers(CancellationToken cancellation = default);

    /// <summary>A random id that this installation made up for itself; it is known without the cloud too.</summary>
    Task<string> GetInstallationId();
}

/// <summary>A signed-in user, valid until the cloud refuses him.</summary>
public sealed class CloudUser(string id)
{
    public string Id { get; } = id;
    public bool IsValid { get; internal set; } = true;
}
