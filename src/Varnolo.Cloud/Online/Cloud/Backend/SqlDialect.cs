using System.Data.Common;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// The differences between the databases that a cloud can use. All other SQL works with each of them and has arguments
/// named $0, $1 and so on.
/// </summary>
internal abstract class SqlDialect
{
    /// <summary>SQL that returns a number higher than all earlier ones.</summary>
    public abstract string NextVersion { get; }

    /// <summary>SQL that returns no row if another running transaction has requested a lock with the same name.</summary>
    public abstract string TryLock { get; }

    public abstract DbCommand Prepare(DbConnection connection, string sql, ReadOnlySpan<object?> arguments);

    /// <summary>The place of a value inside a document, for <see cref="GetJson"/> and the methods after it.</summary>
    /// <param name="names">The names that lead to the value.</param>
    public abstract string Locate(IEnumerable<string> names);

    /// <summary>The value at that place as JSON text, or NULL if there is none.</summary>
    public abstract string GetJson(string place);

    /// <summary>The number at that place, or NULL if there is none.</summary>
    public abstract string GetNumber(string place);

    /// <summary>The text at that place, or NULL if there is none.</summary>
    public abstract string GetText(string place);

    /// <summary>Returns SQL that tests whether the column's value is in a <see cref="List"/>.</summary>
    public abstract string IsAmong(string column, string list);

    /// <summary>Returns the texts as an argument for <see cref="IsAmong"/>.</summary>
    public abstract object List(IEnumerable<string> texts);

    /// <summary>An expression by which documents can be sorted.</summary>
    public abstract string GetOrder(string place);
}
