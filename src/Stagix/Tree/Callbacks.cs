using System.Collections.Concurrent;
using System.Reflection;

namespace Stagix;

/// <summary>The per-frame callbacks that a component type really overrides; the others are never called.</summary>
[Flags]
internal enum Callbacks
{
    None = 0,
    FixedUpdate = 1,
    Update = 2,
    LateUpdate = 4,
}

internal static class CallbackTable
{
    private static readonly ConcurrentDictionary<Type, Callbacks> Known = new();

    public static Callbacks Of(Type type) => Known.GetOrAdd(type, static type =>
        Enum.GetValues<Callbacks>().Where(callback => callback != Callbacks.None && Overrides(type, callback.ToString()))
            .Aggregate(Callbacks.None, (all, one) => all | one));

    private static bool Overrides(Type type, string name) =>
        type.GetMethod(name, BindingFlags.Instance | BindingFlags.NonPublic, [])!.DeclaringType != typeof(Stagelet);
}
