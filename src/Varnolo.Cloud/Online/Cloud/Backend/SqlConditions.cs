namespace Varnolo.Online.Cloud.Backend;

/// <summary>The conditions of an SQL statement, which must all be met, and their arguments.</summary>
internal sealed class SqlConditions
{
    private readonly List<string> _conditions = [];
    private readonly List<object?> _arguments = [];

    public object?[] Arguments => [.. _arguments];

    public void Add(string condition) => _conditions.Add(condition);

    /// <summary>Adds an argument and returns its name in the SQL, for example "$2".</summary>
    public string AddArgument(object? value)
    {
        _arguments.Add(value);
        return $"${_arguments.Count - 1}";
    }

    public override string ToString() => string.Join(" AND ", _conditions);
}
