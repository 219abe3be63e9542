using System.Collections;
using System.Reflection;

namespace Varnolo.Config;

/// <summary>Detects invalid tables early, while the game can still use another version.</summary>
internal static class TableCheck
{
    /// <summary>Returns the table, or throws if it would cause errors in the code that reads it.</summary>
    public static T Validate<T>(T table) where T : class
    {
        var nullability = new NullabilityInfoContext();
        foreach (var property in typeof(T).GetProperties())
        {
            var isListOrText = property.PropertyType.IsAssignableTo(typeof(IEnumerable));
            if (!isListOrText || !property.CanWrite) continue;
            var value = property.GetValue(table);
            if (value == null && nullability.Create(property).WriteState == NullabilityState.NotNull)
                throw new InvalidDataException($"The table has no {property.Name}");
            if (value is IEnumerable<object?> rows && rows.Contains(null)) throw new InvalidDataException($"The table has an empty row in {property.Name}");
        }
        if (table is IValidatedConfigData validated && !validated.ValidateData()) throw new InvalidDataException("The table is invalid");
        return table;
    }
}
