namespace Stagix;

public enum LogLevel { Info, Warning, Error, Crash }

/// <summary>Where log lines go: the console, a file, a test that looks for one.</summary>
public interface ILogSink
{
    void Write(LogLevel level, string message, Exception? exception);
}

/// <summary>The one log. A line begins with the class that speaks, in square brackets.</summary>
public static class Log
{
    /// <summary>A line may repeat what somebody else has sent, and the last ones stay in the memory.</summary>
    private const int LongestLine = 100_000;

    private static ILogSink[] _sinks = [];

    public static void Info(string message) => Write(LogLevel.Info, message, null);

    public static void Warning(string message) => Write(LogLevel.Warning, message, null);

    public static void Error(string message) => Write(LogLevel.Error, message, null);

    public static void Exception(Exception exception, string message) => Write(LogLevel.Error, message, exception);

    /// <summary>Tells what ends the program, while all of it still stands.</summary>
    public static void Crash(Exception exception, string message) => Write(LogLevel.Crash, message, exception);

    /// <summary>Sends every further line to the sink too, until the answer is disposed.</summary>
    public static IDisposable AddSink(ILogSink sink)
    {
        Change(sinks => [.. sinks, sink]);
        return new Subscription(() => Change(sinks => [.. sinks.Where(other => other != sink)]));
    }

    private static void Write(LogLevel level, string message, Exception? exception)
    {
        if (message.Length > LongestLine) message = message[..LongestLine];
        foreach (var sink in _sinks)
        {
            try
            {
                sink.Write(level, message, exception);
            }
            catch (IOException)
            {
                // A full disk or a closed terminal takes no more lines, and must not stop whoever speaks.
            }
        }
    }

    private static void Change(Func<ILogSink[], ILogSink[]> change)
    {
        ILogSink[] before;
        do before = _sinks;
        while (Interlocked.CompareExchange(ref _sinks, change(before), before) != before);
    }
}
