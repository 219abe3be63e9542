using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Online;

/// <summary>What the program was started with.</summary>
/// <param name="CloudFile">The cloud's file, for several games that share one; null for the one in the data folder.</param>
/// <param name="AsksTimeServers">Whether anybody outside this machine is asked for the time.</param>
/// <param name="Server">All addresses of the server that has the cloud; null for a cloud on this machine.</param>
public sealed record OnlineOptions(string? CloudFile = null, bool AsksTimeServers = false, ServerAddress? Server = null)
{
    public static OnlineOptions Current { get; set; } = new();

    /// <summary>Whether anybody else can be in the same cloud.</summary>
    public bool MeetsOthers => CloudFile != null || Server != null;
}
