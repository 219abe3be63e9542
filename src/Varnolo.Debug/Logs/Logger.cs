using System.Collections.Concurrent;
using System.Globalization;
using System.Text;
using Stagix;

namespace Varnolo.Debug.Logs;

/// <summary>The types of log entries. Stored logs contain these numbers.</summary>
internal enum LogType { Error = 0, Assert = 1, Warning = 2, Log = 3, Exception = 4 }

internal delegate void LogAction(string message, LogType type);

/// <summary>
/// Records the log while testers play. Entries from any thread are written to the day's file immediately, so that the last
/// one before a crash isn't lost. The history, counters and events are updated on the main thread.
/// </summary>
internal sealed class Logger : Stagelet, ILogSink
{
    public const int MaxHistoryLength = 512;

    /// <summary>The maximum number of tabs before an entry's message.</summary>
    internal const int MaxIndentation = 16;

    private const int DaysToKeep = 6;
    private const string Separator = "/////////////////////////////////////////////////////////////////////////////";

    /// <summary>Messages that can appear in every frame. They are only logged once a minute.</summary>
    private static readonly string[] FrequentMessages = ["Skipped frame because GfxDevice is in invalid state (device lost)"];
    private static readonly TimeSpan FrequentMessageInterval = TimeSpan.FromMinutes(1);

    /// <summary>The names of the log types, padded to the same length.</summary>
    private static readonly string[] TypeColumn = [.. Enum.GetNames<LogType>().Select(static name => $"{name,-8}")];

    private readonly ConcurrentQueue<(string Line, LogType Type)> _newEntries = new();

    /// <summary>When each of the <see cref="FrequentMessages"/> was last logged, in milliseconds.</summary>
    private readonly Dictionary<string, long> _lastTimes = [];
    private readonly Queue<string> _history = new();
    private readonly Lock _lock = new();
    private Clock _clock = null!;
    private string? _folderPath;
    private string _appName = "";
    private FileStream? _file;
    private DateTime _lastDate;

    /// <summary>The most recently started logger.</summary>
    public static Logger? GLogger { get; private set; }

    /// <summary>Raised on the main thread for every recorded entry.</summary>
    public event LogAction? OnAddToHistory;

    /// <summary>Raised on the main thread for every error and exception.</summary>
    public static event Action? OnError;

    /// <summary>If false, warnings are counted but not recorded.</summary>
    public bool LogWarnings { get; set; } = true;

    public string Filename { get; private set; } = "log.txt";
    public int HistoryLength => _history.Count;
    public int NumMessages { get; private set; }
    public int NumWarnings { get; private set; }
    public int NumErrors { get; private set; }

    /// <summary>The number of tabs before the message of each new entry. Tools can change it to group entries.</summary>
    internal int Indentation { get; set; }

    /// <summary>Deletes this logger's files that are at least <see cref="DaysToKeep"/> days old, and no other files.</summary>
    public static void DeleteOldLogs(string folder)
    {
        foreach (var path in Directory.EnumerateFiles(folder, "log-*.txt"))
        {
            try
            {
                if ((DateTime.UtcNow - File.GetLastWriteTimeUtc(path)).Days >= DaysToKeep) File.Delete(path);
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Exception(failure, "[Logger] Could not delete an old log");
            }
        }
    }

    /// <summary>Continues the log in a file with this name.</summary>
    public void SetAppName(string name)
    {
        lock (_lock)
        {
            _appName = string.Concat(name.Split(Path.GetInvalidFileNameChars()));
            OpenFile();
        }
    }

    /// <summary>Returns an entry of the history. Index 0 is the oldest.</summary>
    public string GetHistoryItem(int index) => _history.ElementAt(index);

    void ILogSink.Write(LogLevel level, string message, Exception? exception)
    {
        var type = level switch
        {
            LogLevel.Info => LogType.Log,
            LogLevel.Warning => LogType.Warning,
            _ => exception == null ? LogType.Error : LogType.Exception,
        };
        if (FrequentMessages.Contains(message) && !TryBeginInterval(message)) return;
        SendLocalFile(message, $"{exception}", type);
    }

