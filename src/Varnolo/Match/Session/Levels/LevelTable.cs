using Varnolo.Config;

namespace Varnolo.Match.Session.Levels;

/// <summary>
/// A table with data for levels, whose rows are referred to by name. Rows without a name are ignored. If several
/// rows have the same name, the first one is used. Looking up a missing row returns a usable default.
/// </summary>
/// <param name="name">The name of the file that ships with the game.</param>
/// <param name="subject">What a row describes, for the log.</param>
/// <param name="reportsMisses">Whether to log an error when a missing row is looked up.</param>
internal abstract class LevelTable<TConfig, TData, TRow>(string name, string remoteKey, string subject, bool reportsMisses = true)
    : RemoteConfig<TConfig, TData>
    where TConfig : class
    where TData : class, new()
{
    private Dictionary<string, TRow> _rows = [];

    protected sealed override string DataPath => $"Data/LevelParameters/{name}";
    protected sealed override string RemoteConfigPath => remoteKey;

    public IReadOnlyList<TRow> GetAll() => [.. _rows.Values];

    protected TRow Get(string? key)
    {
        key ??= "";
        if (_rows.TryGetValue(key, out var row)) return row;
        if (reportsMisses) Log.Error($"{char.ToUpperInvariant(subject[0])}{subject[1..]} is not registered: {key}");
        return CreateFallback(key);
    }

    protected abstract List<TRow>? GetRows(TData data);

    /// <summary>Returns the name of the row.</summary>
    protected abstract string? GetKey(TRow row);

    /// <summary>Creates the default for a missing row.</summary>
    protected abstract TRow CreateFallback(string key);

    protected sealed override void OnLoadedData()
    {
        var rows = new Dictionary<string, TRow>();
        foreach (var row in GetRows(Data) ?? [])
        {
            var key = GetKey(row);
            if (string.IsNullOrEmpty(key)) continue;
            if (!rows.TryAdd(key, row)) Log.Error($"[{ConfigTypeName}] Multiple Config entries found for {subject} {key}");
        }
        _rows = rows;
    }
}
