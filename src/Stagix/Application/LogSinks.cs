namespace Stagix;

/// <summary>Prints log lines; warnings and errors go to the error stream.</summary>
public sealed class ConsoleSink : ILogSink
{
    public void Write(LogLevel level, string message, Exception? exception) =>
        (level == LogLevel.Info ? Console.Out : Console.Error).WriteLine(exception == null ? message : $"{message}: {exception}");
}

/// <summary>Writes log lines to a file; a full one makes room and the one before it is kept.</summary>
public sealed class FileSink : ILogSink, IDisposable
{
    private readonly Lock _lock = new();
    private readonly string _path;
    private readonly long _mostBytes;
    private StreamWriter? _file;

    public FileSink(string path, long mostBytes = 2 << 20)
    {
        (_path, _mostBytes) = (path, mostBytes);
        Open();
    }

    public void Write(LogLevel level, string message, Exception? exception)
    {
        lock (_lock)
        {
            if (_file == null) return;
            try
            {
                _file.WriteLine($"{DateTime.UtcNow:yyyy-MM-ddTHH:mm:ss.fff} {level,-7} {message}{(exception == null ? "" : $": {exception}")}");
                if (_file.BaseStream.Length > _mostBytes) Open();
            }
            catch (IOException failure)
            {
                GiveUp(failure);
            }
        }
    }

    public void Dispose()
    {
        lock (_lock) Close();
    }

    private void Open()
    {
        Close();
        try
        {
            if (File.Exists(_path) && new FileInfo(_path).Length > _mostBytes) File.Move(_path, _path + ".old", overwrite: true);
            _file = new(_path, append: true) { AutoFlush = true };
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            GiveUp(failure);
        }
    }

    // A full disk must not stop the game; the console still has the lines.
    private void GiveUp(Exception failure)
    {
        Close();
        Log.Warning($"[FileSink] The log file cannot be written: {failure.Message}");
    }

    private void Close()
    {
        var file = _file;
        _file = null;
        try
        {
            file?.Dispose();
        }
        catch (IOException)
        {
            // Its last line is lost with the disk.
        }
    }
}
