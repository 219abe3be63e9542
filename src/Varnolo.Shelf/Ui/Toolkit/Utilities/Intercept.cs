namespace Varnolo.Ui.Toolkit.Utilities;

// A method that can be replaced first gives way to its replacement, if there is one:
//   void Fill(int amount)
//   {
//       if (_fillIntercept.TryToIntercept(amount)) return;
//       …
//   }
// Other code calls _fillIntercept.StartIntercepting(OtherFill). Unlike an override, this works for a single object, and can be undone at any time.

/// <summary>Replaces a method with another one while the game is running.</summary>
internal sealed class Intercept(Delegate original)
{
    /// <summary>Whether the replacement is calling the original method, which must then run instead of being replaced again.</summary>
    private bool _isCallingOriginal;

    // While a replacement is running, it can find out here whose method it replaces. Otherwise, both are null.
    public static object? CurrentInterceptedObject { get; private set; }
    public static object? CurrentInterceptorObject { get; private set; }

    /// <summary>The value that the replacement returned last. The original method can return it to its caller.</summary>
    public object? Return { get; private set; }

    internal Delegate? Replacement { get; set; }

    /// <summary>Replaces the original method with another one that has the same parameters.</summary>
    public void StartIntercepting(Delegate method)
    {
        if (!Parameters(method).SequenceEqual(Parameters(original)))
            throw new ArgumentException($"Cannot have Method {Name(method)} intercept Method {Name(original)} because the parameters are not consistent.");
        Replacement = method;
    }

    public void StopIntercepting() => Replacement = null;

    /// <summary>Runs the replacement, if there is one. Returns whether it ran.</summary>
    public bool TryToIntercept(params object?[] arguments)
    {
        if (_isCallingOriginal || Replacement is not { } method) return false;
        CurrentInterceptedObject = original.Target;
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
            return original.DynamicInvoke(arguments);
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
