using Stagix;

namespace Varnolo.Core.Services;

/// <summary>Builds the application's services, and those of each scene when it loads.</summary>
public abstract class ServicesConfigurationBootstrapper<TGlobalServicesConfigurationType> : IDisposable
    where TGlobalServicesConfigurationType : ServicesConfiguration, new()
{
    private readonly List<Subscription> _sceneRegistrations = [];

    /// <summary>Constructs the application's services. There may be a picture before <see cref="Initialize"/> lets them find each other.</summary>
    protected ServicesConfigurationBootstrapper()
    {
        ServicesConfigurationProvider.Instance.RegisterServicesConfiguration(new TGlobalServicesConfigurationType());
        GlobalApplicationServicesConfiguration.ConfigureServices(inheritedRegistry: null);
    }

    protected TGlobalServicesConfigurationType GlobalApplicationServicesConfiguration =>
        ServicesConfigurationProvider.Instance.GetServicesConfiguration<TGlobalServicesConfigurationType>();

    /// <summary>Registers one configuration for every scene, in the order of their build indices.</summary>
    protected abstract void RegisterSceneScopedServiceConfigurations();

    protected async Task Initialize()
    {
        GlobalApplicationServicesConfiguration.ResolveDependencies();
        RegisterSceneScopedServiceConfigurations();
        // A picture may come between two long pieces of work.
        await Task.Yield();
        await GlobalApplicationServicesConfiguration.Initialize("the application");
    }

    protected TServicesConfiguration RegisterSceneScopedServicesConfiguration<TServicesConfiguration>(int sceneIndex)
        where TServicesConfiguration : ServicesConfiguration, new()
    {
        var configuration = new TServicesConfiguration();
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

        // A failure surfaces on the main thread, where the stage logs it.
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

    /// <summary>Ends all services, those of the scenes first, as at the end of the application.</summary>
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
