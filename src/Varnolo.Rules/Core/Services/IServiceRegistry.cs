namespace Varnolo.Core.Services;

/// <summary>Stores services by the type they were registered as, usually an interface.</summary>
public interface IServiceRegistry
{
    /// <summary>Registers a service. Returns false if there already is one of this type.</summary>
    bool TryRegister(Type registeredType, IService? service);
    void RegisterServiceReceiver(IServiceReceiver receiver);
    bool HasRegisteredService(Type type);
    IService? GetService(Type type);
}

/// <summary>Generic overloads. They aren't part of the interface, since generic interface methods are slow to resolve.</summary>
public static class ServiceRegistryExtensions
{
    public static T? RegisterService<T>(this IServiceRegistry registry, T? service) where T : class, IService => registry.RegisterService(typeof(T), service);

    public static T? RegisterService<T>(this IServiceRegistry registry, Type registeredType, T? service) where T : class, IService =>
        registry.TryRegister(registeredType, service) ? service : null;

    public static T? GetService<T>(this IServiceRegistry registry) where T : class => registry.GetService<T>(typeof(T));

    public static T? GetService<T>(this IServiceRegistry registry, Type serviceType) where T : class => (T?)registry.GetService(serviceType);
}
