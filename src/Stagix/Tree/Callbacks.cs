using System.Collections.Concurrent;
using System.Diagnostics.CodeAnalysis;
using System.Reflection;

namespace Stagix;

/// <summary>The callbacks of whole stages and frames. A component type is only asked for those that it really overrides.</summary>
[Flags]
internal enum Callbacks
{
    None = 0,
    FixedUpdate = 1,
    Update = 2,
    LateUpdate = 4,
    OnFocusChanged = 8,
    OnPaused = 16,
    OnQuit = 32,
}

internal static class CallbackTable
{
    private const BindingFlags Own = BindingFlags.Instance | BindingFlags.NonPublic;

    private static readonly ConcurrentDictionary<Type, Callbacks> Known = new();

    public static readonly Callbacks[] All = [.. Enum.GetValues<Callbacks>().Where(static callback => callback != Callbacks.None)];

    public static Callbacks Of([DynamicallyAccessedMembers(DynamicallyAccessedMemberTypes.NonPublicMethods)] Type type) => Known.GetOrAdd(type, static type =>
        All.Where(callback => Overrides(type, callback.ToString())).Aggregate(Callbacks.None, static (all, one) => all | one));

    private static bool Overrides(Type type, string name)
    {
        var parameters = typeof(Stagelet).GetMethod(name, Own)!.GetParameters().Select(static parameter => parameter.ParameterType).ToArray();
        return type.GetMethod(name, Own, parameters)!.DeclaringType != typeof(Stagelet);
    }
}
