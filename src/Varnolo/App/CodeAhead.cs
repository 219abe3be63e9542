using System.Reflection;
using System.Runtime.CompilerServices;
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.App;

/// <summary>
/// Where code is compiled while the game runs, as in every developer's build, this has it done on another thread before
/// anybody needs it. Else the first match would stumble over each piece that is new.
/// </summary>
internal static class CodeAhead
{
    private const BindingFlags Own = BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    public static void Begin()
    {
        if (!RuntimeFeature.IsDynamicCodeCompiled) return;
        new Thread(Compile) { IsBackground = true, Priority = ThreadPriority.Lowest, Name = "Compiler" }.Start();
    }

    private static void Compile()
    {
        var known = new HashSet<Type>();
        foreach (var assembly in (Assembly[])[typeof(CodeAhead).Assembly, typeof(MatchData).Assembly, typeof(Stage).Assembly])
            foreach (var type in assembly.GetTypes().Where(static type => !type.ContainsGenericParameters))
            {
                foreach (var method in GetCode(type)) Compile(method, null);
                foreach (var generic in GetParts(type).Where(NeedsOwnCode).Where(known.Add))
                    foreach (var method in GetCode(generic)) Compile(method, [.. generic.GenericTypeArguments.Select(static argument => argument.TypeHandle)]);
            }
    }

    /// <summary>What a type is built on and works with.</summary>
    private static IEnumerable<Type> GetParts(Type type) =>
    [
        type.BaseType ?? type,
        .. type.GetFields(Own).Select(static field => field.FieldType),
        .. GetCode(type).SelectMany(static method => method.GetMethodBody()?.LocalVariables ?? []).Select(static local => local.LocalType),
    ];

    /// <summary>Our own generics, and collections of numbers and the like. Those of classes share one code, which the runtime brings along.</summary>
    private static bool NeedsOwnCode(Type type) =>
        type is { IsConstructedGenericType: true, ContainsGenericParameters: false, IsByRefLike: false }
        && (type.Namespace?.StartsWith(nameof(Varnolo), StringComparison.Ordinal) == true
            || Array.Exists(type.GenericTypeArguments, static argument => argument is { IsValueType: true, IsPrimitive: false }));

    private static IEnumerable<MethodBase> GetCode(Type type) =>
        type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own)).Where(static method =>
            method is { IsAbstract: false, IsGenericMethodDefinition: false, MethodImplementationFlags: MethodImplAttributes.IL }
            && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl));

    private static void Compile(MethodBase method, RuntimeTypeHandle[]? arguments)
    {
        // Without it, what implements an interface would be passed over.
        method.MethodHandle.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method.MethodHandle, arguments);
    }
}
