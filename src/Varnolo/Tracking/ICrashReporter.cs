using Varnolo.Core.Services;

namespace Varnolo.Tracking;

/// <summary>Keeps what helps to understand a crash. Keys and ids only with the player's consent.</summary>
public interface ICrashReporter : IService
{
    /// <summary>Where the reports lie, or null when none are kept.</summary>
    string? Folder { get; }

    /// <summary>Describes the game from now on, in every report.</summary>
    void SetCustomKey(string key, string value);

    void SetUserId(string userId);

    /// <summary>Leaves a breadcrumb: the next reports tell the last of them. Warnings and errors of the log are left by themselves.</summary>
    void Log(string message);

    /// <summary>Reports a failure that the game has survived.</summary>
    void LogException(Exception exception);
}
