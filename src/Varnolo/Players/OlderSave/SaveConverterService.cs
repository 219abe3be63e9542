using System.Globalization;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Players.OlderSave.Converters;
using Varnolo.Tracking;

namespace Varnolo.Players.OlderSave;

/// <summary>
/// Converts the older game state to the latest version of its format before it is used, and keeps a copy of
/// the original file. Errors don't stop the startup: if a converter fails, its changes are discarded.
/// </summary>
internal sealed partial class SaveConverterService(string folder, Disk? disk = null) : BaseService(autoInitialize: false)
{
    private static readonly IConverter[] Converters = [new Converter1(), new Converter2(), new Converter3()];

    private readonly Disk _disk = disk ?? Disk.Local;

    [Injected] private partial ILoadingPhaseTrackingManager LoadingPhaseTracker { get; }
    [Injected] private partial ICrashReporter? CrashReporter { get; }

    /// <summary>The converted text, if it could not be written to the file. The next save writes it.</summary>
    public string? Unwritten { get; private set; }

    /// <summary>Converts the file if it exists and has an older format.</summary>
    public void Convert()
    {
        var file = new GuardedFile(Path.Combine(folder, SaveFileService.FileName), disk: _disk);
        if (file.Read().Text is not { } text)
        {
            Log.Info("SaveConverter: No save file found, skipping conversion");
            return;
        }
        var converted = Convert(text);
        if (converted == text) return;
        try
        {
            _disk.Write(Path.Combine(folder, $"converter_backup_{DateTime.Now.ToString("yyyyMMddHHmmss", CultureInfo.InvariantCulture)}.json"), text);
            file.Write(converted);
        }
        catch (Exception exception)
        {
            Log.Exception(exception, "SaveConverter: Could not write the converted save; keeping it in memory until the next save");
            Unwritten = converted;
        }
    }

    /// <summary>Converts the text of a file. Returns it unchanged if that fails.</summary>
    public string Convert(string text)
    {
        var playerId = "Unknown";
        try
        {
            var save = OldSave.Parse(text);
            playerId = save.PlayerId ?? "Unknown_NoPlayerId";
            if (save.Version >= OlderGameState.CurrentVersion)
            {
                Log.Info($"SaveConverter: Save file is already at latest version ({save.Version}) for player {playerId}, no conversion needed");
                return text;
            }
            Log.Info($"SaveConverter: Old version {save.Version} detected for player {playerId}, conversion needed to version {OlderGameState.CurrentVersion}");
            var converted = RunConverters(save, playerId);
            return converted == save ? text : converted.ToText();
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"SaveConverter: CATASTROPHIC FAILURE for player {playerId}; leaving the save unchanged");
            Report("SaveConverter_ConvertFailed", playerId, exception, ("critical_error", "true"), ("component", "SaveConverter"), ("severity", "critical"));
            return text;
        }
    }

    protected override Task OnInitialize() => LoadingPhaseTracker.TrackLoadingPhaseTask(() => Task.Run(Convert), "save_converter_completed");

    /// <summary>Runs the converters one after the other. Returns the same object if none of them has changed the save.</summary>
    private OldSave RunConverters(OldSave save, string playerId)
    {
        foreach (var converter in Converters) save = RunConverter(converter, save, playerId);
        return save;
    }

    /// <summary>Returns the converted save, or the given one if it doesn't need this conversion or if the conversion fails.</summary>
    private OldSave RunConverter(IConverter converter, OldSave save, string playerId)
    {
        var name = converter.GetType().Name;
        var converted = save.Copy();
        try
        {
            if (!converter.Viable(save))
            {
                Log.Info($"SaveConverter: {name} not viable for player {playerId}");
                return save;
            }
            converter.Convert(converted);
            Log.Info($"SaveConverter: {name} completed successfully for player {playerId}");
            return converted;
        }
        catch (Exception exception)
        {
            Log.Exception(exception, $"SaveConverter: CRITICAL - {name} failed for player {playerId}");
            Report($"SaveConverter_{name}_Failed", playerId, exception);
            return save;
        }
    }

    private void Report(string errorType, string playerId, Exception exception, params ReadOnlySpan<(string Key, string Value)> extraKeys)
    {
        if (CrashReporter == null) return;
        CrashReporter.SetCustomKey("player_id", playerId);
        CrashReporter.SetCustomKey("error_type", errorType);
        CrashReporter.SetCustomKey("save_converter_context", "true");
        CrashReporter.SetCustomKey("error_timestamp", GameClock.UtcNow.ToString("yyyy-MM-dd HH:mm:ss 'UTC'", CultureInfo.InvariantCulture));
        CrashReporter.SetCustomKey("stack_depth", $"{exception.StackTrace?.Split('\n').Length ?? 0}");
        foreach (var (key, value) in extraKeys) CrashReporter.SetCustomKey(key, value);
        CrashReporter.LogException(exception);
    }
}
