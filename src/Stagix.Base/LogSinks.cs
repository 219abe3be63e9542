namespace Stagix;

/// <summary>Prints log lines; warnings and errors go to the error stream.</summary>
public sealed class ConsoleSink : ILogSink
{
    public void Write(LogLevel level, string message, Exception? exception)
    {
        var stream = level == LogLevel.Info ? Console.Out : Console.Error;
        stream.WriteLine(exception == null ? message : $"{message}: {exception}");
    }
}

/// <summary>Writes log lines to a file. When the file is full, a new one is started and the old one is kept.</summary>
public sealed class FileSink(string path, long maxBytes = 2 << 20) : ILogSink, IDisposable
{
    private readonly RollingFile _file = new(path, maxBytes);

    public string Path { get; } = path;

    /// <summary>Whether the last line could be written.</summary>
    public bool IsOpen => _file.IsOpen;

    public void Write(LogLevel level, string message, Exception? exception)
    {
        var details = exception == null ? "" : $": {exception}";
        _file.WriteLine($"{DateTime.UtcNow:yyyy-MM-ddTHH:mm:ss.fff} {level,-7} {message}{details}");
    }

    public void Dispose() => _file.Dispose();
}
