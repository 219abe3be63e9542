using System.Collections;
using System.Reflection;

namespace Varnolo.Config;

/// <summary>
/// Merges changes into a table, row by row. A changed row carries its id and the fields that it changes; with its id
/// alone it removes the row. Rows are never added, and nothing outside the row lists changes.
/// </summary>
internal static class DiffApplication
{
    public static void Apply(object baseline, object diff)
    {
        foreach (var list in baseline.GetType().GetProperties())
        {
            if (list.GetValue(diff) is not IEnumerable<IDiffableRemoteConfigDataItem> changes) continue;
            var rows = list.GetValue(baseline) as IList;
            foreach (var change in changes) Apply(rows ?? throw new InvalidDataException($"The baseline has no {list.Name}"), change);
        }
    }

    private static void Apply(IList rows, IDiffableRemoteConfigDataItem change)
    {
        var index = IndexOf(rows, change.Id);
        if (index < 0) throw new InvalidDataException($"There is no row with the id '{change.Id}' to change");
        if (!TryChange(rows[index]!, change)) rows.RemoveAt(index);
    }

    /// <summary>Answers whether the change set anything.</summary>
    private static bool TryChange(object row, object change)
    {
        var isChanged = false;
        foreach (var field in row.GetType().GetProperties().Where(static property => property.CanWrite && property.Name != nameof(IDiffableRemoteConfigDataItem.Id)))
        {
            var value = field.GetValue(change);
            if (!IsSet(field.PropertyType, value)) continue;
            field.SetValue(row, value);
            isChanged = true;
        }
        return isChanged;
    }

    private static bool IsSet(Type type, object? value) => value switch
    {
        null => false,
        // A plain number always has a value, so its 0 means that the change says nothing about it.
        ValueType => Nullable.GetUnderlyingType(type) != null || !value.Equals(Activator.CreateInstance(type)),
        string or IEnumerable => true,
        // A group of fields is taken whole as soon as one of them is there.
        _ => type.GetProperties().Any(field => field.GetValue(value) != null),
    };

    private static int IndexOf(IList rows, object? id)
    {
        for (var i = 0; i < rows.Count; i++)
            if (id != null && id.Equals(((IDiffableRemoteConfigDataItem)rows[i]!).Id)) return i;
        return -1;
    }
}
