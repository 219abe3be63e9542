using System.Collections;
using System.Diagnostics.CodeAnalysis;

namespace Varnolo.Config;

/// <summary>
/// Merges changes into a table, row by row. A changed row contains its id and the fields that it changes. With only an
/// id, it removes the row. Rows can't be added, and nothing outside the lists of rows changes. Rows must be classes,
/// since a struct would be copied instead of changed.
/// </summary>
internal static class DiffApplication
{
    public static void Apply(object baseline, object diff)
    {
        foreach (var property in baseline.GetType().GetProperties())
        {
            var value = property.GetValue(diff);
            if (value is not IEnumerable<IDiffableRemoteConfigDataItem> changes)
            {
                if (value is IEnumerable structRows && structRows.Cast<object?>().FirstOrDefault() is IDiffableRemoteConfigDataItem)
                    throw new NotSupportedException($"The rows of {property.Name} are structs, so a remote change cannot modify them");
                continue;
            }
            var rows = property.GetValue(baseline) as IList;
            foreach (var change in changes) Apply(rows ?? throw new InvalidDataException($"The baseline has no {property.Name}"), change);
        }
    }

    private static void Apply(IList rows, IDiffableRemoteConfigDataItem change)
    {
        var index = IndexOf(rows, change.Id);
        if (index < 0) throw new InvalidDataException($"No row with the id '{change.Id}'");
        if (!TryChange(rows[index]!, change)) rows.RemoveAt(index);
    }

    /// <summary>Applies a change to a row. Returns whether the change contains anything besides the id, even if it's an empty group of fields.</summary>
    private static bool TryChange(object row, object change)
    {
        var hasChanges = false;
        foreach (var field in row.GetType()
            .GetProperties()
            .Where(static property => property.CanWrite && property.Name != nameof(IDiffableRemoteConfigDataItem.Id)))
        {
            var value = field.GetValue(change);
            if (!IsSet(field.PropertyType, value)) continue;
            hasChanges = true;
            if (!IsEmptyGroup(field.PropertyType, value)) field.SetValue(row, value);
        }
        return hasChanges;
    }

    // Whether a change sets a field. Fields that can't be null always have a value, so 0 or false counts as not set.
    private static bool IsSet(Type type, [NotNullWhen(true)] object? value) =>
        value != null && (value is not ValueType || Nullable.GetUnderlyingType(type) != null || !value.Equals(Activator.CreateInstance(type)));

    // Whether none of the fields in a group is set. If any is, the whole group is replaced.
    private static bool IsEmptyGroup(Type type, object value) =>
        value is not (ValueType or string or IEnumerable) && type.GetProperties().All(field => field.GetValue(value) == null);

    private static int IndexOf(IList rows, object? id)
    {
        for (var i = 0; i < rows.Count; i++)
            if (id != null && id.Equals(((IDiffableRemoteConfigDataItem)rows[i]!).Id)) return i;
        return -1;
    }
}
