namespace Stagix;

/// <summary>Tells everybody who listens to an event. A handler that fails is logged and stops no other.</summary>
public static class Handlers
{
    /// <param name="speaker">The class whose event it is.</param>
    public static void Tell<T>(this Action<T>? handlers, T argument, string speaker)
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

    public static void Tell(this Action? handlers, string speaker)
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
