using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>
/// The online options that the game was started with. The player's saves are on <see cref="OwnServer"/> or, if that's null, in a cloud on this machine.
/// <see cref="FriendsServer"/> is only for playing with friends on a different server.
/// </summary>
/// <param name="CloudFile">The cloud's file, if several games share one. Null for the one in the data folder.</param>
/// <param name="AsksTimeServers">Whether to ask time servers on the internet.</param>
/// <param name="FriendsServer">The server for playing with friends. Null to use the cloud with the player's saves.</param>
/// <param name="OwnServer">The server that the game was built for. Null for a cloud on this machine.</param>
/// <param name="UsesOwnServer">Whether to connect to that server. Only the program does: tests would leave their players among the real ones.</param>
public sealed record OnlineOptions(
    string? CloudFile = null, bool AsksTimeServers = false, ServerAddress? FriendsServer = null, ServerAddress? OwnServer = null, bool UsesOwnServer = false)
{
    public static OnlineOptions Current { get; set; } = new();

    /// <summary>Identifies the cloud in use: a server address, a file path, or empty for the default file.</summary>
    public string Cloud => FriendsServer?.ToString() ?? OwnServer?.ToString() ?? CloudFile ?? "";

    /// <summary>Whether the cloud is a server, which strangers use too.</summary>
    public bool UsesServer => FriendsServer != null || OwnServer != null;

    /// <summary>Whether other players can be in the same cloud.</summary>
    public bool CanHaveOtherPlayers => CloudFile != null || UsesServer;
}
