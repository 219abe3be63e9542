namespace Varnolo.Debug.Configurations;

/// <summary>
/// A table of values, such as "showQA", with a column for each configuration. Reading a value uses the column of the configuration that was applied last.
/// </summary>
internal sealed class ValueConfigurationItem(string name) : ConfigurationItem(name)
{
    private readonly Dictionary<string, Dictionary<Configuration, object?>> _rows = [];

    public Configuration? ActiveConfiguration { get; private set; }

    public void SetValue(string id, Configuration configuration, object? value)
    {
        if (!_rows.TryGetValue(id, out var row))
        {
            row = [];
            _rows[id] = row;
        }
        row[configuration] = value;
    }

    /// <summary>Returns null if the active configuration has no value with that ID.</summary>
    public object? GetValue(string id)
    {
        if (ActiveConfiguration == null || !_rows.TryGetValue(id, out var row)) return null;
        return row.GetValueOrDefault(ActiveConfiguration);
    }

    /// <summary>Adds empty columns for new configurations, and removes the columns of configurations that aren't in the list.</summary>
    public void BuildWithConfigurations(IReadOnlyCollection<Configuration> configurations)
    {
        foreach (var row in _rows.Values)
        {
            foreach (var removed in row.Keys.Except(configurations).ToArray()) row.Remove(removed);
            foreach (var configuration in configurations) row.TryAdd(configuration, null);
        }
    }

    /// <summary>Selects the configuration's column.</summary>
    public override bool OnConfigure(Configuration configuration)
    {
        ActiveConfiguration = configuration;
        return true;
    }

    /// <summary>Called if another item has failed. Keeps the configuration's column selected, because its values are still right.</summary>
    public override bool OnRollbackConfigure(Configuration configuration) => OnConfigure(configuration);
}

/// <summary>Reads one value of a <see cref="Configurations.ValueConfigurationItem"/>.</summary>
internal sealed record Configurable(ValueConfigurationItem ValueConfigurationItem, string Id)
{
    public object? GetValue() => ValueConfigurationItem.GetValue(Id);

    /// <summary>Throws if the value has a different type, or if it is missing and the type isn't nullable.</summary>
    public T GetValue<T>()
    {
        var value = GetValue();
        if (value is T typedValue) return typedValue;
        var canBeNull = default(T) is null;
        if (value == null && canBeNull) return default!;
        throw new InvalidOperationException($"[Configurable] {Id} is not of type {typeof(T).Name}: {value ?? "null"}");
    }
}
