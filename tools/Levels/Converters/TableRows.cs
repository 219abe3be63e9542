using Newtonsoft.Json;

namespace Levels.Converters;

/// <summary>The rows of one table. Rows with the same content are merged, even across levels. Different rows never share a name or an ID.</summary>
sealed class TableRows<TRow>
{
    private readonly Dictionary<string, string> _namesByContent = [];
    private readonly HashSet<string> _names = [];
    private readonly HashSet<object> _ids = [];
    private int _duplicates;

    public List<TRow> Rows { get; } = [];

    /// <param name="id">
    /// The row's ID, by which it can be changed remotely. Usually the number of the first level that uses the row. If another row already has this ID, the name
    /// is used instead: a boss, for example, has a board for each round.
    /// </param>
    /// <param name="create">Creates the row from its ID and its name.</param>
    /// <returns>The name by which other tables refer to the row.</returns>
    public string Add(object? id, string name, Func<object?, string, TRow> create)
    {
        var content = JsonConvert.SerializeObject(create(null, ""));
        if (_namesByContent.TryGetValue(content, out var existingName))
        {
            _duplicates++;
            return existingName;
        }
        var uniqueName = name;
        for (var number = 2; !_names.Add(uniqueName); number++) uniqueName = $"{name}{number:000}";
        var isTaken = id != null && !_ids.Add(id);
        Rows.Add(create(isTaken ? uniqueName : id, uniqueName));
        _namesByContent[content] = uniqueName;
        return uniqueName;
    }

    public TableFile Write(string name, string listName) => TableFile.Of(name, listName, Rows) with { Duplicates = _duplicates };
}
