using System.Diagnostics;
using Stagix;

namespace Varnolo.Desktop;

enum Reservation
{
    Done,

    /// <summary>The game is already running, and its window is now in front.</summary>
    OtherGameActivated,

    /// <summary>The game is already running, but doesn't respond.</summary>
    OtherGameSilent,

    /// <summary>Another program has locked the saves.</summary>
    FilesLocked,
}

/// <summary>
/// The folder in which the game stores its files and its log. If nothing can be saved in the player's own folder, this is a temporary copy of it, which is
/// deleted at the end.
/// </summary>
sealed class GameFiles : IDisposable
{
    /// <summary>How long to wait for a game that the player has just closed, which may still be saving, or for a program that has locked the saves.</summary>
    private const double MaxWaitSeconds = 3;

    private const int RetryMilliseconds = 100;

    private readonly string _playerFolder;
    private IDisposable? _claim, _logging;
    private FileSink? _log;

    public GameFiles(string playerFolder)
    {
        _playerFolder = playerFolder;
        SaveProblem = DataFolder.Check(playerFolder);
        Folder = SaveProblem == null ? playerFolder : DataFolder.CreateTemporaryCopy(playerFolder);
    }

    /// <summary>Why the player's folder isn't writable, or null if it is.</summary>
    public string? SaveProblem { get; }

    /// <summary>Null if there isn't even space for a temporary folder. The game then runs without files.</summary>
    public string? Folder { get; }

    /// <summary>The log file, or null if it won't exist after the game. A temporary folder is deleted, and a full disk may prevent logging.</summary>
    public string? LogPath => SaveProblem == null && _log is { IsOpen: true } log ? log.Path : null;

    /// <summary>Reserves the folder for this game. If another game uses it, brings that game's window to the front.</summary>
    public Reservation Reserve()
    {
        if (Folder == null) return Reservation.Done;
        var startTime = Stopwatch.GetTimestamp();
        while (true)
        {
            _claim ??= DataFolder.Claim(Folder);
            if (_claim != null && !DataFolder.HasLockedFiles(Folder)) return Reservation.Done;
            if (_claim == null && SingleInstance.TryActivateOther(Folder)) return Reservation.OtherGameActivated;
            if (Stopwatch.GetElapsedTime(startTime).TotalSeconds > MaxWaitSeconds) break;
            Thread.Sleep(RetryMilliseconds);
        }
        if (_claim == null) return Reservation.OtherGameSilent;
        // Players may start the game again before they close the message about the locked saves.
        _claim.Dispose();
        return Reservation.FilesLocked;
    }

    public void BeginLog()
    {
        if (Folder == null) return;
        _log = new FileSink(Path.Combine(Folder, "log.txt"));
        _logging = Log.AddSink(_log);
    }

    public void Dispose()
    {
        _logging?.Dispose();
        _log?.Dispose();
        _claim?.Dispose();
        // All files in a temporary copy are closed now, so that it can be deleted.
        if (SaveProblem != null && Folder != null) DataFolder.CloseTemporaryCopy(Folder, _playerFolder);
    }
}
