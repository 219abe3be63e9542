namespace Stagix;

/// <summary>Raises events. If a handler throws, the exception is logged and the other handlers still run.</summary>
public static class EventExtensions
{
    /// <param name="source">The name of the class that raises the event.</param>
    public static void Raise<T>(this Action<T>? handlers, T argument, string source)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler(argument);
            }
            catch (Exception exception)
            {
                Report(exception, handler, source);
            }
        }
    }

    public static void Raise(this Action? handlers, string source)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler();
            }
            catch (Exception exception)
            {
                Report(exception, handler, source);
            }
        }
    }

    private static void Report(Exception exception, Delegate handler, string source) =>
        Log.Exception(exception, $"[{source}] {handler.Method.DeclaringType?.Name}.{handler.Method.Name} failed");
}
