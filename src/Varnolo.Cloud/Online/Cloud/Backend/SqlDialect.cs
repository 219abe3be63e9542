using System.Data.Common;

namespace Varnolo.Online.Cloud.Backend;

/// <summary>
/// Where the databases behind a cloud differ. All else is written in the SQL that they share, with arguments called $0, $1
/// and so on.
/// </summary>
internal abstract class SqlDialect
{
    /// <summary>Answers a number that is larger than all before it.</summary>
    public abstract string NextVersion { get; }

    /// <summary>Answers nothing where other work that has not ended yet has asked for the same name.</summary>
    public abstract string TryLock { get; }

    public abstract DbCommand Prepare(DbConnection connection, string sql, ReadOnlySpan<object?> arguments);

    /// <summary>What <see cref="GetJson"/> and its sisters need to find a value inside a document.</summary>
    /// <param name="names">The names that lead there.</param>
    public abstract string Locate(IEnumerable<string> names);

    /// <summary>The value at that place as JSON text; NULL where there is none.</summary>
    public abstract string GetJson(string place);

    /// <summary>The number at that place; NULL where there is none.</summary>
    public abstract string GetNumber(string place);

    /// <summary>The text at that place; NULL where there is none.</summary>
    public abstract string GetText(string place);

    /// <summary>Whether the column holds one of a <see cref="List"/>.</summary>
    public abstract string IsAmong(string column, string list);

    public abstract object List(IEnumerable<string> texts);

    /// <summary>Something by which documents can be ordered.</summary>
    public abstract string GetOrder(string place);
}
