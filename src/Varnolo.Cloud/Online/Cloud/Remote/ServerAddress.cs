using System.Net;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>The address of a server as players enter it: one URL, or several separated by commas.</summary>
public sealed record ServerAddress(IReadOnlyList<Uri> Addresses)
{
    /// <summary>The default port of a server.</summary>
    public const int Port = 5170;

    /// <summary>Whether an address is on the internet but has no https, so that games refuse to connect to it. Names aren't looked up.</summary>
    public bool LacksHttps => Addresses.Any(
        static address => address.Scheme != Uri.UriSchemeHttps && IPAddress.TryParse(address.DnsSafeHost, out var host) && !PrivateNetwork.Contains(host));

    /// <summary>Accepts "192.168.0.7" and "varnolo.example" as well as full URLs. Returns null for an invalid address.</summary>
    public static ServerAddress? Parse(string? text)
    {
        var parts = (text ?? "").Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var addresses = Array.ConvertAll(parts, ParseOne);
        return addresses.Length > 0 && Array.TrueForAll(addresses, static address => address != null) ? new(addresses!) : null;
    }

    /// <summary>Whether a server that listens on this address can be reached at all addresses of its machine. Games can't connect to this one.</summary>
    internal static bool IsWildcard(Uri address) => address.Host is "0.0.0.0" or "[::]";

    public override string ToString() => string.Join(',', Addresses);

    private static Uri? ParseOne(string text)
    {
        var hasScheme = text.Contains("://");
        var url = hasScheme ? text : AddScheme(text);
        if (!Uri.TryCreate(url, UriKind.Absolute, out var address)) return null;
        if (address.Scheme != Uri.UriSchemeHttp && address.Scheme != Uri.UriSchemeHttps) return null;
        if (address.Host.Length == 0 || IsWildcard(address)) return null;
        // Otherwise, "http//192.168.0.7" would be the path "/192.168.0.7" on a machine called "http".
        if (!hasScheme && address.PathAndQuery != "/") return null;
        // Otherwise, "192.168.7" would be 192.168.0.7, and "192,168,0,7" four addresses.
        if (address.HostNameType == UriHostNameType.IPv4 && !text.Contains(address.Host)) return null;
        return address;
    }

    private static string AddScheme(string text)
    {
        // Assume that IP addresses and names without a dot are machines on the local network, which don't need https.
        var host = text.Split(':')[0];
        var isLocal = IPAddress.TryParse(host, out _) || !host.Contains('.') || host.EndsWith(".local", StringComparison.OrdinalIgnoreCase);
        if (!isLocal) return $"https://{text}";
        var hasPort = text.Contains(':');
        return hasPort ? $"http://{text}" : $"http://{text}:{Port}";
    }
}
