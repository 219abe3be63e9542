namespace Varnolo.Ui.Toolkit.Utilities;

// A method that can be replaced first gives way to its replacement, if there is one:
//   void Fill(int amount)
//   {
//       if (_fillIntercept.TryToIntercept(amount)) return;
//       …
//   }
// Other code calls _fillIntercept.StartIntercepting(OtherFill). Unlike an override, this works for a single object, and can be undone at any time.

/// <summary>Replaces a method with another one while the game is running.</summary>
internal sealed class Intercept
{
    private readonly Delegate _original;
    private Delegate? _replacement;

    /// <summary>Whether the replacement is calling the original method, which must then run instead of being replaced again.</summary>
    private bool _isCallingOriginal;

    private Intercept(Delegate original) => _original = original;

    // While a replacement is running, it can find out here whose method it replaces. Otherwise, both are null.
    public static object? CurrentInterceptedObject { get; private set; }
    public static object? CurrentInterceptorObject { get; private set; }

    /// <summary>The value that the replacement returned last. The original method can return it to its caller.</summary>
    public object? Return { get; private set; }

    /// <summary>Prepares a method for being replaced later.</summary>
    public static Intercept Method(Delegate method) => new(method);

    /// <summary>Like <see cref="Method"/> and then <see cref="StartIntercepting"/>, but doesn't check that both methods have the same parameters.</summary>
    public static Intercept ReplaceMethod(Delegate methodToIntercept, Delegate interceptingMethod) =>
        new(methodToIntercept) { _replacement = interceptingMethod };

    public void StartIntercepting(Delegate method)
    {
        if (!Parameters(method).SequenceEqual(Parameters(_original)))
            throw new ArgumentException($"Cannot have Method {Name(method)} intercept Method {Name(_original)} because the parameters are not consistent.");
        _replacement = method;
    }

    public void StopIntercepting() => _replacement = null;

    /// <summary>Runs the replacement, if there is one. Returns whether it ran.</summary>
    public bool TryToIntercept(params object?[] arguments)
    {
        if (_isCallingOriginal || _replacement is not { } method) return false;
        CurrentInterceptedObject = _original.Target;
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

    /// <summary>Lets the replacement call the original method.</summary>
    public object? InvokeInterceptedMethod(params object?[] arguments)
    {
        _isCallingOriginal = true;
        try
        {
            return _original.DynamicInvoke(arguments);
        }
        finally
        {
            _isCallingOriginal = false;
        }
    }

    private static IEnumerable<Type> Parameters(Delegate method) => method.Method.GetParameters().Select(static parameter => parameter.ParameterType);

    private static string Name(Delegate method) => $"{(method.Target?.GetType() ?? method.Method.DeclaringType)?.Name}.{method.Method.Name}";
}

internal static class InterceptExtensions
{
    /// <summary>Does the same as <see cref="Intercept.TryToIntercept"/>, but also works without an intercept.</summary>
    public static bool IsIntercepted(this Intercept? intercept, params object?[] arguments) => intercept?.TryToIntercept(arguments) == true;
}
