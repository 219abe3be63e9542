using Varnolo.Online.Cloud.Remote;

namespace Varnolo.Server;

/// <summary>What the command line asks for.</summary>
/// <param name="Addresses">Where the server listens.</param>
/// <param name="Database">How to reach PostgreSQL; several servers may share one database.</param>
/// <param name="File">The database for a server among friends, which needs nothing but this file.</param>
/// <param name="Certificate">A file with certificate and key, for https without another server in front.</param>
sealed record ServerOptions(string[] Addresses, string? Database = null, string? File = null, string? Certificate = null)
{
    public const string Usage = """
        Usage: Varnolo.Server --file FILE | --database CONNECTION [--at ADDRESS[,ADDRESS]] [--certificate FILE.pem]

        --file FILE              keeps everything in one file: enough for friends
        --database CONNECTION    keeps it in PostgreSQL, as "Host=localhost;Database=varnolo;Username=varnolo;Password=..."
        --at ADDRESS             http://0.0.0.0:5170 unless told otherwise
        --certificate FILE.pem   certificate and key, for addresses with https
        """;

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
                _ => null,
            };
            if (next == null) return null;
            options = next;
        }
        return options.Database == null == (options.File == null) ? null : options;
    }
}
