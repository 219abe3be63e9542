namespace Varnolo.Core.Services;

/// <summary>Finds services in a registry, including those that are added later.</summary>
/// <param name="services">The registry's own dictionary, not a copy.</param>
public readonly struct ServiceDependencyResolver(Dictionary<Type, IService?> services)
{
    public static implicit operator ServiceDependencyResolver(Dictionary<Type, IService?> services) => new(services);

    public T GetDependency<T>() where T : class
    {
        if (services.TryGetValue(typeof(T), out var service)) return (T)service!;

        foreach (var (registeredType, registeredService) in services)
            if (registeredService?.GetType() == typeof(T))
                throw new ArgumentException($"Dependency of type {typeof(T).FullName} is registered by another type {registeredType.FullName}!");
        throw new ArgumentException($"Dependency of type {typeof(T).FullName} is not a registered dependency!");
    }

    /// <summary>Adds the services of another registry to this one, replacing existing ones of the same type.</summary>
    public void MergeResolver(IReadOnlyDictionary<Type, IService?> addedServices)
    {
        foreach (var (type, service) in addedServices) services[type] = service;
    }

    /// <summary>Assigns the service to a field.</summary>
    public void Inject<T>(out T dependency) where T : class => dependency = GetDependency<T>();
}
