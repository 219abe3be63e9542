using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Stores information for analysing crashes. Keys and ids are only stored with the player's consent.</summary>
public interface ICrashReporter : IService
{
    /// <summary>The folder with the reports. Null if none are stored.</summary>
    string? Folder { get; }

    /// <summary>Sets a value that is added to every report from now on.</summary>
    void SetCustomKey(string key, string value);

    void SetUserId(string userId);

    /// <summary>
    /// Adds a breadcrumb. Reports contain the most recent ones. Warnings and errors from the log are added automatically.
    /// </summary>
    void Log(string message);

    /// <summary>Reports an error that the game has recovered from.</summary>
    void LogException(Exception exception);
}
