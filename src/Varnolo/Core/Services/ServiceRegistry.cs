using Stagix;

namespace Varnolo.Core.Services;

/// <summary>
/// The services of one configuration. It accepts registrations until its dependencies are resolved; receivers that
/// come later are resolved at once.
/// </summary>
public sealed class ServiceRegistry : IServiceRegistry
{
    private readonly Dictionary<Type, IService?> _services = [];
    private readonly List<IServiceReceiver> _serviceReceivers = [];

    public bool Locked { get; private set; }

    /// <summary>Whether a look-up that finds nothing is an error.</summary>
    public bool ErrorLoggingEnabled { get; set; }

    public IReadOnlyList<IService> AllServices => [.. _services.Values.OfType<IService>()];

    /// <summary>What was registered here, also when an inherited service has taken its place since.</summary>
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
        // Whoever is registered under several types is one service all the same.
        if (service != null && !_serviceReceivers.Contains(service)) _serviceReceivers.Add(service);
        return true;
    }

    public void RegisterServiceReceiver(IServiceReceiver receiver)
    {
        // Components come and go while their scene stays: those that are gone make room before the list grows.
        if (_serviceReceivers.Count == _serviceReceivers.Capacity) _serviceReceivers.RemoveAll(IsGone);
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

    /// <summary>Closes the registry and hands everybody their services, inherited ones before own ones of the same type.</summary>
    internal void ResolveServiceDependencies(ServiceRegistry? inheritedRegistry)
    {
        Locked = true;
        if (inheritedRegistry != null) Resolver.MergeResolver(inheritedRegistry._services);
        _serviceReceivers.RemoveAll(IsGone);
        // A receiver may bring others, which are resolved as they come.
        foreach (var receiver in _serviceReceivers.ToArray()) receiver.ResolveDependencies(Resolver);
    }

    /// <summary>Forgets all services, and whoever is gone, and opens the registry again.</summary>
    internal void ClearServices()
    {
        _serviceReceivers.RemoveAll(static receiver => receiver is IService || IsGone(receiver));
        _services.Clear();
        Locked = false;
    }

    private static bool IsGone(IServiceReceiver receiver) => receiver is Stageobject { IsDestroyed: true };
}

/// <summary>How a scene's configuration sees services while it registers: its own first, then the application's.</summary>
internal sealed class CompoundServiceRegistry(ServiceRegistry main, ServiceRegistry inherited) : IServiceRegistry
{
    public bool TryRegister(Type registeredType, IService? service) => main.TryRegister(registeredType, service);

    public void RegisterServiceReceiver(IServiceReceiver receiver) => main.RegisterServiceReceiver(receiver);

    public bool HasRegisteredService(Type type) => main.HasRegisteredService(type) || inherited.HasRegisteredService(type);

    public IService? GetService(Type type)
    {
        // What is missing here is looked for there.
        main.ErrorLoggingEnabled = false;
        return main.GetService(type) ?? inherited.GetService(type);
    }
}
