namespace Varnolo.Core.Services;

/// <summary>Gives a receiver access to its services. Wraps the registry's own dictionary, so it also finds services that are added later.</summary>
public readonly struct ServiceDependencyResolver(Dictionary<Type, IService?> dependencies)
{
    public static implicit operator ServiceDependencyResolver(Dictionary<Type, IService?> dependencies) => new(dependencies);

    public T GetDependency<T>() where T : class
    {
        if (dependencies.TryGetValue(typeof(T), out var service)) return (T)service!;

        foreach (var (registeredType, registeredService) in dependencies)
            if (registeredService?.GetType() == typeof(T))
                throw new ArgumentException($"Dependency of type {typeof(T).FullName} is registered by another type {registeredType.FullName}!");
        throw new ArgumentException($"Dependency of type {typeof(T).FullName} is not a registered dependency!");
    }

    /// <summary>Adds inherited services to the registry itself, replacing existing ones of the same type.</summary>
    public void MergeResolver(IReadOnlyDictionary<Type, IService?> inherited)
    {
        foreach (var (type, service) in inherited) dependencies[type] = service;
    }

    /// <summary>Assigns the service to a field.</summary>
    public void Inject<T>(out T dependency) where T : class => dependency = GetDependency<T>();
}

internal static class ComponentDependencyResolverExtensions
{
    /// <summary>Does the same as the implicit conversion, where a method reads better.</summary>
    public static ServiceDependencyResolver ToResolver(this Dictionary<Type, IService?> dependencies) => dependencies;
}
