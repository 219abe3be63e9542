namespace Varnolo.Ui.Toolkit.Utilities;

/// <summary>
/// Replaces one method with another. The original method must begin with
/// <c>if (_intercept.IsIntercepted(arguments)) return;</c>
/// </summary>
internal sealed class Intercept
{
    private readonly Delegate _interceptedMethod;
    private Delegate? _interceptorMethod;
    private bool _isInterceptInvokingIntercepted;

    private Intercept(Delegate interceptedMethod) => _interceptedMethod = interceptedMethod;

    /// <summary>The object whose method is being replaced. Null while no interceptor is running.</summary>
    public static object? CurrentInterceptedObject { get; private set; }
    public static object? CurrentInterceptorObject { get; private set; }

    /// <summary>The value that the last interceptor returned.</summary>
    public object? Return { get; private set; }

    public static Intercept Method(Delegate method) => new(method);

    public static Intercept ReplaceMethod(Delegate methodToIntercept, Delegate interceptingMethod) =>
        new(methodToIntercept) { _interceptorMethod = interceptingMethod };

    public void StartIntercepting(Delegate method)
    {
        if (!Parameters(method).SequenceEqual(Parameters(_interceptedMethod)))
            throw new ArgumentException($"Cannot have Method {Name(method)} intercept Method {Name(_interceptedMethod)} because the parameters are not consistent.");
        _interceptorMethod = method;
    }

    public void StopIntercepting() => _interceptorMethod = null;

    /// <summary>Runs the interceptor instead of the method, if there is one. Returns whether it ran.</summary>
    public bool TryToIntercept(params object?[] arguments)
    {
        if (_isInterceptInvokingIntercepted || _interceptorMethod is not { } method) return false;
        CurrentInterceptedObject = _interceptedMethod.Target;
        CurrentInterceptorObject = method.Target;
        try
        {
            Return = method.DynamicInvoke(arguments);
        }
        finally
        {
            CurrentInterceptedObject = null;
            CurrentInterceptorObject = null;
        }
        return true;
    }

    /// <summary>Lets an interceptor call the original method.</summary>
    public object? InvokeInterceptedMethod(params object?[] arguments)
    {
        _isInterceptInvokingIntercepted = true;
        try
        {
            return _interceptedMethod.DynamicInvoke(arguments);
        }
        finally
        {
            _isInterceptInvokingIntercepted = false;
        }
    }

    private static IEnumerable<Type> Parameters(Delegate method) => method.Method.GetParameters().Select(static parameter => parameter.ParameterType);

    private static string Name(Delegate method) => $"{(method.Target?.GetType() ?? method.Method.DeclaringType)?.Name}.{method.Method.Name}";
}

internal static class InterceptExtensions
{
    public static bool IsIntercepted(this Intercept? intercept, params object?[] arguments) => intercept?.TryToIntercept(arguments) == true;
}
