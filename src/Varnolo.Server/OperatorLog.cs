using LogLevel = Stagix.LogLevel;

namespace Varnolo.Server;

/// <summary>Tells whoever looks after the server what goes wrong, but never so much that strangers could fill his disk with it.</summary>
sealed class OperatorLog : Stagix.ILogSink
{
    private const int LongestLine = 300;

    private readonly Allowance _lines = new("lines", 200, TimeSpan.FromHours(1));

    public void Write(LogLevel level, string message, Exception? exception)
    {
        if (level == LogLevel.Info || !_lines.TryUse("", 1)) return;
        // Some of it was written by strangers.
        var letters = $"{message}{(exception == null ? "" : $": {exception.Message}")}".Take(LongestLine).Select(static letter => char.IsControl(letter) ? ' ' : letter);
        Console.Error.WriteLine($"{DateTime.Now:yyyy-MM-dd HH:mm:ss} {string.Concat(letters)}");
    }
}
