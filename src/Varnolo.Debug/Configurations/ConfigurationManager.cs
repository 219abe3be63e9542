using Varnolo.Core.Services;

namespace Varnolo.Debug.Configurations;

/// <summary>
/// Manages the build configurations, such as "Debug" and "Release". What they determine is divided into spaces, and each build configuration selects one of the
/// configurations of each space.
/// </summary>
internal sealed class ConfigurationManager(params ConfigurationManager.BuildConfiguration[] buildConfigurations) : Singleton
{
    public sealed class BuildConfigureException() : Exception("One or more configuration items have failed");

    /// <summary>A space's configurations, paired with the one that is selected for a build.</summary>
    public sealed class ConfigurationPair(string space)
    {
        public string Space { get; } = space;

        public List<Configuration> Configurations { get; private set; } = [];

        public Configuration? ActiveConfiguration { get; private set; }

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

    /// <summary>A selection of one configuration per space. Only one build configuration is active at a time.</summary>
    public sealed class BuildConfiguration(string name)
    {
        public string Name { get; } = name;

        public bool Active { get; private set; }

        /// <summary>The selected configurations, one per space.</summary>
        public List<ConfigurationPair> ConfigurationPairs { get; } = [];

        /// <summary>Applies the selected configuration of each space. If one fails, throws and leaves the build configuration inactive.</summary>
        public void ApplyBuildConfiguration(Action<string, float>? progress = null)
        {
            foreach (var pair in ConfigurationPairs)
                if (!pair.ApplyActiveConfiguration(progress)) throw new BuildConfigureException();
            Active = true;
        }

        public void UnApplyBuildConfiguration(Action<string, float>? progress = null)
        {
            foreach (var pair in ConfigurationPairs)
                if (!pair.UnApplyActiveConfiguration(progress)) throw new BuildConfigureException();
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

    /// <summary>The manager that was initialised last.</summary>
    public static ConfigurationManager? Instance { get; private set; }

    public IReadOnlyList<BuildConfiguration> BuildConfigurations { get; } = buildConfigurations;

    public void Initialize() => Instance = this;

    /// <summary>Finds a build configuration by name, ignoring case, and applies it.</summary>
    public void ApplyBuildConfiguration(string name, Action<string, float>? progress = null)
    {
        var build = BuildConfigurations.FirstOrDefault(build => build.Name.Equals(name, StringComparison.OrdinalIgnoreCase));
        if (build == null) throw new ArgumentException($"Build Configuration {name} not found");
        ApplyBuildConfiguration(build, progress);
    }

    /// <summary>Applies a build configuration after resetting the active one, even if they are the same.</summary>
    public void ApplyBuildConfiguration(BuildConfiguration build, Action<string, float>? progress = null)
    {
        FindActiveBuild()?.UnApplyBuildConfiguration(progress);
        build.ApplyBuildConfiguration(progress);
    }

    public void UpdateConfigurationList(IReadOnlyCollection<Configuration> configurations)
    {
        Log.Info($"Updating with {configurations.Count}");
        _configurationList = configurations;
        UpdateConfigurationSets();
    }

    /// <summary>
    /// Updates the configurations that can be selected for each space. Keeps the current selections, and skips spaces without configurations.
    /// </summary>
    public void UpdateConfigurationSets()
    {
        var spaces = _configurationList.Where(static configuration => configuration.Space != "").GroupBy(static configuration => configuration.Space);
        foreach (var space in spaces)
            foreach (var build in BuildConfigurations) build.GetOrAddPair(space.Key).SetConfigurations(space);
    }

    /// <summary>Returns the <see cref="BuildConfiguration.ConfigurationPairs"/> of each build configuration.</summary>
    public IEnumerable<List<ConfigurationPair>> GetConfigurationSets() => BuildConfigurations.Select(static build => build.ConfigurationPairs);

    /// <summary>Removes spaces that have no configurations.</summary>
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
