namespace Varnolo.Core.Services;

/// <summary>What a receiver gets to fetch its services from.</summary>
public readonly struct ServiceDependencyResolver(IReadOnlyDictionary<Type, IService?> dependencies)
{
    public T GetDependency<T>() where T : class
    {
        if (dependencies.TryGetValue(typeof(T), out var service)) return (T)service!;

        foreach (var (registeredType, other) in dependencies)
            if (other?.GetType() == typeof(T))
                throw new ArgumentException($"Dependency of type {typeof(T).FullName} is registered by another type {registeredType.FullName}!");
        throw new ArgumentException($"Dependency of type {typeof(T).FullName} is not a registered dependency!");
    }

    /// <summary>Sets a field to the service: one line for each dependency.</summary>
    public void Inject<T>(out T dependency) where T : class => dependency = GetDependency<T>();
}
