using Varnolo.Core.Services;

namespace Varnolo.Debug.Configurations;

/// <summary>
/// Switches between build configurations, such as "Debug" and "Release". Each of them pairs every space with one <see cref="Configuration"/>. "Debug" could
/// pair the space "Store" with "Sandbox" and the space "Log" with "Verbose", for example. All pairs of a build configuration are its configuration set.
/// </summary>
internal sealed class ConfigurationManager(params ConfigurationManager.BuildConfiguration[] buildConfigurations) : Singleton
{
    /// <summary>Thrown if a selected configuration can't be applied or reset. Doesn't say which one.</summary>
    public sealed class BuildConfigureException() : Exception("One or more configuration items have failed");

    /// <summary>Pairs a space with the configuration that is selected for it.</summary>
    public sealed class ConfigurationPair(string space)
    {
        /// <summary>What the configuration is for, such as "Store" or "Log".</summary>
        public string Space { get; } = space;

        /// <summary>The selected configuration, or null.</summary>
        public Configuration? ActiveConfiguration { get; private set; }

        /// <summary>All configurations that can be selected for the space.</summary>
        public List<Configuration> Configurations { get; private set; } = [];

        public void SetActiveConfiguration(Configuration? configuration)
        {
            if (configuration != null && configuration.Space != Space)
                throw new ArgumentException($"Setting configuration {configuration.Name} in wrong space {Space}");
            if (configuration != null && !Configurations.Contains(configuration)) Configurations.Add(configuration);
            ActiveConfiguration = configuration;
        }

        /// <summary>Applies the selected configuration. Also returns true if none is selected.</summary>
        public bool ApplyActiveConfiguration(Action<string, float>? progress = null) =>
            ActiveConfiguration == null || ActiveConfiguration.ApplyConfiguration(progress);

        /// <summary>Resets the selected configuration. Also returns true if none is selected.</summary>
        public bool UnApplyActiveConfiguration(Action<string, float>? progress = null) =>
            ActiveConfiguration == null || ActiveConfiguration.ResetConfiguration(progress);

        public int GetActiveIndex() => ActiveConfiguration == null ? -1 : Configurations.IndexOf(ActiveConfiguration);

        internal void SetConfigurations(IEnumerable<Configuration> configurations) => Configurations = [.. configurations];
    }

    /// <summary>A named set of pairs, such as "Debug".</summary>
    public sealed class BuildConfiguration(string name)
    {
        public string Name { get; } = name;

        /// <summary>Whether this is the build configuration that was applied last.</summary>
        public bool Active { get; private set; }

        /// <summary>One pair for each space.</summary>
        public List<ConfigurationPair> ConfigurationPairs { get; } = [];

        /// <summary>
        /// Applies the selected configurations, but doesn't reset another build configuration that is active. If one fails, throws and stays inactive; those
        /// before it stay applied.
        /// </summary>
        public void ApplyBuildConfiguration(Action<string, float>? progress = null)
        {
            if (!ConfigurationPairs.TrueForAll(pair => pair.ApplyActiveConfiguration(progress))) throw new BuildConfigureException();
            Active = true;
        }

        /// <summary>Resets the selected configurations. If one fails, throws and stays active.</summary>
        public void UnApplyBuildConfiguration(Action<string, float>? progress = null)
        {
            if (!ConfigurationPairs.TrueForAll(pair => pair.UnApplyActiveConfiguration(progress))) throw new BuildConfigureException();
            Active = false;
        }

        internal ConfigurationPair GetOrAddPair(string space)
        {
            var existing = ConfigurationPairs.Find(pair => pair.Space == space);
            if (existing != null) return existing;
            var newPair = new ConfigurationPair(space);
            ConfigurationPairs.Add(newPair);
            return newPair;
        }
    }

    private IReadOnlyCollection<Configuration> _configurationList = [];

    /// <summary>The current manager, or null before <see cref="Initialize"/> has been called.</summary>
    public static ConfigurationManager? Instance { get; private set; }

    public IReadOnlyList<BuildConfiguration> BuildConfigurations { get; } = buildConfigurations;

    public void Initialize() => Instance = this;

    /// <summary>Switches to the build configuration with this name, ignoring case.</summary>
    public void ApplyBuildConfiguration(string name, Action<string, float>? progress = null)
    {
        var build = BuildConfigurations.FirstOrDefault(build => build.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        if (build == null) throw new ArgumentException($"Build Configuration {name} not found");
        ApplyBuildConfiguration(build, progress);
    }

    /// <summary>Resets the active build configuration, and then applies this one. Both can be the same.</summary>
    public void ApplyBuildConfiguration(BuildConfiguration build, Action<string, float>? progress = null)
    {
        FindActiveBuild()?.UnApplyBuildConfiguration(progress);
        build.ApplyBuildConfiguration(progress);
    }

    /// <summary>Replaces the configurations that can be selected.</summary>
    public void UpdateConfigurationList(IReadOnlyCollection<Configuration> configurations)
    {
        Log.Info($"Updating with {configurations.Count}");
        _configurationList = configurations;
        UpdateConfigurationSets();
    }

    /// <summary>Updates the configurations that can be selected in each pair. Those that are selected stay selected.</summary>
    public void UpdateConfigurationSets()
    {
        var configurationsBySpace = _configurationList.Where(static configuration => configuration.Space != "")
            .GroupBy(static configuration => configuration.Space);
        foreach (var configurations in configurationsBySpace)
        {
            var space = configurations.Key;
            foreach (var build in BuildConfigurations) build.GetOrAddPair(space).SetConfigurations(configurations);
        }
    }

    /// <summary>Returns the pairs of each build configuration.</summary>
    public IEnumerable<List<ConfigurationPair>> GetConfigurationSets() => BuildConfigurations.Select(static build => build.ConfigurationPairs);

    /// <summary>Removes the pairs for which no configuration can be selected.</summary>
    public void CleanConfigurationSets()
    {
        foreach (var build in BuildConfigurations) build.ConfigurationPairs.RemoveAll(static pair => pair.Configurations.Count == 0);
    }

    /// <summary>Returns the first item of this type in the active build configuration, or null if there is none.</summary>
    public T? GetActiveConfigurationItem<T>() where T : ConfigurationItem
    {
        var build = FindActiveBuild();
        if (build == null) return null;
        var items = build.ConfigurationPairs.SelectMany(static pair => pair.ActiveConfiguration?.ConfigurationItems ?? []);
        return items.OfType<T>().FirstOrDefault();
    }

    private BuildConfiguration? FindActiveBuild() => BuildConfigurations.FirstOrDefault(static build => build.Active);
}
