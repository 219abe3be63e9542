using Newtonsoft.Json;

namespace Stagix;

/// <summary>
/// A stored text that survives crashes and full disks. A new text is written to a temporary file, flushed and swapped in
/// atomically, and the previous one is kept as a backup. Reading changes nothing. Once a new text replaces a damaged
/// file, that file is kept as ".corrupt-" and the time. Use only one instance for each file.
/// </summary>
/// <param name="isSound">Returns whether a text is complete and undamaged. By default the file contains JSON.</param>
/// <param name="mayBeDeleted">Whether players may delete the file to get rid of its content. The backup is then deleted too.</param>
public sealed class GuardedFile(string path, Func<string, bool>? isSound = null, Disk? disk = null, bool mayBeDeleted = false)
{
    private const int Attempts = 3;

    private readonly Func<string, bool> _isSound = isSound ?? IsJson;
    private readonly Disk _disk = disk ?? Disk.Local;
    private readonly string _fresh = path + ".tmp";
    private readonly Lock _lock = new();

    /// <summary>Prevents reading in the middle of a write.</summary>
    private readonly Lock _access = new();

    /// <summary>The files whose errors have been logged. Each is logged only once.</summary>
    private readonly HashSet<string> _told = [];

    private Task _lastWrite = Task.CompletedTask;
    private volatile bool _isKnownSound;
    private volatile bool _isRefused;

    public string Path { get; } = path;

    public string BackupPath { get; } = path + ".bak";

    /// <summary>Whether anything is stored, readable or not.</summary>
    public bool Exists => _disk.Has(Path) || !IsDeleted && _disk.Has(BackupPath);

    /// <summary>Whether another program has kept the newest text from being read. The text itself may be fine.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>
    /// Whether the player has deleted the file. It may be missing after a crash too, but then the temporary file
    /// that was to replace it exists.
    /// </summary>
    private bool IsDeleted => mayBeDeleted && !_disk.Has(Path) && !_disk.Has(_fresh);

    /// <summary>Returns the newest text that can be read.</summary>
    public StoredText Read()
    {
        lock (_access)
        {
            if (_isRefused || TryRead(Path) is not { } text) return ReadBackup();
            _isKnownSound = true;
            return new(StoredState.Intact, text);
        }
    }

    /// <summary>Returns the text before the newest one. A text that was written but never swapped in is newer than the backup.</summary>
    public StoredText ReadBackup()
    {
        lock (_access) return !IsDeleted && (TryRead(_fresh) ?? TryRead(BackupPath)) is { } text
            ? new(StoredState.Restored, text)
            : new(Exists ? StoredState.Damaged : StoredState.Missing, null);
    }

    /// <summary>
    /// Returns the previous text, for callers that find the newest one invalid after all. The next write keeps the
    /// rejected file under another name.
    /// </summary>
    public StoredText Refuse()
    {
        _isRefused = true;
        _isKnownSound = false;
        return ReadBackup();
    }

    /// <summary>Returns when the text is safely stored. Throws if that fails, and the old text is then still there.</summary>
    public void Write(string text)
    {
        // Writes on this thread, so that the caller doesn't have to wait for a worker thread as well.
        lock (_lock)
        {
            _lastWrite.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
            lock (_access) WriteNow(text);
        }
    }

    /// <summary>Writes on a worker thread. Texts are written in the order of the calls.</summary>
    public Task WriteAsync(string text)
    {
        lock (_lock) return _lastWrite = WriteAfter(_lastWrite);

        async Task WriteAfter(Task before)
        {
            await before.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ForceYielding);
            lock (_access) WriteNow(text);
        }
    }

    /// <summary>Whether the text is a single complete JSON object or array, with nothing after it.</summary>
    public static bool IsJson(string? text)
    {
        if (string.IsNullOrWhiteSpace(text)) return false;
        using var reader = new JsonTextReader(new StringReader(text)) { DateParseHandling = DateParseHandling.None };
        try
        {
            if (!reader.Read() || reader.TokenType is not (JsonToken.StartObject or JsonToken.StartArray)) return false;
            var isClosed = false;
            while (reader.Read()) isClosed = reader.Depth == 0;
            return isClosed;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    private void WriteNow(string text)
    {
        if (!_isSound(text)) throw new InvalidDataException($"[GuardedFile] Invalid text for {Name(Path)}");
        if (IsDeleted) Clear(BackupPath);
        try
        {
            _disk.Write(_fresh, text);
            if (_disk.Read(_fresh) != text) throw new IOException($"{Name(_fresh)} does not contain what was written");
        }
        catch (IOException)
        {
            Clear(_fresh);
            throw;
        }
        KeepDamaged();
        Insist(() =>
        {
            _disk.Swap(_fresh, Path, BackupPath);
            return true;
        });
        _isKnownSound = true;
        _isRefused = false;
        IsHeld = false;
        _told.Clear();
    }

    /// <summary>Renames a damaged file. It must not replace the backup, which may be the last good one.</summary>
    private void KeepDamaged()
    {
        if (_isKnownSound || !_disk.Has(Path) || !_isRefused && TryRead(Path) != null) return;
        _disk.SetAside(Path);
        Log.Info($"[GuardedFile] The damaged {Name(Path)} was kept aside");
    }

    /// <summary>Deletes a file that isn't needed any more, which also frees space on a full disk.</summary>
    private void Clear(string path)
    {
        try
        {
            _disk.Delete(path);
        }
        catch (IOException)
        {
            // The next write replaces it.
        }
    }

    private string? TryRead(string path)
    {
        if (!_disk.Has(path)) return null;
        try
        {
            var text = Insist(() => _disk.Read(path));
            if (_isSound(text)) return text;
            if (_told.Add(path)) Log.Warning($"[GuardedFile] {Name(path)} is damaged");
        }
        catch (Exception exception) when (IsRefusal(exception))
        {
            IsHeld |= path == Path;
            if (_told.Add(path)) Log.Error($"[GuardedFile] Could not read {Name(path)}: {exception.Message}");
        }
        return null;
    }

    /// <summary>Retries a step, because other programs, such as virus scanners, may lock a file for a moment.</summary>
    private static T Insist<T>(Func<T> step)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                return step();
            }
            catch (Exception exception) when (attempt < Attempts && IsRefusal(exception))
            {
                Thread.Sleep(100 * attempt);
            }
        }
    }

    private static bool IsRefusal(Exception exception) => exception is IOException or UnauthorizedAccessException;

    private static string Name(string path) => System.IO.Path.GetFileName(path);
}

public enum StoredState
{
    /// <summary>Nothing was ever stored.</summary>
    Missing,

    /// <summary>The newest text.</summary>
    Intact,

    /// <summary>An older text, since the newest is missing or damaged.</summary>
    Restored,

    /// <summary>Something is stored, but none of it can be read.</summary>
    Damaged,
}

/// <summary>The result of reading a stored file. The text is null if none could be read.</summary>
public readonly record struct StoredText(StoredState State, string? Text);
