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

    /// <summary>Whether to log an error when a service isn't found.</summary>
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
        if (!_services.TryGetValue(type, out var service) && ErrorLoggingEnabled)
            Log.Error($"[ServiceRegistry] {GetType().FullName} Does not have service of type {type.FullName}");
        return service;
    }

    /// <summary>
    /// Locks the registry and gives all receivers their services. An inherited service takes precedence over one of the same type that's registered here.
    /// </summary>
    internal void ResolveServiceDependencies(ServiceRegistry? inheritedRegistry)
    {
        Locked = true;
        // Resolvers use this registry's own table, so the inherited services are added there.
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

/// <summary>The services that a scene's configuration can see while it registers: its own first, then the application's.</summary>
internal sealed class CompoundServiceRegistry(ServiceRegistry main, ServiceRegistry inherited) : IServiceRegistry
{
    public bool TryRegister(Type registeredType, IService? service) => main.TryRegister(registeredType, service);

    public void RegisterServiceReceiver(IServiceReceiver receiver) => main.RegisterServiceReceiver(receiver);

    public bool HasRegisteredService(Type type) => main.HasRegisteredService(type) || inherited.HasRegisteredService(type);

    public IService? GetService(Type type)
    {
        // The scene's own registry never logs missing services, because the inherited one can have them.
        main.ErrorLoggingEnabled = false;
        return main.GetService(type) ?? inherited.GetService(type);
    }
}
