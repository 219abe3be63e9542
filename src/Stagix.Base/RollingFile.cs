namespace Stagix;

/// <summary>
/// A file that lines are appended to. When it is full, it is renamed to ".old" and a new one is started. If a line can't be written, for example because the
/// disk is full, it is lost and writing resumes later. Thread-safe.
/// </summary>
public sealed class RollingFile : IDisposable
{
    private const long RetryMilliseconds = 60_000;

    private readonly Lock _lock = new();
    private readonly string _path;
    private readonly long _maxBytes;
    private StreamWriter? _file;

    /// <summary>The earliest time to open the file again after a failure, in the system's milliseconds.</summary>
    private long _retryAt;
    private bool _isDisposed;

    public RollingFile(string path, long maxBytes)
    {
        _path = path;
        _maxBytes = maxBytes;
        Open();
    }

    /// <summary>Whether the file is open. It is closed for a while after a line couldn't be written.</summary>
    public bool IsOpen
    {
        get { lock (_lock) return _file != null; }
    }

    public void WriteLine(string line)
    {
        lock (_lock)
        {
            var mayRetry = !_isDisposed && Environment.TickCount64 >= _retryAt;
            if (_file == null && mayRetry) Open();
            if (_file == null) return;
            try
            {
                _file.WriteLine(line);
                if (_file.BaseStream.Length > _maxBytes) Open();
            }
            catch (IOException failure)
            {
                PauseWriting(failure);
            }
        }
    }

    public void Dispose()
    {
        lock (_lock)
        {
            _isDisposed = true;
            Close();
        }
    }

    /// <summary>Opens the file, or a new one if it is full.</summary>
    private void Open()
    {
        Close();
        try
        {
            if (File.Exists(_path) && new FileInfo(_path).Length > _maxBytes) File.Move(_path, _path + ".old", overwrite: true);
            _file = new(_path, append: true) { AutoFlush = true };
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            PauseWriting(failure);
        }
    }

    /// <summary>Stops writing for a while. A full disk must not stop the game.</summary>
    private void PauseWriting(Exception failure)
    {
        Close();
        _retryAt = Environment.TickCount64 + RetryMilliseconds;
        Log.Warning($"[RollingFile] Could not write {Path.GetFileName(_path)}: {failure.Message}");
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
            // Ignore this. Only the last line is lost.
        }
    }
}
