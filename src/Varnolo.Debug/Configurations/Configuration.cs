namespace Varnolo.Debug.Configurations;

/// <summary>An item that is applied and reset along with a build configuration. Each hook returns whether it succeeded.</summary>
internal abstract class ConfigurationItem(string name)
{
    public string Name { get; } = name;

    /// <summary>For build tools: whether the item can be applied repeatedly. The game always applies it.</summary>
    public virtual bool Idempotent => true;

    /// <summary>Applies the item.</summary>
    public virtual bool OnConfigure(Configuration configuration) => true;

    /// <summary>Resets the item.</summary>
    public virtual bool OnUnconfigure(Configuration configuration) => true;

    /// <summary>Called if the item has been applied, but a later item of the same configuration has failed.</summary>
    public virtual bool OnRollbackConfigure(Configuration configuration) => true;

    /// <summary>Called if the item has been reset, but a later item of the same configuration has failed.</summary>
    public virtual bool OnRollbackUnconfigure(Configuration configuration) => true;

    /// <summary>For build tools, which can call it at the end of a build. The game doesn't.</summary>
    public virtual void OnConfigurationComplete(Configuration configuration) { }
}

/// <summary>The name of the package that a build tool creates. It has no effect on a running game.</summary>
internal sealed class BundleConfigurationItem(string name, string packageName) : ConfigurationItem(name)
{
    public string PackageName { get; } = packageName;
}

/// <summary>The version that a build tool writes into the package. It has no effect on a running game.</summary>
internal sealed class VersionConfigurationItem(string name) : ConfigurationItem(name)
{
    public string Suffix { get; init; } = "";
    public bool SplitApkByArchitecture { get; init; }
    public int BundleVersion { get; init; }
    public string BuildPath { get; init; } = "";
}

/// <summary>One of the configurations of a space, such as "Debug" in the space "Build". Its items are applied together.</summary>
internal sealed class Configuration(string space, string name, params ConfigurationItem[] configurationItems)
{
    private delegate bool Hook(ConfigurationItem item);

    public string Space { get; } = space;

    public string Name { get; } = name;

    public IReadOnlyList<ConfigurationItem> ConfigurationItems { get; } = configurationItems;

    public static float GetProgress(int index, int count) => (index + 1f) / (count + 1);

    /// <summary>
    /// Applies all items or none. If one fails, those before it are rolled back, in the order in which they were applied.
    /// </summary>
    public bool ApplyConfiguration(Action<string, float>? progress = null)
    {
        var appliedItems = RunUntilFailure("Applying", item => item.OnConfigure(this), progress);
        if (appliedItems.Count == ConfigurationItems.Count) return true;
        RollbackConfigure(appliedItems, progress);
        return false;
    }

    /// <summary>Resets all items or none, like <see cref="ApplyConfiguration"/>.</summary>
    public bool ResetConfiguration(Action<string, float>? progress = null)
    {
        var resetItems = RunUntilFailure("Resetting", item => item.OnUnconfigure(this), progress);
        if (resetItems.Count == ConfigurationItems.Count) return true;
        RollbackUnconfigure(resetItems, progress);
        return false;
    }

    public void RollbackConfigure(IReadOnlyList<ConfigurationItem> items, Action<string, float>? progress = null) =>
        Rollback(items, item => item.OnRollbackConfigure(this), progress);

    public void RollbackUnconfigure(IReadOnlyList<ConfigurationItem> items, Action<string, float>? progress = null) =>
        Rollback(items, item => item.OnRollbackUnconfigure(this), progress);

    /// <summary>Returns the items that have succeeded: all of them, or those before the first failure.</summary>
    private IReadOnlyList<ConfigurationItem> RunUntilFailure(string activity, Hook hook, Action<string, float>? progress)
    {
        for (var i = 0; i < ConfigurationItems.Count; i++)
        {
            var hasSucceeded = RunItem(activity, ConfigurationItems, i, hook, progress);
            if (!hasSucceeded) return [.. ConfigurationItems.Take(i)];
        }
        return ConfigurationItems;
    }

    private void Rollback(IReadOnlyList<ConfigurationItem> items, Hook hook, Action<string, float>? progress)
    {
        for (var i = 0; i < items.Count; i++) RunItem("Rolling back", items, i, hook, progress);
    }

    /// <summary>Reports the progress and runs one item. Returns whether it succeeded.</summary>
    private bool RunItem(string activity, IReadOnlyList<ConfigurationItem> items, int index, Hook hook, Action<string, float>? progress)
    {
        progress?.Invoke($"{activity} {Space} configuration for {Name}: {items[index].Name}", GetProgress(index, items.Count));
        return hook(items[index]);
    }
}

/// <summary>Stores a set of values for each configuration, and remembers which configuration was applied last.</summary>
internal sealed class ValueConfigurationItem(string name) : ConfigurationItem(name)
{
    private readonly Dictionary<string, Dictionary<Configuration, object?>> _values = [];

    public Configuration? ActiveConfiguration { get; private set; }

    public void SetValue(string id, Configuration configuration, object? value)
    {
        if (!_values.TryGetValue(id, out var values))
        {
            values = [];
            _values[id] = values;
        }
        values[configuration] = value;
    }

    /// <summary>Returns null if the active configuration has no value with that ID.</summary>
    public object? GetValue(string id)
    {
        if (ActiveConfiguration == null || !_values.TryGetValue(id, out var values)) return null;
        return values.GetValueOrDefault(ActiveConfiguration);
    }

    /// <summary>Adds entries for these configurations and removes the values of all others.</summary>
    public void BuildWithConfigurations(IReadOnlyCollection<Configuration> configurations)
    {
        foreach (var values in _values.Values)
        {
            foreach (var removed in values.Keys.Except(configurations).ToArray()) values.Remove(removed);
            foreach (var configuration in configurations) values.TryAdd(configuration, null);
        }
    }

    public override bool OnConfigure(Configuration configuration)
    {
        ActiveConfiguration = configuration;
        return true;
    }

    /// <summary>Keeps the configuration active, so that its values stay available although another item has failed.</summary>
    public override bool OnRollbackConfigure(Configuration configuration) => OnConfigure(configuration);
}

/// <summary>A value that depends on the active build configuration.</summary>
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