    protected override void Awake()
    {
        _clock = Stage.Clock;
        if (Stage.DataFolder is { } data)
        {
            _folderPath = Path.Combine(data, "logs");
            try
            {
                Directory.CreateDirectory(_folderPath);
                DeleteOldLogs(_folderPath);
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Exception(failure, $"Unable to create log folder {_folderPath}");
                _folderPath = null;
            }
        }
        GLogger = this;
        Own(Log.AddSink(this));
        Log.Info($"application started {Separator}");
    }

    protected override void Update()
    {
        while (_newEntries.TryDequeue(out var entry)) AddToHistory(entry.Line, entry.Type);
    }

    protected override void OnQuit() => Log.Info($"application shutdown {Separator}");

    protected override void OnDestroy() => CloseFile();

    /// <summary>Closes the day's file. The next entry opens it again.</summary>
    private void CloseFile()
    {
        lock (_lock)
        {
            var file = _file;
            _file = null;
            _lastDate = default;
            try
            {
                file?.Dispose();
            }
            catch (IOException)
            {
                // The disk failed, so the last entries are lost.
            }
        }
    }

    /// <summary>Returns whether a frequent message can be logged again. If so, the next interval begins.</summary>
    private bool TryBeginInterval(string message)
    {
        lock (_lock)
        {
            var now = Environment.TickCount64;
            if (_lastTimes.TryGetValue(message, out var lastTime) && now - lastTime < FrequentMessageInterval.TotalMilliseconds) return false;
            _lastTimes[message] = now;
            return true;
        }
    }

    /// <summary>Writes an entry to the day's file and adds it to the history.</summary>
    internal void SendLocalFile(string message, string stackTrace, LogType type)
    {
        var tabs = new string('\t', Math.Clamp(Indentation, 0, MaxIndentation));
        var time = DateTime.Now.ToString("H:mm:ss", CultureInfo.InvariantCulture);
        var details = type == LogType.Log ? "" : $"\t\t{stackTrace}";
        var line = $"{TypeColumn[(int)type]}{time}>{_clock.Frame}\t{tabs}{message}{details}{Environment.NewLine}";
        _newEntries.Enqueue((line, type));
        if (type == LogType.Warning && !LogWarnings) return;
        lock (_lock)
        {
            if (_lastDate != DateTime.Today) OpenFile();
            try
            {
                _file?.Write(Encoding.Unicode.GetBytes(line));
                _file?.Flush();
            }
            catch (IOException)
            {
                // Ignore a full disk. The game goes on, and the entry is still in the in-memory history.
            }
        }
    }

    private void OpenFile()
    {
        CloseFile();
        // Set the date first, because a failure is logged, which would call this method again. There is only one attempt a day.
        _lastDate = DateTime.Today;
        if (_folderPath == null) return;
        var date = _lastDate.ToString("yyyy-MM-dd", CultureInfo.InvariantCulture);
        Filename = Path.Combine(_folderPath, _appName == "" ? $"log-{date}.txt" : $"log-{_appName}-{date}.txt");
        try
        {
            _file = new(Filename, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete);
        }
        catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
        {
            Log.Exception(failure, "[Logger] Could not write today's log");
        }
    }

    private void AddToHistory(string line, LogType type)
    {
        switch (type)
        {
            case LogType.Error or LogType.Exception:
                NumErrors++;
                OnError.Raise(nameof(Logger));
                break;
            case LogType.Warning:
                NumWarnings++;
                if (!LogWarnings) return;
                break;
            case LogType.Log:
                NumMessages++;
                break;
        }
        if (_history.Count == MaxHistoryLength) _history.Dequeue();
        _history.Enqueue(line.ReplaceLineEndings("").Trim());
        OnAddToHistory?.Invoke(line, type);
    }
}
