using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// The addresses at which players reach this server. Games sign the address that they connect to, so another server can't use its players' signatures to sign
/// in here. The request's Host header isn't trusted.
/// </summary>
/// <param name="publicAddresses">The addresses given by the operator, which needn't include this machine's own.</param>
/// <param name="certificate">The server's certificate. The names in it are valid too.</param>
sealed class OwnAddresses(ServerAddress? publicAddresses, X509Certificate2? certificate)
{
    private const int MaxLoggedRefusals = 5;

    private readonly HashSet<string> _loggedRefusals = [];
    private readonly string[] _publicAddresses = [.. publicAddresses?.Addresses.SelectMany(GetSpellings) ?? []];

    /// <summary>
    /// The names of this machine. A machine in another player's network may have the same ones, so they only count if the operator has given no addresses.
    /// </summary>
    private readonly string[] _machineNames = publicAddresses == null ? ["localhost", Environment.MachineName, $"{Environment.MachineName}.local"] : [];

    /// <summary>
    /// Whether the address that a game has connected to belongs to this server. Valid are the operator's addresses, the names in the certificate, and the IP
    /// address at which the call arrived. Callers in the local network can also use this machine's names.
    /// </summary>
    /// <param name="address">The host, and the port unless it's the default one.</param>
    public bool Contains(string address, HttpContext call)
    {
        if (_publicAddresses.Contains(address, StringComparer.OrdinalIgnoreCase)) return true;
        if (!Uri.TryCreate($"{call.Request.Scheme}://{address}", UriKind.Absolute, out var uri)) return false;
        // A game only signs the host and port. Anything after them could refer to another server.
        var isHostAndPort = uri.Authority.Equals(address, StringComparison.OrdinalIgnoreCase);
        if (!isHostAndPort) return false;
        if (call.Connection is not { LocalIpAddress: { } localAddress, RemoteIpAddress: { } caller }) return false;

        // The holder of the certificate's key owns the name, and requests for it may be forwarded to another port.
        if (IsInCertificate(uri)) return true;
        return uri.Port == call.Connection.LocalPort && IsHostOfThisMachine(uri, localAddress, isLocalCaller: PrivateNetwork.Contains(caller));
    }

    /// <summary>Whether a game that has connected to this host can only have meant this machine.</summary>
    /// <param name="localAddress">The address at which the call has arrived.</param>
    private bool IsHostOfThisMachine(Uri uri, IPAddress localAddress, bool isLocalCaller)
    {
        var isIPAddress = IPAddress.TryParse(uri.DnsSafeHost, out var address);
        if (!isIPAddress) return isLocalCaller && _machineNames.Contains(uri.Host, StringComparer.OrdinalIgnoreCase);
        if (localAddress.IsIPv4MappedToIPv6) localAddress = localAddress.MapToIPv4();
        // Callers from other networks may have a different machine with the same private address.
        if (!isLocalCaller && PrivateNetwork.Contains(localAddress)) return false;
        return localAddress.Equals(address);
    }

    /// <summary>
    /// Returns the exception for a wrong address. Also logs the address for the operator, because players are only told that the server can't be reached.
    /// </summary>
    public CloudException Refuse(string address, HttpContext call)
    {
        var isLocalCaller = call.Connection.RemoteIpAddress is { } caller && PrivateNetwork.Contains(caller);
        var isAddress = Uri.TryCreate($"http://{address}", UriKind.Absolute, out var uri) && uri.Authority == address;
        if (isLocalCaller && isAddress && ShouldLogRefusal(address))
            Log.Warning(
                $"[OwnAddresses] Refused a player who used the unknown address {address}. "
                + $"If it is an address of this server, restart the server with --name {call.Request.Scheme}://{address}");
        // Don't repeat a stranger's address. The operator might add it, and another server could then sign in as its players.
        if (!isLocalCaller && ShouldLogRefusal("from the internet"))
            Log.Warning("[OwnAddresses] Refused a player from the internet who used an unknown address. If players can't sign in, check --name");
        return new(CloudError.Unauthenticated, "Unknown server address; set it with --name");
    }

    /// <summary>Returns true once for each of the first few addresses.</summary>
    private bool ShouldLogRefusal(string address)
    {
        lock (_loggedRefusals) return _loggedRefusals.Count < MaxLoggedRefusals && _loggedRefusals.Add(address);
    }

    /// <summary>
    /// Returns the address in all its spellings. "münchen.example" is "xn--mnchen-3ya.example" for
    /// machines, and players may enter either.
    /// </summary>
    private static IEnumerable<string> GetSpellings(Uri address) =>
        from host in (string[])[address.Host, address.IdnHost, new IdnMapping().GetUnicode(address.IdnHost)]
        select address.Authority.Replace(address.Host, host);

    private bool IsInCertificate(Uri uri)
    {
        try
        {
            // A wildcard certificate is shared with other servers of the domain, and any of them could sign in here in a player's name.
            return certificate?.MatchesHostname(uri.IdnHost, allowWildcards: false) == true;
        }
        catch (Exception exception) when (exception is ArgumentException or UriFormatException)
        {
            // This isn't a valid host name.
            return false;
        }
    }

    /// <summary>
    /// Returns the addresses for players in the same network, if the server listens on all of the machine's addresses. Without a network, only games on this
    /// machine can connect.
    /// </summary>
    public static IEnumerable<string> FindLocal(IEnumerable<string> listeningAddresses) =>
        from address in listeningAddresses
        let uri = new Uri(address)
        where uri.Scheme == Uri.UriSchemeHttp && ServerAddress.IsWildcard(uri)
        from playerAddress in FindPrivateAddresses().Select(host => $"http://{host}:{uri.Port}").DefaultIfEmpty($"http://localhost:{uri.Port} on this machine")
        select playerAddress;

    private static IEnumerable<IPAddress> FindPrivateAddresses()
    {
        IPInterfaceProperties[] networks =
        [
            .. from network in NetworkInterface.GetAllNetworkInterfaces()
            where network is { OperationalStatus: OperationalStatus.Up, NetworkInterfaceType: not NetworkInterfaceType.Loopback }
            select network.GetIPProperties(),
        ];
        // Networks without a router usually belong to virtual machines. If there is no router at all, two machines may be connected directly.
        var networksWithRouter = Array.FindAll(networks, static network => network.GatewayAddresses.Count > 0);
        return
            from network in networksWithRouter.Length > 0 ? networksWithRouter : networks
            from unicast in network.UnicastAddresses
            // Without https, games only connect to private addresses.
            where unicast.Address.AddressFamily == AddressFamily.InterNetwork && PrivateNetwork.Contains(unicast.Address)
            select unicast.Address;
    }

    /// <summary>Describes an address on which the server listens. Only names the port of 0.0.0.0 and [::], which players might otherwise enter.</summary>
    public static string Describe(string listeningAddress) =>
        Uri.TryCreate(listeningAddress, UriKind.Absolute, out var uri) && ServerAddress.IsWildcard(uri) ? $"port {uri.Port}" : listeningAddress;
}
