using System.Globalization;
using System.Net;
using System.Net.NetworkInformation;
using System.Net.Sockets;
using System.Security.Cryptography.X509Certificates;
using Varnolo.Online.Cloud;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>
/// What players call this server by. A game signs the address that it has called, so another server that has it sign for
/// this one and passes the answer on is found out here. What the caller says of himself counts for nothing.
/// </summary>
/// <param name="named">By the operator, who needs not name this machine's own addresses.</param>
/// <param name="certificate">It stands for its names.</param>
sealed class OwnAddresses(ServerAddress? named, X509Certificate2? certificate)
{
    private const int MostRefusedToTell = 5;

    private readonly HashSet<string> _refused = [];
    private readonly string[] _named = [.. named?.Addresses.SelectMany(Write) ?? []];

    /// <summary>Another machine, near another player, may be called the same; so they count only where the operator has named none.</summary>
    private readonly string[] _machine = named == null ? ["localhost", Environment.MachineName, $"{Environment.MachineName}.local"] : [];

    public bool Contains(string address, HttpContext call)
    {
        if (_named.Contains(address, StringComparer.OrdinalIgnoreCase)) return true;
        if (!Uri.TryCreate($"{call.Request.Scheme}://{address}", UriKind.Absolute, out var called)
                // A game signs no more than this, and whatever followed could stand for another server.
                || !called.Authority.Equals(address, StringComparison.OrdinalIgnoreCase)
                || call.Connection is not { LocalIpAddress: { } here, RemoteIpAddress: { } caller })
            return false;
        // Whoever has the certificate's key is that name, and what comes for it may be passed on to another port.
        if (IsInCertificate(called)) return true;
        if (called.Port != call.Connection.LocalPort) return false;
        var isNear = PrivateNetwork.Contains(caller);
        return IPAddress.TryParse(called.DnsSafeHost, out var host)
            ? host.Equals(here.IsIPv4MappedToIPv6 ? here.MapToIPv4() : here) && (isNear || !PrivateNetwork.Contains(here))
            : isNear && _machine.Contains(called.Host, StringComparer.OrdinalIgnoreCase);
    }

    /// <summary>The player only reads that nobody can be reached, so whoever looks after the server hears of it here.</summary>
    public CloudException Refuse(string address, HttpContext call)
    {
        var isNear = call.Connection.RemoteIpAddress is { } caller && PrivateNetwork.Contains(caller);
        if (isNear && Uri.TryCreate($"http://{address}", UriKind.Absolute, out var called) && called.Authority == address)
            lock (_refused)
                if (_refused.Count < MostRefusedToTell && _refused.Add(address))
                    Log.Warning($"Somebody has called this server {address}. If that is right, start it with --name {call.Request.Scheme}://{address}");
        return new(CloudError.Unauthenticated, "The server does not know that it is called so; --name tells it");
    }

    /// <summary>"münchen.example" is "xn--mnchen-3ya.example" for machines, and players may enter either.</summary>
    private static IEnumerable<string> Write(Uri address) =>
        from host in (string[])[address.Host, address.IdnHost, new IdnMapping().GetUnicode(address.IdnHost)]
        select address.Authority.Replace(address.Host, host);

    private bool IsInCertificate(Uri called)
    {
        try
        {
            // One for a whole domain is also its neighbours', and any of them could sign in here in a visitor's name.
            return certificate?.MatchesHostname(called.IdnHost, allowWildcards: false) == true;
        }
        catch (Exception exception) when (exception is ArgumentException or UriFormatException)
        {
            // No machine can be called so.
            return false;
        }
    }

    /// <summary>What players in the same network enter for a server that listens there.</summary>
    public static IEnumerable<string> FindNear(IEnumerable<string> listening) =>
        from address in listening
        let uri = new Uri(address)
        where uri is { Scheme: "http", Host: "0.0.0.0" or "[::]" }
        from card in NetworkInterface.GetAllNetworkInterfaces()
        let properties = card.GetIPProperties()
        where card.OperationalStatus == OperationalStatus.Up && properties.GatewayAddresses.Count > 0
        from own in properties.UnicastAddresses
        // Without https, games call no other one.
        where own.Address.AddressFamily == AddressFamily.InterNetwork && PrivateNetwork.Contains(own.Address)
        select $"http://{own.Address}:{uri.Port}";
}
