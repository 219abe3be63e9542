/*
 * Walks a table recursively by reflection and throws at the first part that is null against its
 * declaration or fails its own ValidateData. RemoteConfig runs this on a remote table before
 * publishing it, and publishes the shipped table if it throws. Each Validate call creates its own
 * Inspection, so the cached property lists serve a single walk.
 */
using System.Collections;
using System.Reflection;

namespace Varnolo.Config;

/// <summary>Detects invalid tables early, while the game can still use another version.</summary>
internal static class TableCheck
{
    /// <summary>Returns the table, or throws if it would cause errors in the code that reads it.</summary>
    public static T Validate<T>(T table) where T : class
    {
        new Inspection().Check(table, "The table");
        return table;
    }

    /// <summary>Checks a table with all its rows and their parts.</summary>
    private sealed class Inspection
    {
        private readonly NullabilityInfoContext _nullability = new();
        private readonly Dictionary<Type, (PropertyInfo Property, bool CanBeNull)[]> _fields = [];

        public void Check(object part, string name)
        {
            // The order matters. A string is also an IEnumerable, and a dictionary enumerated as
            // one would yield key-value pairs, whose properties have no setter, so FindFields
            // would skip the values.
            switch (part)
            {
                case string:
                    return;
                case IDictionary entries:
                    CheckRows(entries.Values, name);
                    return;
                case IEnumerable rows:
                    CheckRows(rows, name);
                    return;
            }
            foreach (var (property, canBeNull) in FindFields(part.GetType()))
            {
                var value = property.GetValue(part);
                if (value != null) Check(value, property.Name);
                else if (!canBeNull) throw new InvalidDataException($"{name} has no {property.Name}");
            }
            // The parts are checked first, so ValidateData can rely on writable non-nullable
            // properties being set.
            if (part is IValidatedConfigData validated && !validated.ValidateData()) throw new InvalidDataException($"{name} is invalid: {part}");
        }

        private void CheckRows(IEnumerable rows, string name)
        {
            foreach (var row in rows) Check(row ?? throw new InvalidDataException($"{name} has an empty row"), name);
        }

        private (PropertyInfo Property, bool CanBeNull)[] FindFields(Type type)
        {
            if (_fields.TryGetValue(type, out var fields)) return fields;
            // Value types and properties without a setter are left out. A property without
            // nullability information counts as nullable.
            fields =
            [
                .. from property in type.GetProperties()
                   where property.CanWrite && !property.PropertyType.IsValueType
                   select (property, _nullability.Create(property).WriteState != NullabilityState.NotNull),
            ];
            _fields.Add(type, fields);
            return fields;
        }
    }
}
