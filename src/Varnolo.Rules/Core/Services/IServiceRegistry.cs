namespace Varnolo.Core.Services;

/// <summary>Services by the type they were registered under, as a rule an interface.</summary>
public interface IServiceRegistry
{
    T? RegisterService<T>(T? service) where T : class, IService;
    T? RegisterService<T>(Type registeredType, T? service) where T : class, IService;
    void RegisterServiceReceiver(IServiceReceiver receiver);
    bool HasRegisteredService(Type type);
    IService? GetService(Type type);
}

public static class ServiceRegistryExtensions
{
    public static T? GetService<T>(this IServiceRegistry registry) where T : class => registry.GetService<T>(typeof(T));

    public static T? GetService<T>(this IServiceRegistry registry, Type serviceType) where T : class => (T?)registry.GetService(serviceType);
}
