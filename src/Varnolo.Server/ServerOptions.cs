using Stagix;
using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>The command-line options.</summary>
/// <param name="Addresses">The addresses on which the server listens.</param>
/// <param name="Database">The connection string for PostgreSQL. Several servers can share one database.</param>
/// <param name="File">The SQLite file in which a server for friends stores everything. Null if PostgreSQL is used.</param>
/// <param name="Certificate">A file with the certificate and its key, for https without a reverse proxy.</param>
/// <param name="PublicAddresses">The addresses that players use, if the server can't determine them itself.</param>
/// <param name="ImportedFile">The SQLite file to copy into the database instead of starting the server.</param>
sealed record ServerOptions(
    string[] Addresses, string? Database = null, string? File = null, string? Certificate = null, ServerAddress? PublicAddresses = null,
    string? ImportedFile = null)
{
    public const string Usage = """
        Usage: varnolo-server [--file FILE | --database CONNECTION] [--at ADDRESS[,ADDRESS]] [--certificate FILE.pem] [--name ADDRESS[,ADDRESS]]
               varnolo-server --database CONNECTION --import FILE

        --file FILE              stores everything in this file, which is enough for a group of friends. The default is a
                                 file in your application data folder
        --database CONNECTION    stores everything in PostgreSQL. CONNECTION is, for example,
                                 "Host=localhost;Database=varnolo;Username=varnolo". Put the password in ~/.pgpass,
                                 because other users of this machine can read the command line
        --import FILE            copies everything from this file into the database, which mustn't have any players yet
        --at ADDRESS             the address on which the server listens. The default is http://0.0.0.0:5170
        --certificate FILE.pem   the private key, the certificate and any intermediate certificates. Required to listen
                                 on https addresses
        --name ADDRESS           the address that players enter, such as "varnolo.example". Required if it is neither an
                                 address of this machine nor in the certificate, for example behind a web server or with
                                 a certificate for *.example
        """;

    private static string DefaultFile => Path.Combine(DataFolder.Default("Varnolo Server"), "friends.db");

    /// <returns>Null if the arguments are invalid.</returns>
    public static ServerOptions? Parse(string[] args)
    {
        var options = new ServerOptions([$"http://0.0.0.0:{ServerAddress.Port}"]);
        for (var i = 0; i < args.Length; i += 2)
        {
            if (i + 1 == args.Length || options.Set(args[i], args[i + 1]) is not { } updated) return null;
            options = updated;
        }
        var usesHttps = Array.Exists(options.Addresses, static address => address.StartsWith(Uri.UriSchemeHttps, StringComparison.OrdinalIgnoreCase));
        if (usesHttps && options.Certificate == null) return null;
        if (options.Database == null) return options.ImportedFile == null ? options with { File = options.File ?? DefaultFile } : null;
        return options.File == null ? options : null;
    }

    /// <summary>Returns the options with one of them set, or null if its name or value is invalid.</summary>
    private ServerOptions? Set(string name, string value)
    {
        if (value.Length == 0) return null;
        return name switch
        {
            "--at" => this with { Addresses = value.Split(',') },
            "--file" => this with { File = Path.GetFullPath(value) },
            "--database" => this with { Database = value },
            "--import" => this with { ImportedFile = value },
            "--certificate" => this with { Certificate = value },
            "--name" when ServerAddress.Parse(value) is { } names => this with { PublicAddresses = names },
            _ => null,
        };
    }
}
