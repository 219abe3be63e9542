using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// The addresses under which players reach this server. A game signs the address that it has called. That exposes another server
/// that lets the game sign in there and forwards the signature to this one. What callers say about themselves isn't trusted.
/// </summary>
/// <param name="named">The addresses given by the operator, which needn't include this machine's own.</param>
/// <param name="certificate">Its names are valid too.</param>
sealed class OwnAddresses(ServerAddress? named, X509Certificate2? certificate)
{
    private const int MaxRefusedToTell = 5;

    private readonly HashSet<string> _refused = [];
    private readonly string[] _named = [.. named?.Addresses.SelectMany(Write) ?? []];

    /// <summary>
    /// Another machine, in another player's network, may have the same name. So these only count if the
    /// operator has given no addresses.
    /// </summary>
    private readonly string[] _machine = named == null ? ["localhost", Environment.MachineName, $"{Environment.MachineName}.local"] : [];

    public bool Contains(string address, HttpContext call)
    {
        if (_named.Contains(address, StringComparer.OrdinalIgnoreCase)) return true;
        if (!Uri.TryCreate($"{call.Request.Scheme}://{address}", UriKind.Absolute, out var called)
                // A game signs nothing more than this, and anything after it could refer to another server.
                || !called.Authority.Equals(address, StringComparison.OrdinalIgnoreCase)
                || call.Connection is not { LocalIpAddress: { } here, RemoteIpAddress: { } caller })
            return false;
        // The holder of the certificate's key owns the name, and requests for it may be forwarded to another port.
        if (IsInCertificate(called)) return true;
        if (called.Port != call.Connection.LocalPort) return false;
        var isNear = PrivateNetwork.Contains(caller);
        return IPAddress.TryParse(called.DnsSafeHost, out var host)
            ? host.Equals(here.IsIPv4MappedToIPv6 ? here.MapToIPv4() : here) && (isNear || !PrivateNetwork.Contains(here))
            : isNear && _machine.Contains(called.Host, StringComparer.OrdinalIgnoreCase);
    }

    /// <summary>Logs the address for the operator, because the player only reads that the server can't be reached.</summary>
    public CloudException Refuse(string address, HttpContext call)
    {
        var isNear = call.Connection.RemoteIpAddress is { } caller && PrivateNetwork.Contains(caller);
        if (isNear && Uri.TryCreate($"http://{address}", UriKind.Absolute, out var called) && called.Authority == address)
            lock (_refused)
                if (_refused.Count < MaxRefusedToTell && _refused.Add(address))
                    Log.Warning($"A game has used the address {address}. If that is correct, start the server with --name {call.Request.Scheme}://{address}");
        return new(CloudError.Unauthenticated, "Unknown server address; set it with --name");
    }

    /// <summary>
    /// Returns the address in all its spellings. "münchen.example" is "xn--mnchen-3ya.example" for
    /// machines, and players may enter either.
    /// </summary>
    private static IEnumerable<string> Write(Uri address) =>
        from host in (string[])[address.Host, address.IdnHost, new IdnMapping().GetUnicode(address.IdnHost)]
        select address.Authority.Replace(address.Host, host);

    private bool IsInCertificate(Uri called)
    {
        try
        {
            // A wildcard certificate is shared with other servers of the domain, and any of them could sign in here in a player's name.
            return certificate?.MatchesHostname(called.IdnHost, allowWildcards: false) == true;
        }
        catch (Exception exception) when (exception is ArgumentException or UriFormatException)
        {
            // That isn't a valid name for a machine.
            return false;
        }
    }

    /// <summary>Returns what players in the same network enter if the server listens on all of the machine's addresses.</summary>
    public static IEnumerable<string> FindNear(IEnumerable<string> listening) =>
        from address in listening
        let uri = new Uri(address)
        where uri is { Scheme: "http", Host: "0.0.0.0" or "[::]" }
        from card in NetworkInterface.GetAllNetworkInterfaces()
        let properties = card.GetIPProperties()
        where card.OperationalStatus == OperationalStatus.Up && properties.GatewayAddresses.Count > 0
        from own in properties.UnicastAddresses
        // Without https, games only connect to private addresses.
        where own.Address.AddressFamily == AddressFamily.InterNetwork && PrivateNetwork.Contains(own.Address)
        select $"http://{own.Address}:{uri.Port}";
}
