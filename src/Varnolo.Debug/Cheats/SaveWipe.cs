using Stagix;
using Varnolo.App;
using Varnolo.Debug.Overlay;
using Varnolo.Save;

namespace Varnolo.Debug.Cheats;

/// <summary>Deletes all saved data while the game restarts. If it were still running, the next save would restore the data.</summary>
internal static class SaveWipe
{
    /// <summary>Files that identify a data folder of this game. At least one always exists while the game is running.</summary>
    private static readonly string[] MarkerFiles = ["preferences.json", "in-use"];

    /// <summary>Files and folders that survive a wipe: those that the program keeps open, and the recorded sessions.</summary>
    private static readonly string[] KeptFiles = ["in-use", "log.txt", "logs", "visits"];

    public static async void Run()
    {
        if (GameServices.Find<IGameStateService>() is { } saves) await saves.SaveImmediate();
        var stage = Stage.Current;
        stage.Scenes.FindFirst<Game>()?.Restart(() =>
        {
            stage.Prefs.DeleteAll();
            stage.Prefs.Save();
            Log.Info("Stageprefs have been cleared.");
            if (stage.DataFolder is { } folder) Clear(folder);
        });
    }

    internal static void Clear(string folder)
    {
        if (!Array.Exists(MarkerFiles, mark => File.Exists(Path.Combine(folder, mark))))
        {
            Log.Error($"[SaveWipe] {folder} is not a data folder of this game; nothing was deleted");
            return;
        }
        foreach (var entry in new DirectoryInfo(folder).EnumerateFileSystemInfos())
        {
            if (KeptFiles.Contains(entry.Name)) continue;
            try
            {
                // Delete a symbolic link but not its target, which doesn't belong to the game.
                if (entry is DirectoryInfo { LinkTarget: null } inner) inner.Delete(recursive: true);
                else entry.Delete();
            }
            catch (Exception failure) when (failure is IOException or UnauthorizedAccessException)
            {
                Log.Error($"Failed to delete persistent data directory: {failure.Message}");
            }
        }
        Log.Info($"Persistent data directory deleted: {folder}");
    }
}
