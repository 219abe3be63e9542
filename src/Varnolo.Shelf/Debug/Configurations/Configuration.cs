namespace Varnolo.Debug.Configurations;

/// <summary>
/// One of the choices for a space, such as "Sandbox" or "Live" for the space "Store". It consists of items that are applied and reset together.
/// </summary>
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
