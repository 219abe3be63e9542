using Npgsql;

namespace Varnolo.Server;

/// <summary>Explains why a connection to the database failed. If the connection string names several hosts, there can be a reason for each of them.</summary>
static class PostgresFailures
{
    /// <summary>The library's message if none of the hosts has the role that the connection string requires. One may be about to take it over.</summary>
    private const string NoHostMessage = "No suitable host was found.";

    /// <summary>
    /// Returns the reason that the operator has to deal with, for example a wrong password. Null if the database is just unavailable, so that waiting for it
    /// may help.
    /// </summary>
    public static Exception? FindMistake(Exception exception) => FindReasons(exception).FirstOrDefault(static reason => !IsOutage(reason));

    /// <summary>Returns the reasons without the advice for developers that the full message of a database error contains.</summary>
    public static string Describe(Exception exception)
    {
        var messages = FindReasons(exception).Select(static reason => reason is PostgresException failure ? failure.MessageText : reason.Message);
        return string.Join("; ", messages.Distinct());
    }

    private static IReadOnlyCollection<Exception> FindReasons(Exception exception) =>
        exception is NpgsqlException { InnerException: AggregateException reasons } ? reasons.InnerExceptions : [exception];

    // A host name that can't be resolved also counts as an outage, because many networks only know the names of running machines.
    private static bool IsOutage(Exception reason) => reason is NpgsqlException { IsTransient: true }
        or PostgresException { SqlState: PostgresErrorCodes.ReadOnlySqlTransaction }
        or NpgsqlException { Message: NoHostMessage };
}
