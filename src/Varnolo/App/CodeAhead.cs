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

    /// <summary>Whether it has code of its own, and not one for each type that it is used with.</summary>
    private static bool IsCompiled(MethodBase method) =>
        method is { IsAbstract: false, ContainsGenericParameters: false, MethodImplementationFlags: MethodImplAttributes.IL }
        && !method.Attributes.HasFlag(MethodAttributes.PinvokeImpl);

    private static void Compile()
    {
        foreach (var assembly in (Assembly[])[typeof(CodeAhead).Assembly, typeof(MatchData).Assembly, typeof(Stage).Assembly])
            foreach (var type in assembly.GetTypes().Where(static type => !type.ContainsGenericParameters))
                foreach (var method in type.GetMethods(Own).Concat<MethodBase>(type.GetConstructors(Own & ~BindingFlags.Static)))
                    if (IsCompiled(method)) RuntimeHelpers.PrepareMethod(method.MethodHandle);
    }
}
