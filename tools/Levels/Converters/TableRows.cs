using Newtonsoft.Json;

namespace Levels.Converters;

/// <summary>
/// The rows of one table. Rows with the same content are merged, whichever levels asked for them. Different rows never share a name.
/// </summary>
sealed class TableRows<TRow>
{
    private readonly Dictionary<string, string> _namesByContent = [];
    private readonly HashSet<string> _names = [];
    private int _duplicates;

    public List<TRow> Rows { get; } = [];

    /// <param name="id">The row's ID, by which it can be changed remotely. Usually the first level that asked for it.</param>
    /// <param name="create">Creates the row from its ID and its name.</param>
    /// <returns>The name by which other tables refer to the row.</returns>
    public string Add(object? id, string name, Func<object?, string, TRow> create)
    {
        var content = JsonConvert.SerializeObject(create(null, ""));
        if (_namesByContent.TryGetValue(content, out var known))
        {
            _duplicates++;
            return known;
        }
        var unique = name;
        for (var number = 2; !_names.Add(unique); number++) unique = $"{name}{number:000}";
        Rows.Add(create(id, unique));
        return _namesByContent[content] = unique;
    }

    public TableFile Write(string name, string list) => TableFile.Of(name, list, Rows) with { Duplicates = _duplicates };
}
