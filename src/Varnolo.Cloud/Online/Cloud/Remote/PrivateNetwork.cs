using System.Net;
using System.Net.Sockets;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>Recognises addresses on this machine and its local network. Strangers can't intercept those connections, so https isn't needed.</summary>
internal static class PrivateNetwork
{
    public static readonly IReadOnlyList<IPNetwork> Networks =
        [.. ((string[])["10.0.0.0/8", "172.16.0.0/12", "192.168.0.0/16", "169.254.0.0/16", "127.0.0.0/8", "::1/128", "fc00::/7", "fe80::/10"])
            .Select(IPNetwork.Parse)];

    public static bool Contains(IPAddress address)
    {
        if (address.IsIPv4MappedToIPv6) address = address.MapToIPv4();
        return Networks.Any(network => network.Contains(address));
    }

    /// <summary>Whether a game can connect to this address without https.</summary>
    public static async Task<bool> Contains(Uri address, CancellationToken cancellation)
    {
        try
        {
            var found = await Dns.GetHostAddressesAsync(address.DnsSafeHost, cancellation);
            return found.Length > 0 && Array.TrueForAll(found, Contains);
        }
        catch (SocketException)
        {
            return false;
        }
    }
}
