using Newtonsoft.Json;

namespace Stagix;

/// <summary>
/// A text file that survives crashes and full disks. New text is written to a temporary file, flushed and swapped in atomically, and the previous version is
/// kept as a backup. Reading never changes a file. When a damaged file is replaced, it is kept under a name with ".corrupt-" and the time. Use only one
/// instance for each file.
/// </summary>
/// <param name="isValid">Returns whether a text is complete and undamaged. By default, the file must contain JSON.</param>
/// <param name="mayBeDeleted">Whether players may delete the file to get rid of its content. The backup is then deleted too.</param>
public sealed class GuardedFile(string path, Func<string, bool>? isValid = null, Disk? disk = null, bool mayBeDeleted = false)
{
    /// <summary>The result of the last check of the newest version.</summary>
    private enum LastCheck
    {
        None,

        /// <summary>It was valid when it was read or written. It may have been damaged since.</summary>
        Valid,

        /// <summary>A caller has found it invalid.</summary>
        Rejected,
    }

    private const int Attempts = 3;

    /// <summary>The pause before the second attempt. Each further pause is longer by the same time.</summary>
    private const int RetryMilliseconds = 100;

    private readonly Func<string, bool> _isValid = isValid ?? IsJson;
    private readonly Disk _disk = disk ?? Disk.Local;
    private readonly string _temporaryPath = path + ".tmp";
    private readonly Lock _writeLock = new();

    /// <summary>Prevents reading in the middle of a write.</summary>
    private readonly Lock _fileLock = new();

    /// <summary>The files whose errors have been logged, so that each is logged only once.</summary>
    private readonly HashSet<string> _loggedPaths = [];

    private Task _lastWrite = Task.CompletedTask;
    private volatile LastCheck _lastCheck;

    public string Path { get; } = path;

    public string BackupPath { get; } = path + ".bak";

    /// <summary>Whether anything is stored, readable or not.</summary>
    public bool Exists
    {
        get
        {
            if (_disk.Has(Path)) return true;
            return !IsDeleted && _disk.Has(BackupPath);
        }
    }

    /// <summary>Whether the newest version couldn't be read, usually because another program has locked the file. Its content may be fine.</summary>
    public bool IsUnreadable { get; private set; }

    /// <summary>Whether the player has deleted the file. Its backup doesn't count then.</summary>
    private bool IsDeleted
    {
        get
        {
            if (!mayBeDeleted || _disk.Has(Path)) return false;
            // After a crash during a write, the file may be missing too, but then the temporary file still exists.
            var wasWriteInterrupted = _disk.Has(_temporaryPath);
            return !wasWriteInterrupted;
        }
    }

    /// <summary>Returns the newest version that can be read.</summary>
    public StoredText Read()
    {
        lock (_fileLock)
        {
            var text = _lastCheck == LastCheck.Rejected ? null : TryRead(Path);
            if (text == null) return ReadBackup();
            _lastCheck = LastCheck.Valid;
            return new StoredText(StoredState.Intact, text);
        }
    }

    /// <summary>Returns the text to use instead of the main file: the temporary file if a write was interrupted, otherwise the backup.</summary>
    public StoredText ReadBackup()
    {
        lock (_fileLock)
        {
            if (IsDeleted) return new StoredText(StoredState.Missing, Text: null);
            var text = TryRead(_temporaryPath) ?? TryRead(BackupPath);
            if (text != null) return new StoredText(StoredState.Restored, text);
            return new StoredText(Exists ? StoredState.Damaged : StoredState.Missing, Text: null);
        }
    }

    /// <summary>
    /// Returns the previous version, for callers that find the newest one invalid. The next write keeps the rejected file under another name.
    /// </summary>
    public StoredText RejectNewest()
    {
        _lastCheck = LastCheck.Rejected;
        return ReadBackup();
    }

    /// <summary>Writes the text and returns once it is on the disk. If that fails, throws and keeps the old text.</summary>
    public void Write(string text)
    {
        // Write on this thread, so that the caller doesn't have to wait for a worker thread as well.
        lock (_writeLock)
        {
            _lastWrite.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
            lock (_fileLock) WriteNow(text);
        }
    }

