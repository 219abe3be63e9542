using System.Collections.Concurrent;
using System.Reflection;
using Varnolo.Core.Services;

namespace Varnolo.Debug.Overlay;

/// <summary>Finds the game's current services, regardless of the scene that they belong to.</summary>
internal static class GameServices
{
    private static readonly ConcurrentDictionary<Type, Type[]> RequiredServices = new();

    /// <summary>Returns the service, or null if it doesn't exist at the moment.</summary>
    public static T? Find<T>() where T : class, IService => TryFind(typeof(T), out var service) ? (T?)service : null;

    /// <summary>
    /// Injects all required services into the receiver, or none if any are missing. Returns the names of the missing ones.
    /// </summary>
    public static string[] InjectServices(IServiceReceiver receiver)
    {
        var found = new Dictionary<Type, IService?>();
        var missing = new List<string>();
        foreach (var type in RequiredServices.GetOrAdd(receiver.GetType(), FindRequiredServices))
        {
            if (TryFind(type, out var service)) found.Add(type, service);
            else missing.Add(type.Name);
        }
        if (missing.Count == 0) receiver.ResolveDependencies(found);
        return [.. missing];
    }

    private static bool TryFind(Type type, out IService? service)
    {
        foreach (var configuration in ServicesConfigurationProvider.Instance.All)
        {
            if (!configuration.Locked || !configuration.Registry.HasRegisteredService(type)) continue;
            service = configuration.Registry.GetService(type);
            return true;
        }
        service = null;
        return false;
    }

    /// <summary>Finds the types of all injected properties, including private ones of the base classes.</summary>
    private static Type[] FindRequiredServices(Type receiver)
    {
        const BindingFlags AnyOwnProperty = BindingFlags.Instance | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly;
        var services = new List<Type>();
        for (var type = receiver; type != null; type = type.BaseType)
        {
            var injected = type.GetProperties(AnyOwnProperty).Where(static property => property.IsDefined(typeof(InjectedAttribute)));
            services.AddRange(injected.Select(static property => property.PropertyType));
        }
        return [.. services.Distinct()];
    }
}
