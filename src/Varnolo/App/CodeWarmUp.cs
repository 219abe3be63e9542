using System.Reflection;
using System.Runtime.CompilerServices;
using Stagix;
using Varnolo.Match.Engine;

namespace Varnolo.App;

/// <summary>
/// Compiles the game's methods on a background thread before they're needed. Otherwise the first match would stutter whenever it runs new code. Only used in
/// builds that compile code at run time, such as developers' builds.
/// </summary>
internal static class CodeWarmUp
{
    private const BindingFlags DeclaredMembers =
        BindingFlags.DeclaredOnly | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.Instance | BindingFlags.Static;

    public static void Begin()
    {
        if (!RuntimeFeature.IsDynamicCodeCompiled) return;
        new Thread(Compile) { IsBackground = true, Priority = ThreadPriority.Lowest, Name = "Compiler" }.Start();
    }

    private static void Compile()
    {
        var compiledTypes = new HashSet<Type>();
        Assembly[] assemblies = [typeof(CodeWarmUp).Assembly, typeof(MatchData).Assembly, typeof(Stage).Assembly];
        foreach (var type in assemblies.SelectMany(static assembly => assembly.GetTypes()).Where(static type => !type.ContainsGenericParameters))
        {
            foreach (var method in GetMethods(type)) Compile(method, null);
            foreach (var generic in GetUsedTypes(type).Where(NeedsOwnCode))
                if (compiledTypes.Add(generic)) CompileGeneric(generic);
        }
    }

    private static void CompileGeneric(Type type)
    {
        RuntimeTypeHandle[] arguments = [.. type.GenericTypeArguments.Select(static argument => argument.TypeHandle)];
        foreach (var method in GetMethods(type)) Compile(method, arguments);
    }

    /// <summary>Returns a type's base type, and the types of its fields and local variables.</summary>
    private static IEnumerable<Type> GetUsedTypes(Type type)
    {
        if (type.BaseType != null) yield return type.BaseType;
        foreach (var field in type.GetFields(DeclaredMembers)) yield return field.FieldType;
        foreach (var method in GetMethods(type))
            foreach (var local in method.GetMethodBody()?.LocalVariables ?? []) yield return local.LocalType;
    }

    /// <summary>
    /// Whether a type is one of the game's own generic types, or a generic type with structs as arguments. Generic types of
    /// classes or primitive types use code that comes with the runtime.
    /// </summary>
    private static bool NeedsOwnCode(Type type)
    {
        if (type is not { IsConstructedGenericType: true, ContainsGenericParameters: false, IsByRefLike: false }) return false;
        var isOwnType = type.Namespace?.StartsWith(nameof(Varnolo), StringComparison.Ordinal) == true;
        return isOwnType || Array.Exists(type.GenericTypeArguments, static argument => argument is { IsValueType: true, IsPrimitive: false });
    }

    private static IEnumerable<MethodBase> GetMethods(Type type) =>
        type.GetMethods(DeclaredMembers).Concat<MethodBase>(type.GetConstructors(DeclaredMembers)).Where(static method =>
            method is { IsAbstract: false, IsGenericMethodDefinition: false, MethodImplementationFlags: MethodImplAttributes.IL }
            && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl));

    /// <param name="arguments">The type arguments of the method's type, or null if it isn't generic.</param>
    private static void Compile(MethodBase method, RuntimeTypeHandle[]? arguments)
    {
        // Without this call, methods that implement an interface would be skipped.
        method.MethodHandle.GetFunctionPointer();
        RuntimeHelpers.PrepareMethod(method.MethodHandle, arguments);
    }
}