    /// <summary>Writes on a worker thread. Texts are written in the order of the calls.</summary>
    public Task WriteAsync(string text)
    {
        lock (_writeLock)
        {
            _lastWrite = WriteAfter(_lastWrite);
            return _lastWrite;
        }

        async Task WriteAfter(Task previousWrite)
        {
            await previousWrite.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ForceYielding);
            lock (_fileLock) WriteNow(text);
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
            // At the end of a complete text, the reader is outside the object or array again. It throws if anything follows.
            var isComplete = false;
            while (reader.Read()) isComplete = reader.Depth == 0;
            return isComplete;
        }
        catch (JsonException)
        {
            return false;
        }
    }

    private void WriteNow(string text)
    {
        if (!_isValid(text)) throw new InvalidDataException($"[GuardedFile] Invalid text for {Name(Path)}");
        // A player who deletes the file doesn't want its backup either.
        if (IsDeleted) DeleteIfPossible(BackupPath);
        WriteTemporaryFile(text);
        SetAsideIfDamaged();
        // This turns the old file into the backup.
        Retry(() => _disk.Swap(_temporaryPath, Path, BackupPath));
        _lastCheck = LastCheck.Valid;
        IsUnreadable = false;
        _loggedPaths.Clear();
    }

    /// <summary>Writes the text to the temporary file and checks that it has arrived on the disk.</summary>
    private void WriteTemporaryFile(string text)
    {
        try
        {
            _disk.Write(_temporaryPath, text);
            if (Retry(() => _disk.Read(_temporaryPath)) != text) throw new IOException($"{Name(_temporaryPath)} does not contain what was written");
        }
        catch (IOException)
        {
            DeleteIfPossible(_temporaryPath);
            throw;
        }
    }

    /// <summary>Renames a damaged file. Otherwise it would replace the backup, which may be the last good version.</summary>
    private void SetAsideIfDamaged()
    {
        if (!_disk.Has(Path) || !IsDamaged()) return;
        _disk.SetAside(Path);
        Log.Info($"[GuardedFile] Kept the damaged {Name(Path)} under another name");
    }

    private bool IsDamaged() => _lastCheck switch
    {
        LastCheck.Rejected => true,
        LastCheck.Valid => HasBeenDamagedSince(),
        // The file hasn't been checked yet. If it can't be read now, it may be damaged.
        _ => TryRead(Path) == null,
    };

    /// <summary>Whether a file that used to be valid isn't any more. If another program has only locked it, its content is still the same.</summary>
    private bool HasBeenDamagedSince()
    {
        try
        {
            return !_isValid(_disk.Read(Path));
        }
        catch (Exception exception) when (IsAccessError(exception))
        {
            return false;
        }
    }

    /// <summary>Deletes a file that isn't needed any more, which also frees space on a full disk.</summary>
    private void DeleteIfPossible(string path)
    {
        try
        {
            _disk.Delete(path);
        }
        catch (IOException)
        {
            // Ignore this: the next write replaces the file.
        }
    }

    /// <summary>Returns the text of a file, or null if the file is missing, damaged or unreadable. Logs each problem once.</summary>
    private string? TryRead(string path)
    {
        if (!_disk.Has(path)) return null;
        try
        {
            var text = Retry(() => _disk.Read(path));
            if (_isValid(text)) return text;
            if (_loggedPaths.Add(path)) Log.Warning($"[GuardedFile] {Name(path)} is damaged");
        }
        catch (Exception exception) when (IsAccessError(exception))
        {
            IsUnreadable |= path == Path;
            if (_loggedPaths.Add(path)) Log.Error($"[GuardedFile] Could not read {Name(path)}: {exception.Message}");
        }
        return null;
    }

    /// <summary>Retries a step, because other programs, such as virus scanners, may lock a file for a moment.</summary>
    private static T Retry<T>(Func<T> step)
    {
        for (var attempt = 1; ; attempt++)
        {
            try
            {
                return step();
            }
            catch (Exception exception) when (attempt < Attempts && IsAccessError(exception))
            {
                Thread.Sleep(RetryMilliseconds * attempt);
            }
        }
    }

    private static void Retry(Action step) => Retry<object?>(() =>
    {
        step();
        return null;
    });

    private static bool IsAccessError(Exception exception) => exception is IOException or UnauthorizedAccessException;

    private static string Name(string path) => System.IO.Path.GetFileName(path);
}

public enum StoredState
{
    /// <summary>Nothing is stored, or the player has deleted the file.</summary>
    Missing,

    /// <summary>The newest version.</summary>
    Intact,

    /// <summary>The backup or the text of an interrupted write, because the file itself is missing, damaged or unreadable.</summary>
    Restored,

    /// <summary>Something is stored, but no version can be read.</summary>
    Damaged,
}

/// <summary>The result of reading a stored file. The text is null if none could be read.</summary>
public readonly record struct StoredText(StoredState State, string? Text);
