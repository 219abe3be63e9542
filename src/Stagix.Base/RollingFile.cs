namespace Stagix;

/// <summary>A file that only grows, up to a size: then it makes room, and the one before it is kept as ".old". Any thread may write.</summary>
public sealed class RollingFile : IDisposable
{
    private readonly Lock _lock = new();
    private readonly string _path;
    private readonly long _mostBytes;
    private StreamWriter? _file;

    public RollingFile(string path, long mostBytes)
    {
        _path = path;
        _mostBytes = mostBytes;
        Open();
    }

    public void WriteLine(string line)
    {
        lock (_lock)
        {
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

    // A full disk must not stop the game.
    private void GiveUp(Exception failure)
    {
        Close();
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
            // Its last line is lost with the disk.
        }
    }
}
