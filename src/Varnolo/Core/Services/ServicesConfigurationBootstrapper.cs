using Stagix;

namespace Varnolo.Core.Services;

/// <summary>Creates the services of the application, and those of each scene when it loads.</summary>
public abstract class ServicesConfigurationBootstrapper<TGlobalServicesConfigurationType> : IDisposable
    where TGlobalServicesConfigurationType : ServicesConfiguration, new()
{
    private readonly List<Subscription> _sceneRegistrations = [];

    /// <summary>
    /// Creates the application's services. Their dependencies are resolved later by <see cref="Initialize"/>, so that a
    /// frame can be drawn in between.
    /// </summary>
    protected ServicesConfigurationBootstrapper()
    {
        ServicesConfigurationProvider.Instance.RegisterServicesConfiguration(new TGlobalServicesConfigurationType());
        GlobalApplicationServicesConfiguration.RegisterServices(inheritedRegistry: null);
    }

    protected TGlobalServicesConfigurationType GlobalApplicationServicesConfiguration =>
        ServicesConfigurationProvider.Instance.GetServicesConfiguration<TGlobalServicesConfigurationType>();

    /// <summary>
    /// Implemented by the application, which lists its scenes here: it calls <see cref="RegisterSceneScopedServicesConfiguration"/> for each scene that has
    /// services of its own.
    /// </summary>
    protected abstract void RegisterSceneScopedServiceConfigurations();

    protected async Task Initialize()
    {
        GlobalApplicationServicesConfiguration.ResolveDependencies();
        RegisterSceneScopedServiceConfigurations();
        // Let a frame be drawn between two long operations.
        await Task.Yield();
        await GlobalApplicationServicesConfiguration.Initialize("the application");
    }

    /// <summary>Creates the services of one scene whenever that scene is loaded, and removes them when it is unloaded.</summary>
    protected TServicesConfiguration RegisterSceneScopedServicesConfiguration<TServicesConfiguration>(int sceneIndex)
        where TServicesConfiguration : ServicesConfiguration, new()
    {
        var configuration = new TServicesConfiguration();
        // The provider only keeps the configuration, so that other code can find it.
        ServicesConfigurationProvider.Instance.RegisterSceneScopedServicesConfiguration(configuration, sceneIndex);

        var scenes = Stage.Current.Scenes;
        scenes.Loaded += OnLoaded;
        scenes.Unloaded += OnUnloaded;
        _sceneRegistrations.Add(new(() =>
        {
            scenes.Loaded -= OnLoaded;
            scenes.Unloaded -= OnUnloaded;
            configuration.Clear();
        }));
        return configuration;

        // Exceptions are rethrown on the main thread, where the stage logs them.
        async void OnLoaded(Scene scene)
        {
            if (scene.BuildIndex != sceneIndex) return;
            configuration.ConfigureServicesAndDependencies(GlobalApplicationServicesConfiguration.Registry);
            await configuration.Initialize($"the scene '{scene.Name}'");
        }

        void OnUnloaded(Scene scene)
        {
            if (scene.BuildIndex == sceneIndex) configuration.Clear();
        }
    }

    /// <summary>Disposes of all services, those of the scenes first.</summary>
    protected void Reset()
    {
        foreach (var registration in _sceneRegistrations) registration.Dispose();
        _sceneRegistrations.Clear();
        GlobalApplicationServicesConfiguration.Clear();
        ServicesConfigurationProvider.Reset();
    }

    public void Dispose()
    {
        Reset();
        GC.SuppressFinalize(this);
    }
}
