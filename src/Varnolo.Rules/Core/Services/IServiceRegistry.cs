namespace Varnolo.Core.Services;

/// <summary>Services by the type they were registered under, as a rule an interface.</summary>
public interface IServiceRegistry
{
    /// <summary>Answers whether it is the first of this type.</summary>
    bool TryRegister(Type registeredType, IService? service);
    void RegisterServiceReceiver(IServiceReceiver receiver);
    bool HasRegisteredService(Type type);
    IService? GetService(Type type);
}

/// <summary>The same with types. They are no part of the interface, since the runtime takes its time to find a generic method behind one.</summary>
public static class ServiceRegistryExtensions
{
    public static T? RegisterService<T>(this IServiceRegistry registry, T? service) where T : class, IService => registry.RegisterService(typeof(T), service);

    public static T? RegisterService<T>(this IServiceRegistry registry, Type registeredType, T? service) where T : class, IService =>
        registry.TryRegister(registeredType, service) ? service : null;

    public static T? GetService<T>(this IServiceRegistry registry) where T : class => registry.GetService<T>(typeof(T));

    public static T? GetService<T>(this IServiceRegistry registry, Type serviceType) where T : class => (T?)registry.GetService(serviceType);
}
