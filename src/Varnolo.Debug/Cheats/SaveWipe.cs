using Stagix;
using Varnolo.App;
using Varnolo.Debug.Overlay;
using Varnolo.Save;

namespace Varnolo.Debug.Cheats;

/// <summary>Forgets all that is saved. The files go when nobody holds their contents any more, else the next save would bring them back.</summary>
internal static class SaveWipe
{
    /// <summary>What a folder of this game always has while the game runs.</summary>
    private static readonly string[] Marks = ["preferences.json", "in-use"];

    /// <summary>What the program itself holds open, and what testers have written.</summary>
    private static readonly string[] Kept = ["in-use", "log.txt", "logs", "visits"];

    public static async void Run()
    {
        if (GameServices.Find<IGameStateService>() is { } saves) await saves.SaveImmediate();
        var stage = Stage.Current;
        stage.Scenes.FindFirst<Game>()?.Restart(() =>
        {
            stage.Prefs.DeleteAll();
            stage.Prefs.Save();
            Log.Info("Stageprefs have been cleared.");
            if (stage.DataFolder is not { } folder) return;
            Clear(folder);
        });
    }

    internal static void Clear(string folder)
    {
        if (!Array.Exists(Marks, mark => File.Exists(Path.Combine(folder, mark))))
        {
            Log.Error($"[SaveWipe] {folder} is no folder of this game; nothing was deleted");
            return;
        }
        foreach (var entry in new DirectoryInfo(folder).EnumerateFileSystemInfos())
        {
            if (Kept.Contains(entry.Name)) continue;
            try
            {
                // A link goes; what it points to belongs to somebody else.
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
