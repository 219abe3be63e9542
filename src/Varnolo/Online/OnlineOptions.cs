using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>What the program was started with.</summary>
/// <param name="CloudFile">The cloud's file, for several games that share one; null for the one in the data folder.</param>
/// <param name="AsksTimeServers">Whether anybody outside this machine is asked for the time.</param>
/// <param name="Server">Where the player meets his friends, if that is not the game's own server.</param>
/// <param name="OwnServer">The one that the game was built for; null for a cloud on this machine.</param>
public sealed record OnlineOptions(
    string? CloudFile = null, bool AsksTimeServers = false, ServerAddress? Server = null, ServerAddress? OwnServer = null)
{
    public static OnlineOptions Current { get; set; } = new();

    /// <summary>Which cloud it is that the game uses.</summary>
    public string Cloud => Server?.ToString() ?? OwnServer?.ToString() ?? CloudFile ?? "";

    /// <summary>Whether the cloud is a server, where strangers meet.</summary>
    public bool MeetsStrangers => Server != null || OwnServer != null;

    /// <summary>Whether anybody else can be in the same cloud.</summary>
    public bool MeetsOthers => CloudFile != null || MeetsStrangers;
}
