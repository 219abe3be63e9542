using Stagix;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>The command-line options.</summary>
/// <param name="Addresses">The addresses on which the server listens.</param>
/// <param name="Database">The connection string for PostgreSQL. Several servers can share one database.</param>
/// <param name="File">The database file of a server among friends, which needs nothing else. Null if PostgreSQL is used.</param>
/// <param name="Certificate">A file with the certificate and its key, for https without a reverse proxy.</param>
/// <param name="Names">The addresses that players use, if this machine can't know them.</param>
sealed record ServerOptions(string[] Addresses, string? Database = null, string? File = null, string? Certificate = null, ServerAddress? Names = null)
{
    public const string Usage = """
        Usage: varnolo-server [--file FILE | --database CONNECTION] [--at ADDRESS[,ADDRESS]] [--certificate FILE.pem] [--name ADDRESS[,ADDRESS]]

        --file FILE              keeps everything in this one file: enough for friends. Without it, there is one
                                 in your application data folder
        --database CONNECTION    keeps it in PostgreSQL, as "Host=localhost;Database=varnolo;Username=varnolo"; the password
                                 belongs in ~/.pgpass, since others on this machine can read this line
        --at ADDRESS             http://0.0.0.0:5170 unless told otherwise
        --certificate FILE.pem   for addresses with https: the private key, the certificate and any intermediate ones
        --name ADDRESS           what players enter, as "varnolo.example"; needed where it is neither an address of this
                                 machine nor in the certificate, as behind a web server or with one for *.example
        """;

    private static string DefaultFile => Path.Combine(DataFolder.Default("Varnolo Server"), "friends.db");

    public static ServerOptions? Parse(string[] args)
    {
        var options = new ServerOptions([$"http://0.0.0.0:{ServerAddress.Port}"]);
        for (var i = 0; i < args.Length; i += 2)
        {
            ServerOptions? next = (args[i], i + 1 < args.Length ? args[i + 1] : null) switch
            {
                ("--at", { Length: > 0 } value) => options with { Addresses = value.Split(',') },
                ("--file", { Length: > 0 } value) => options with { File = Path.GetFullPath(value) },
                ("--database", { Length: > 0 } value) => options with { Database = value },
                ("--certificate", { Length: > 0 } value) => options with { Certificate = value },
                ("--name", { } value) when ServerAddress.Parse(value) is { } names => options with { Names = names },
                _ => null,
            };
            if (next == null) return null;
            options = next;
        }
        var isHttps = Array.Exists(options.Addresses, static address => address.StartsWith(Uri.UriSchemeHttps, StringComparison.OrdinalIgnoreCase));
        if (isHttps && options.Certificate == null || options is { Database: not null, File: not null }) return null;
        return options.Database != null ? options : options with { File = options.File ?? DefaultFile };
    }
}
