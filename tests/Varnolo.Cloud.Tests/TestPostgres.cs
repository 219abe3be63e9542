using System.Diagnostics;
using Npgsql;

namespace Varnolo.Tests.Online;

/// <summary>A private PostgreSQL server. It starts when a test first needs it and ends with the process.</summary>
static class TestPostgres
{
    /// <summary>The collection of all tests that use the server. One of them restarts it, which would disturb the others.</summary>
    public const string Name = "PostgreSQL";

    private const string Account = "postgres";

    private static readonly bool IsRoot = Environment.UserName == "root";
    private static readonly Lazy<string?> Folder = new(Start);

    /// <summary>Creates an empty database and returns its connection string, or null if PostgreSQL isn't installed.</summary>
    public static string? Create()
    {
        if (Folder.Value is not { } folder) return null;
        var name = $"t{Guid.NewGuid():N}";
        using (var connection = new NpgsqlConnection(GetConnectionString("postgres")))
        {
            connection.Open();
            using var command = new NpgsqlCommand($"CREATE DATABASE {name}", connection);
            command.ExecuteNonQuery();
        }
        return GetConnectionString(name);

        string GetConnectionString(string database) => $"Host={folder};Username={Account};Database={database};Pooling=false";
    }

    /// <summary>Restarts the server as if it had crashed: all clients lose their connection, but committed data survives.</summary>
    public static void Restart() => Run($"pg_ctl -D {Folder.Value}/data -m immediate -w -l {Folder.Value}/log restart");

    private static string? Start()
    {
        if (FindPrograms() == null) return null;
        var folder = Directory.CreateTempSubdirectory("varnolo-pg").FullName;
        // Stops the server however this process ends. The waiting shell has its own session, so that it isn't killed along with the process.
        var stop = $"{FindPrograms()}/pg_ctl -D {folder}/data -m immediate stop";
        if (IsRoot) stop = $"runuser -u {Account} -- {stop}";
        Process.Start("setsid", [
            "/bin/sh",
            "-c",
            $"(while [ -d /proc/{Environment.ProcessId} ]; do sleep 2; done; cd /; {stop}; rm -rf {folder}) >/dev/null 2>&1 </dev/null &",
        ]).Dispose();
        Run($"initdb -D {folder}/data -A trust -U {Account} -E UTF8 --locale=C --no-sync", prepare: $"chown {Account} {folder}");
        // The data must survive a crash of the server but not of the machine, so nothing has to wait for the disk.
        File.AppendAllText(
            $"{folder}/data/postgresql.conf",
            $"\nlisten_addresses = ''\nunix_socket_directories = '{folder}'\nmax_connections = 200\nfsync = off\nfull_page_writes = off\n");
        Run($"pg_ctl -D {folder}/data -w -l {folder}/log start");
        return folder;
    }

    private static string? FindPrograms() => Directory.Exists("/usr/lib/postgresql")
        ? Directory.GetDirectories("/usr/lib/postgresql")
            .Order()
            .Select(static version => Path.Combine(version, "bin"))
            .LastOrDefault(static programs => File.Exists(Path.Combine(programs, "initdb")))
        : null;

    /// <summary>PostgreSQL refuses to run as root, so root runs it under a separate account.</summary>
    private static void Run(string command, string? prepare = null)
    {
        if (IsRoot && prepare != null) Execute("/bin/sh", "-c", prepare);
        command = $"cd / && {FindPrograms()}/{command} >/dev/null 2>&1 </dev/null";
        if (IsRoot) Execute("runuser", "-u", Account, "--", "/bin/sh", "-c", command);
        else Execute("/bin/sh", "-c", command);
    }

    private static void Execute(string program, params string[] arguments)
    {
        using var process = Process.Start(program, arguments);
        process.WaitForExit();
        if (process.ExitCode != 0) throw new InvalidOperationException($"{program} {string.Join(' ', arguments)} exited with code {process.ExitCode}");
    }
}
