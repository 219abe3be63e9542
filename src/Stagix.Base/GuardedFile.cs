using Newtonsoft.Json;

namespace Stagix;

/// <summary>
/// A stored text that neither a crash nor a full disk takes away. A new text is written aside, flushed and swapped in
/// at one stroke, and the one before it stays as the backup. Reading changes nothing; a damaged file is kept as
/// ".corrupt-" and the time when the next text takes its place. Give each file one instance.
/// </summary>
/// <param name="isSound">Tells a whole text from a damaged one; without it the file holds JSON.</param>
/// <param name="mayBeDeleted">Whoever deletes the file alone wants to be rid of what it holds, so that the backup goes, too.</param>
public sealed class GuardedFile(string path, Func<string, bool>? isSound = null, Disk? disk = null, bool mayBeDeleted = false)
{
    private const int Attempts = 3;

    private readonly Func<string, bool> _isSound = isSound ?? IsJson;
    private readonly Disk _disk = disk ?? Disk.Local;
    private readonly string _fresh = path + ".tmp";
    private readonly Lock _lock = new();

    /// <summary>Nobody reads in the middle of a write.</summary>
    private readonly Lock _access = new();

    /// <summary>The log hears once of each file in which there is no sense.</summary>
    private readonly HashSet<string> _told = [];

    private Task _lastWrite = Task.CompletedTask;
    private volatile bool _isKnownSound;
    private volatile bool _isRefused;

    public string Path { get; } = path;

    public string BackupPath { get; } = path + ".bak";

    /// <summary>Whether anything is stored, readable or not.</summary>
    public bool Exists => _disk.Has(Path) || !IsDeleted && _disk.Has(BackupPath);

    /// <summary>Another program has kept the newest text from being read, though there may be nothing wrong with it.</summary>
    public bool IsHeld { get; private set; }

    /// <summary>After a crash, too, the file may be missing, but then the text that was to take its place is there.</summary>
    private bool IsDeleted => mayBeDeleted && !_disk.Has(Path) && !_disk.Has(_fresh);

    /// <summary>The newest text that can be read.</summary>
    public StoredText Read()
    {
        lock (_access)
        {
            if (_isRefused || TryRead(Path) is not { } text) return ReadBackup();
            _isKnownSound = true;
            return new(StoredState.Whole, text);
        }
    }

    /// <summary>The text before the newest. One that was written but never swapped in is newer than the backup.</summary>
    public StoredText ReadBackup()
    {
        lock (_access) return !IsDeleted && (TryRead(_fresh) ?? TryRead(BackupPath)) is { } text
            ? new(StoredState.Restored, text)
            : new(Exists ? StoredState.Damaged : StoredState.Nothing, null);
    }

    /// <summary>For whoever finds that the text makes no sense after all: the one before it. The next write keeps the refused file aside.</summary>
    public StoredText Refuse()
    {
        _isRefused = true;
        _isKnownSound = false;
        return ReadBackup();
    }

    /// <summary>Returns when the text is safe, and throws when it is not; then the old one still stands.</summary>
    public void Write(string text)
    {
        // Whoever waits for the disk need not wait for a worker as well.
        lock (_lock)
        {
            _lastWrite.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing).GetAwaiter().GetResult();
            lock (_access) WriteNow(text);
        }
    }

    /// <summary>Writes on a worker. Texts are written in the order in which they were given.</summary>
    public Task WriteAsync(string text)
    {
        lock (_lock) return _lastWrite = WriteAfter(_lastWrite);

        async Task WriteAfter(Task before)
        {
            await before.ConfigureAwait(ConfigureAwaitOptions.SuppressThrowing | ConfigureAwaitOptions.ForceYielding);
            lock (_access) WriteNow(text);
        }
    }

    /// <summary>Whether the text is one whole JSON object or list: nothing cut off, nothing after its end.</summary>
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
        if (!_isSound(text)) throw new InvalidDataException($"[GuardedFile] This is no text for {Name(Path)}");
        if (IsDeleted) Clear(BackupPath);
        try
        {
            _disk.Write(_fresh, text);
            if (_disk.Read(_fresh) != text) throw new IOException($"{Name(_fresh)} does not hold what was written");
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

    /// <summary>A damaged file must not become the backup, which may be the last good one.</summary>
    private void KeepDamaged()
    {
        if (_isKnownSound || !_disk.Has(Path) || !_isRefused && TryRead(Path) != null) return;
        _disk.SetAside(Path);
        Log.Info($"[GuardedFile] The damaged {Name(Path)} was kept aside");
    }

    /// <summary>Also gives a full disk its room back.</summary>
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
            if (_told.Add(path)) Log.Error($"[GuardedFile] {Name(path)} cannot be read: {exception.Message}");
        }
        return null;
    }

    /// <summary>Other programs may hold a file for a moment, as virus scanners do.</summary>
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
    Nothing,

    /// <summary>The newest text.</summary>
    Whole,

    /// <summary>An older text, since the newest is missing or damaged.</summary>
    Restored,

    /// <summary>Something is stored, but nothing of it can be read.</summary>
    Damaged,
}

/// <summary>What a stored file gave, and no text unless it gave one.</summary>
public readonly record struct StoredText(StoredState State, string? Text);
