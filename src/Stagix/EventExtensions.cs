namespace Stagix;

/// <summary>Raises events. If a handler throws, the exception is logged and the other handlers still run.</summary>
public static class EventExtensions
{
    /// <param name="speaker">The name of the class that raises the event.</param>
    public static void Raise<T>(this Action<T>? handlers, T argument, string speaker)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler(argument);
            }
            catch (Exception exception)
            {
                Report(exception, handler, speaker);
            }
        }
    }

    public static void Raise(this Action? handlers, string speaker)
    {
        foreach (var handler in Delegate.EnumerateInvocationList(handlers))
        {
            try
            {
                handler();
            }
            catch (Exception exception)
            {
                Report(exception, handler, speaker);
            }
        }
    }

    private static void Report(Exception exception, Delegate handler, string speaker) =>
        Log.Exception(exception, $"[{speaker}] {handler.Method.DeclaringType?.Name}.{handler.Method.Name} failed");
}
