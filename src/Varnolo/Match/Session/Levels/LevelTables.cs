namespace Varnolo.Match.Session.Levels;

/// <summary>What the tables behind the levels share.</summary>
internal static class LevelTables
{
    /// <summary>Rows by their key. Rows without one are left out; of two with the same, the first counts.</summary>
    public static Dictionary<string, T> Index<T>(IEnumerable<T> rows, Func<T, string?> keyOf, string duplicateMessage)
    {
        var index = new Dictionary<string, T>();
        foreach (var row in rows)
            if (keyOf(row) is { } key && !index.TryAdd(key, row)) Log.Error(duplicateMessage + key);
        return index;
    }
}
