using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// The services of one configuration. It accepts registrations until its dependencies are resolved. Receivers that
/// register later are resolved immediately.
/// </summary>
public sealed class ServiceRegistry : IServiceRegistry
{
    private readonly Dictionary<Type, IService?> _services = [];
    private readonly List<IServiceReceiver> _serviceReceivers = [];

    public bool Locked { get; private set; }

    /// <summary>Whether to log an error when a service isn't registered.</summary>
    public bool ErrorLoggingEnabled { get; set; }

    public IReadOnlyList<IService> AllServices => [.. _services.Values.OfType<IService>()];

    /// <summary>All services registered here, including those that an inherited service has replaced.</summary>
    internal IReadOnlyList<IService> OwnServices => [.. _serviceReceivers.OfType<IService>()];

    internal ServiceDependencyResolver Resolver => new(_services);

    public bool TryRegister(Type registeredType, IService? service)
    {
        if (Locked)
            throw new InvalidOperationException("[ServiceRegistry] Service is being registered outside of `ServicesConfiguration.ConfigureServices` scope!");
        if (!_services.TryAdd(registeredType, service))
        {
            Log.Error($"[ServiceRegistry] Service of type {registeredType.FullName} already registered");
            return false;
        }
        // A service registered under several types is still a single receiver.
        if (service != null && !_serviceReceivers.Contains(service)) _serviceReceivers.Add(service);
        return true;
    }

    public void RegisterServiceReceiver(IServiceReceiver receiver)
    {
        // Components come and go while their scene is loaded. Remove destroyed ones before the list has to grow.
        if (_serviceReceivers.Count == _serviceReceivers.Capacity) _serviceReceivers.RemoveAll(IsDestroyed);
        _serviceReceivers.Add(receiver);
        if (Locked) receiver.ResolveDependencies(Resolver);
    }

    public bool HasRegisteredService(Type type) => _services.ContainsKey(type);

    public IService? GetService(Type type)
    {
        if (ErrorLoggingEnabled && !HasRegisteredService(type))
            Log.Error($"[ServiceRegistry] {GetType().FullName} Does not have service of type {type.FullName}");
        return FindService(type);
    }

    /// <summary>Like <see cref="GetService"/>, but never logs an error.</summary>
    internal IService? FindService(Type type) => _services.GetValueOrDefault(type);

    /// <summary>Locks the registry and gives all receivers their services.</summary>
    /// <param name="inheritedRegistry">Its services are added to this registry, and replace those of the same type.</param>
    internal void ResolveServiceDependencies(ServiceRegistry? inheritedRegistry)
    {
        Locked = true;
        if (inheritedRegistry != null) Resolver.MergeResolver(inheritedRegistry._services);
        _serviceReceivers.RemoveAll(IsDestroyed);
        // Iterate over a copy, because receivers may register others. Those are resolved immediately.
        foreach (var receiver in _serviceReceivers.ToArray()) receiver.ResolveDependencies(Resolver);
    }

    /// <summary>Removes all services and destroyed receivers, and unlocks the registry.</summary>
    internal void ClearServices()
    {
        _serviceReceivers.RemoveAll(static receiver => receiver is IService || IsDestroyed(receiver));
        _services.Clear();
        Locked = false;
    }

    private static bool IsDestroyed(IServiceReceiver receiver) => receiver is Stageobject { IsDestroyed: true };
}

/// <summary>
/// The registry that a scene's configuration uses while it registers its services. New services go to the scene, and those of the application can be found too.
/// </summary>
internal sealed class CompoundServiceRegistry(ServiceRegistry scene, ServiceRegistry application) : IServiceRegistry
{
    public bool TryRegister(Type registeredType, IService? service) => scene.TryRegister(registeredType, service);

    public void RegisterServiceReceiver(IServiceReceiver receiver) => scene.RegisterServiceReceiver(receiver);

    public bool HasRegisteredService(Type type) => scene.HasRegisteredService(type) || application.HasRegisteredService(type);

    public IService? GetService(Type type) => scene.FindService(type) ?? application.GetService(type);
}
