using System.Collections.Concurrent;
using LogLevel = Stagix.LogLevel;

namespace Varnolo.Server;

/// <summary>Tells the operator what goes wrong, but never so much that attackers could fill the disk with it.</summary>
sealed class OperatorLog : Stagix.ILogSink
{
    private const int LongestLine = 300, MaxWaiting = 100;

    /// <summary>Each class has its own lines, so that errors provoked in one can't hide those of another.</summary>
    private readonly RateLimit _lines = new("lines", 50, TimeSpan.FromHours(1));

    private readonly BlockingCollection<string> _waiting = new(MaxWaiting);

    public OperatorLog()
    {
        // If the process has too many open files when it first needs the time zone, it uses UTC from then on.
        _ = TimeZoneInfo.Local;
        new Thread(Tell) { IsBackground = true, Name = "Log" }.Start();
    }

    public void Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Info || !_lines.TryUse(message[0] == '[' ? message.Split(']')[0] : "", 1)) return;
        // Some of the text may come from strangers.
        var letters = $"{message}{(exception == null ? "" : $": {exception.Message}")}".Take(LongestLine).Select(static letter => char.IsControl(letter) ? ' ' : letter);
        _waiting.TryAdd($"{DateTime.Now:yyyy-MM-dd HH:mm:ss} {string.Concat(letters)}");
    }

    /// <summary>A console window accepts no lines while text in it is selected, and players must not wait for that.</summary>
    private void Tell()
    {
        foreach (var line in _waiting.GetConsumingEnumerable())
        {
            try
            {
                Console.Error.WriteLine(line);
            }
            catch (Exception exception) when (exception is IOException or UnauthorizedAccessException)
            {
                // The disk is full, or the window has been closed, or there never was one.
            }
        }
    }
}
