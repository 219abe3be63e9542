using System.Collections;
using System.Reflection;

namespace Varnolo.Config;

/// <summary>
/// Merges changes into a table, row by row. A changed row contains its id and the fields that it changes. With only an
/// id, it removes the row. Fields that are null in the change stay as they are, and so do those that can't be null if
/// they're 0 or false. A group of fields is replaced as a whole. Rows can't be added, and nothing outside the lists of
/// rows changes. Rows must be classes, since a struct would be copied instead of changed.
/// </summary>
internal static class DiffApplication
{
    public static void Apply(object baseline, object diff)
    {
        foreach (var property in baseline.GetType().GetProperties())
        {
            var value = property.GetValue(diff);
            if (HasStructRows(value))
                throw new NotSupportedException($"The rows of {property.Name} are structs, so a remote change cannot modify them");
            if (value is not IEnumerable<IDiffableRemoteConfigDataItem> changes) continue;
            var rows = property.GetValue(baseline) as IList;
            foreach (var change in changes)
            {
                if (rows == null) throw new InvalidDataException($"The baseline has no {property.Name}");
                ApplyToRow(rows, change);
            }
        }
    }

    private static void ApplyToRow(IList rows, IDiffableRemoteConfigDataItem change)
    {
        var index = IndexOf(rows, change.Id);
        if (index < 0) throw new InvalidDataException($"No row with the id '{change.Id}'");
        var row = rows[index]!;
        var changedFields = FindChangedFields(row, change);
        var removesRow = changedFields.Count == 0;
        if (removesRow)
        {
            rows.RemoveAt(index);
            return;
        }
        foreach (var field in changedFields)
        {
            var value = field.GetValue(change)!;
            // Without this check, a group that contains no values would erase those in the row.
            if (!IsEmptyGroup(field.PropertyType, value)) field.SetValue(row, value);
        }
    }

    /// <summary>Returns the fields that a change contains besides the id.</summary>
    private static List<PropertyInfo> FindChangedFields(object row, object change)
    {
        var fields = row.GetType().GetProperties().Where(static field => field.CanWrite && field.Name != nameof(IDiffableRemoteConfigDataItem.Id));
        return [.. fields.Where(field => IsSet(field.PropertyType, field.GetValue(change)))];
    }

    /// <summary>Whether this is a list of rows that are structs.</summary>
    private static bool HasStructRows(object? value)
    {
        // A list of structs doesn't convert to a list of the interface that they implement.
        if (value is not IEnumerable rows || value is IEnumerable<IDiffableRemoteConfigDataItem>) return false;
        return rows.Cast<object?>().FirstOrDefault() is IDiffableRemoteConfigDataItem;
    }

    /// <summary>Whether a change sets a field. A field that can't be null always has a value, so 0 or false counts as not set.</summary>
    private static bool IsSet(Type type, object? value)
    {
        if (value == null) return false;
        var canBeNull = !type.IsValueType || Nullable.GetUnderlyingType(type) != null;
        return canBeNull || !value.Equals(Activator.CreateInstance(type));
    }

    /// <summary>Whether none of the fields in a group is set. If any is, the whole group is replaced.</summary>
    private static bool IsEmptyGroup(Type type, object value) =>
        value is not (ValueType or string or IEnumerable) && type.GetProperties().All(field => field.GetValue(value) == null);

    private static int IndexOf(IList rows, object? id)
    {
        for (var i = 0; i < rows.Count; i++)
            if (id != null && id.Equals(((IDiffableRemoteConfigDataItem)rows[i]!).Id)) return i;
        return -1;
    }
}
