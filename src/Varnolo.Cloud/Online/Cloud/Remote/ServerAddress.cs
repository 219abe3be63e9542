using System.Net;

namespace Varnolo.Online.Cloud.Remote;

/// <summary>Where a server is, as players write it: one address or several with commas between them.</summary>
public sealed record ServerAddress(IReadOnlyList<Uri> Addresses)
{
    /// <summary>Where a server listens unless told otherwise.</summary>
    public const int Port = 5170;

    /// <summary>Takes "192.168.0.7" and "varnolo.example" as well as whole addresses; null for what is none.</summary>
    public static ServerAddress? Parse(string? text)
    {
        var parts = (text ?? "").Split(',', StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries);
        var addresses = Array.ConvertAll(parts, ParseOne);
        return addresses.Length > 0 && Array.TrueForAll(addresses, static address => address != null) ? new(addresses!) : null;
    }

    public override string ToString() => string.Join(',', Addresses);

    private static Uri? ParseOne(string text)
    {
        if (!text.Contains("://"))
        {
            // A bare number or name without a dot is a friend's machine near by.
            var host = text.Split(':')[0];
            text = IPAddress.TryParse(host, out _) || !host.Contains('.') || host.EndsWith(".local", StringComparison.OrdinalIgnoreCase)
                ? $"http://{text}{(text.Contains(':') ? "" : $":{Port}")}"
                : $"https://{text}";
        }
        return Uri.TryCreate(text, UriKind.Absolute, out var address)
                && (address.Scheme == Uri.UriSchemeHttp || address.Scheme == Uri.UriSchemeHttps)
                && address.Host.Length > 0
            ? address
            : null;
    }
}
