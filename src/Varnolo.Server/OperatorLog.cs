using System.Collections.Concurrent;
using LogLevel = Stagix.LogLevel;

namespace Varnolo.Server;

/// <summary>Prints warnings and errors for the operator. Their number is limited, so that attackers can't fill the disk with them.</summary>
sealed class OperatorLog : Stagix.ILogSink
{
    private const int MaxLineLength = 300, MaxQueuedLines = 100;

    /// <summary>Each class has its own limit, so that errors provoked in one can't hide those of another.</summary>
    private readonly RateLimit _lineLimit = new("lines", 50, TimeSpan.FromHours(1));

    private readonly BlockingCollection<string> _queue = new(MaxQueuedLines);

    public OperatorLog()
    {
        // Load the time zone now. If that fails later because the process has too many open files, the time zone stays UTC.
        _ = TimeZoneInfo.Local;
        new Thread(PrintLines) { IsBackground = true, Name = "Log" }.Start();
    }

    public void Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Info) return;
        // Most messages begin with the name of their class in square brackets.
        var className = message[0] == '[' ? message.Split(']')[0] : "";
        if (!_lineLimit.TryUse(className, 1)) return;
        // Replace line breaks. Some of the text may come from clients, which could use them to fake other lines.
        var text = exception == null ? message : $"{message}: {exception.Message}";
        var characters = text.Take(MaxLineLength).Select(static character => char.IsControl(character) ? ' ' : character);
        _queue.TryAdd($"{DateTime.Now:yyyy-MM-dd HH:mm:ss} {string.Concat(characters)}");
    }

    /// <summary>
    /// Prints the queued lines on a separate thread. A console window blocks while text in it is selected, and players must not wait for that.
    /// </summary>
    private void PrintLines()
    {
        foreach (var line in _queue.GetConsumingEnumerable())
        {
            try
            {
                Console.Error.WriteLine(line);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                // The disk is full, the window has been closed, or there never was one.
            }
        }
    }
}
