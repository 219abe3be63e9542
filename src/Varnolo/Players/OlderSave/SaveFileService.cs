using Stagix;
using Varnolo.Core.Services;
using Varnolo.Online;
using Varnolo.Tracking;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Reads and writes "gamestate.json", the file with the older game state. Initialising the
/// service returns the file's text in the latest format, or null if there is no file.
/// </summary>
internal sealed partial class SaveFileService(string folder, Disk? disk = null) : ValueInitializationService<string?>
{
    public const string FileName = "gamestate.json";

    private readonly GuardedFile _file = new(Path.Combine(folder, FileName), disk: disk);

    [Injected] private partial SaveConverterService SaveConverterService { get; }
    [Injected] private partial NewPlayer? NewPlayer { get; }
    [Injected] private partial ExceptionsStore? ExceptionsStore { get; }

    public async Task SaveAsync(string text)
    {
        try
        {
            await _file.WriteAsync(text);
            NewPlayer?.MarkUserAsReturning();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "[SaveFileService] CRITICAL: Could not write the game state; keeping the previous one");
        }
    }

    /// <summary>Rejects the file's text because it can't be used. Returns the previous text, or null. The unusable file is kept under another name.</summary>
    public string? RejectNewest()
    {
        var previous = _file.RejectNewest();
        return previous.Text == null ? null : SaveConverterService.Convert(previous.Text);
    }

    protected override async Task<string?> OnInitializationStep()
    {
        await SaveConverterService.Initialize();
        var stored = await Task.Run(_file.Read);
        switch (stored.State)
        {
            case StoredState.Intact:
                Log.Info("[SaveFileService] Successfully loaded save file");
                break;
            case StoredState.Restored:
                Report("Main save file is corrupted or missing, restored from backup");
                break;
            case StoredState.Damaged:
                Report("Both main save and backup files are corrupted");
                break;
            default:
                Log.Info("[SaveFileService] No save files found");
                break;
        }
        // If the file was converted but couldn't be written, it still contains the text in the older format.
        return SaveConverterService.Unwritten ?? stored.Text;
    }

    private void Report(string damage)
    {
        if (ExceptionsStore == null) Log.Error($"[SaveFileService] {damage}");
        else
            ExceptionsStore.StoreException(
                new InvalidDataException(damage), "LegacyInvalidJson", "Invalid JSON structure in legacy save file during loader phase");
    }
}
