using System.Collections;
using System.Reflection;

namespace Varnolo.Config;

/// <summary>A table whose remote value holds only what differs from a baseline.</summary>
public interface IDiffableRemoteConfigData
{
    /// <summary>The id of the baseline that the table is, or that a change was made against.</summary>
    string? Baseline { get; }
}

/// <summary>A row that can be changed from afar.</summary>
public interface IDiffableRemoteConfigDataItem
{
    /// <summary>A number or a text; the two never match each other.</summary>
    object? Id { get; }
}

/// <summary>
/// Merges changes into a table, row by row. A changed row carries its id and the fields that it changes; with its id
/// alone it removes the row. Rows are never added, and nothing outside the row lists changes.
/// </summary>
internal static class DiffApplication
{
    public static void Apply(object baseline, object diff)
    {
        foreach (var list in baseline.GetType().GetProperties())
            if (list.GetValue(baseline) is IList rows and not Array && list.GetValue(diff) is IList changes)
                ApplyDiffLists(rows, changes);
    }

    private static void ApplyDiffLists(IList rows, IList changes)
    {
        foreach (var change in changes.OfType<IDiffableRemoteConfigDataItem>())
        {
            var index = IndexOf(rows, change.Id);
            if (index < 0) throw new ArgumentOutOfRangeException(nameof(changes), $"There is no row with the id '{change.Id}' to change");
            if (!ApplyDiff(rows[index]!, change)) rows.RemoveAt(index);
        }
    }

    /// <summary>Answers whether the change set anything.</summary>
    private static bool ApplyDiff(object row, object change)
    {
        var isChanged = false;
        foreach (var field in row.GetType().GetProperties().Where(static property => property.CanWrite && property.Name != nameof(IDiffableRemoteConfigDataItem.Id)))
        {
            if (!IsSet(field, field.GetValue(change))) continue;
            field.SetValue(row, field.GetValue(change));
            isChanged = true;
        }
        return isChanged;
    }

    // A plain number always has a value, so its 0 means that the change says nothing about it.
    private static bool IsSet(PropertyInfo field, object? value) =>
        value != null && !(field.PropertyType.IsValueType && Nullable.GetUnderlyingType(field.PropertyType) == null && value.Equals(Activator.CreateInstance(field.PropertyType)));

    private static int IndexOf(IList rows, object? id)
    {
        for (var i = 0; i < rows.Count; i++)
            if (id != null && id.Equals(((IDiffableRemoteConfigDataItem)rows[i]!).Id)) return i;
        return -1;
    }
}
