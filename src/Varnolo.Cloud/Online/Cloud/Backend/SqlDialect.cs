using System.Data.Common;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// The differences between the databases that a cloud can use. All other SQL works with each of them. Its arguments are named $0, $1 and so on.
/// </summary>
internal abstract class SqlDialect
{
    /// <summary>SQL that returns a number higher than all earlier ones.</summary>
    public abstract string NextVersion { get; }

    /// <summary>SQL that takes a lock until the transaction ends. Returns no row if another transaction already has the lock.</summary>
    public abstract string TryLock { get; }

    public abstract DbCommand Prepare(DbConnection connection, string sql, ReadOnlySpan<object?> arguments);

    /// <summary>Returns the place of a value inside a document. The SQL gets it as an argument.</summary>
    /// <param name="names">The field names that lead to the value.</param>
    public abstract string WritePlace(IEnumerable<string> names);

    /// <summary>Returns SQL for the value at a place as JSON text, or NULL if there is none.</summary>
    /// <param name="placeArgument">The name of the argument that contains the place, such as "$2". The same applies below.</param>
    public abstract string GetJson(string placeArgument);

    /// <summary>Returns SQL for the number at a place, or NULL if there is none.</summary>
    public abstract string GetNumber(string placeArgument);

    /// <summary>Returns SQL for the string at a place, or NULL if there is none.</summary>
    public abstract string GetText(string placeArgument);

    /// <summary>Returns SQL that tests whether the column's value is in a <see cref="WriteList">list</see>.</summary>
    public abstract string IsAmong(string column, string list);

    /// <summary>Returns strings as an argument for <see cref="IsAmong"/>.</summary>
    public abstract object WriteList(IEnumerable<string> texts);

    /// <summary>Returns SQL for sorting documents by the value at a place.</summary>
    public abstract string GetOrder(string placeArgument);
}
