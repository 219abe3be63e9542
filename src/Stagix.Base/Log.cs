namespace Stagix;

public enum LogLevel { Info, Warning, Error, Crash }

/// <summary>Receives log lines, for example to write them to the console or a file, or to check them in a test.</summary>
public interface ILogSink
{
    void Write(LogLevel level, string message, Exception? exception);
}

/// <summary>The application's log. Each line begins with the name of the class that writes it, in square brackets.</summary>
public static class Log
{
    /// <summary>Limits the memory used: messages may contain text received from others, and the latest ones are kept in memory.</summary>
    private const int MaxMessageLength = 100_000;

    private static ILogSink[] _sinks = [];

    public static void Info(string message) => Write(LogLevel.Info, message, null);

    public static void Warning(string message) => Write(LogLevel.Warning, message, null);

    public static void Error(string message) => Write(LogLevel.Error, message, null);

    public static void Exception(Exception exception, string message) => Write(LogLevel.Error, message, exception);

    /// <summary>Logs the exception that ends the program, before anything is shut down.</summary>
    public static void Crash(Exception exception, string message) => Write(LogLevel.Crash, message, exception);

    /// <summary>Sends all further lines to the sink too, until the returned object is disposed.</summary>
    public static IDisposable AddSink(ILogSink sink)
    {
        Change(sinks => [.. sinks, sink]);
        return new Subscription(() => Change(sinks => [.. sinks.Where(other => other != sink)]));
    }

    private static void Write(LogLevel level, string message, Exception? exception)
    {
        if (message.Length > MaxMessageLength) message = message[..MaxMessageLength];
        foreach (var sink in _sinks)
        {
            try
            {
                sink.Write(level, message, exception);
            }
            catch (IOException)
            {
                // Ignore sinks that fail, for example because the disk is full or the terminal is closed. They must not stop the caller.
            }
        }
    }

    private static void Change(Func<ILogSink[], ILogSink[]> change)
    {
        while (true)
        {
            var before = _sinks;
            var after = change(before);
            // If another thread has changed the sinks in the meantime, try again with those.
            if (Interlocked.CompareExchange(ref _sinks, after, before) == before) return;
        }
    }
}
