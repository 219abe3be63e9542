namespace Stagix;

/// <summary>
/// A file that lines are appended to. When it is full, it is renamed to ".old" and a new one begins. Lines that a full disk
/// doesn't accept are lost, and writing is retried later. Any thread may write.
/// </summary>
public sealed class RollingFile : IDisposable
{
    private const long PauseAfterFailure = 60_000;

    private readonly Lock _lock = new();
    private readonly string _path;
    private readonly long _mostBytes;
    private StreamWriter? _file;
    private long _openAt;
    private bool _isDisposed;

    public RollingFile(string path, long mostBytes)
    {
        _path = path;
        _mostBytes = mostBytes;
        Open();
    }

    /// <summary>Whether the last line was written.</summary>
    public bool IsOpen
    {
        get { lock (_lock) return _file != null; }
    }

    public void WriteLine(string line)
    {
        lock (_lock)
        {
            if (_file == null && !_isDisposed && Environment.TickCount64 >= _openAt) Open();
            if (_file == null) return;
            try
            {
                _file.WriteLine(line);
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
        lock (_lock)
        {
            _isDisposed = true;
            Close();
        }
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

    // A full disk must not stop the game.
    private void GiveUp(Exception failure)
    {
        Close();
        _openAt = Environment.TickCount64 + PauseAfterFailure;
        Log.Warning($"[RollingFile] {Path.GetFileName(_path)} cannot be written: {failure.Message}");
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
            // The last line can't be written any more.
        }
    }
}
