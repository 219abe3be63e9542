/*
 * Finds a configuration by its class or, for scenes, by build index. Nothing here creates one, so
 * registration has to come before either lookup. StageletServiceReceiver uses the scene lookup to
 * reach the registry it joins.
 */
namespace Varnolo.Core.Services;

/// <summary>All service configurations of the process, by class. Those of scenes can also be looked up by build index.</summary>
public sealed class ServicesConfigurationProvider : Singleton<ServicesConfigurationProvider>
{
    private readonly Dictionary<Type, ServicesConfiguration> _registeredServiceConfigurations = [];
    private readonly Dictionary<int, ServicesConfiguration> _sceneScopedServicesConfigurations = [];

    private ServicesConfigurationProvider() { }

    internal IEnumerable<ServicesConfiguration> All => _registeredServiceConfigurations.Values;

    /// <summary>
    /// The key is the compile-time T, not the object's runtime class, so lookups must name the same
    /// type. Add throws on a second configuration for one T.
    /// </summary>
    public void RegisterServicesConfiguration<T>(T configuration) where T : ServicesConfiguration =>
        _registeredServiceConfigurations.Add(typeof(T), configuration);

    public void RegisterSceneScopedServicesConfiguration<T>(T configuration, int sceneIndex) where T : ServicesConfiguration
    {
        _sceneScopedServicesConfigurations.Add(sceneIndex, configuration);
        RegisterServicesConfiguration(configuration);
    }

    public T GetServicesConfiguration<T>() where T : ServicesConfiguration => (T)_registeredServiceConfigurations[typeof(T)];

    /// <summary>
    /// A receiver outside a scene asks for -1 by default; the exception keeps it unregistered, so
    /// it can try again.
    /// </summary>
    public ServicesConfiguration GetSceneScopedServicesConfiguration(int sceneIndex) =>
        _sceneScopedServicesConfigurations.GetValueOrDefault(sceneIndex)
        ?? throw new ArgumentOutOfRangeException(nameof(sceneIndex), sceneIndex, "[ServicesConfigurationProvider] This scene has no services");
}
