/*
 * Draws a debug page that runs saves and loads on request and shows stored data as text.
 * OnResolved fills the provider list from the game state service, and saves and loads refuse to
 * run while that list is empty. They go through Try, which logs the outcome, while the viewing
 * buttons go through View, which keeps the text or the error in _rawJson. DrawGUI only starts
 * these operations and draws the fields that they leave behind.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Save;

namespace Varnolo.Debug.Saves;

/// <summary>Saves and loads manually, to and from each source, and shows the stored data.</summary>
internal sealed partial class DebugScreenSaveSystem : DebugScreen
{
    private const string LocalFile = "localFileSave.json";

    /// <summary>
    /// Runs parallel to _providerNames: the same index must mean the same provider in both.
    /// </summary>
    private readonly List<ISaveDataProvider> _providers = [];
    private string[] _providerNames = [];
    private string _log = "", _rawJson = "";
    private bool _showsRawJson;
    /// <summary>
    /// An index into both lists. It isn't reset when they are refilled, so it is checked before
    /// use.
    /// </summary>
    private int _selected;

    /// <summary>
    /// Both services may be null. The page is still drawn then, with "Not Found" in the status
    /// lines.
    /// </summary>
    [Injected] private partial ISaveGameService? SaveGameService { get; }
    [Injected] private partial IGameStateService? GameStateService { get; }

    public override string GetName() => "Game/Save System";

    public override void DrawGUI(int width, int height)
    {
        Gui.Heading("Save System Debug Controls");
        Gui.Bold("Service Status:");
        DrawStatus("SaveGameService", SaveGameService);
        DrawStatus("GameStateService", GameStateService);
        DrawRow("Save Operations", ("Save Local File", TrySaveLocalFile), ("Save Cloud", TrySaveCloud), ("Save Both", TrySaveBoth));
        DrawRow("Load Operations", ("Load Local File", TryLoadLocalFile), ("Load Cloud", TryLoadCloud), ("Load Latest", TryLoadLatest));
        Gui.Bold("Data Viewing");
        if (Gui.Button("View Local JSON")) ViewLocalJsonFile();
        Gui.Beside();
        if (Gui.Button("View Provider Data")) ViewProviderData();
        Gui.Beside();
        // The label changes with the state, so a fixed id identifies the button instead.
        if (Gui.Button(_showsRawJson ? "Hide Raw JSON" : "Show Raw JSON", id: "raw")) _showsRawJson = !_showsRawJson;

        Gui.Choice("Select Data Provider:", ref _selected, _providerNames, 220);
        if (_showsRawJson && _rawJson != "") DrawText("Raw JSON Data:", _rawJson, 300);
        DrawText("Operation Log:", _log, 200);
        if (Gui.Button("Clear Log")) _log = "";
    }

    public Task TrySaveLocalFile() => Try("local file save", "Local save", saves => saves.TrySaveGameState(FileSaveType.LocalFile, _providers));
    public Task TrySaveCloud() => Try("cloud save", "Cloud save", saves => saves.TrySaveGameState(FileSaveType.CloudSave, _providers));
    public Task TryLoadLocalFile() => Try("local file load", "Local load", saves => saves.TryLoadGameState(FileSaveType.LocalFile, _providers));
    public Task TryLoadCloud() => Try("cloud load", "Cloud load", saves => saves.TryLoadGameState(FileSaveType.CloudSave, _providers));
    public Task TryLoadLatest() => Try("load latest", "Load latest", saves => saves.TryLoadLatestGameState(_providers, includeCloud: true));

    /// <summary>
    /// The cloud save starts only after the local one has ended. It also runs after a failed local
    /// save, because Try logs exceptions instead of passing them on.
    /// </summary>
    public async Task TrySaveBoth()
    {
        await TrySaveLocalFile();
        await TrySaveCloud();
    }

    /// <summary>
    /// The returned text becomes _rawJson, so a missing file is explained in the viewer as well as
    /// in the log.
    /// </summary>
    public void ViewLocalJsonFile() => View(() =>
    {
        LogOperation("Reading local JSON file...");
        var path = Path.Combine(Stage.DataFolder ?? "", LocalFile);
        if (!File.Exists(path))
        {
            LogOperation("Local JSON file not found in any expected location");
            return "Local save file not found";
        }
        var text = File.ReadAllText(path);
        LogOperation($"Loaded local JSON from: {path}");
        LogOperation($"JSON length: {text.Length} characters");
        return text;
    });

    public void ViewProviderData() => View(() =>
    {
        // Also covers an empty list, where index 0 is already too high. Returning the current text
        // leaves the viewer's content unchanged.
        if (_selected >= _providers.Count)
        {
            LogOperation(_providers.Count == 0 ? "No save data providers available" : "Invalid provider index selected");
            return _rawJson;
        }
        var name = _providerNames[_selected];
        LogOperation($"Viewing data for provider: {name}");
        // Only providers that implement ILocalFileSave can be turned into text here. The others
        // get an explanation in place of the data.
        if (_providers[_selected] is not ILocalFileSave provider)
        {
            LogOperation($"Provider {name} does not support local serialization");
            return $"Provider {name} does not implement ILocalFileSave";
        }
        var text = provider.SerializeToString() ?? "";
        LogOperation($"Retrieved serialized data from {name}");
        LogOperation($"Data length: {text.Length} characters");
        return text;
    });

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        // Needs the concrete service, whose providers are accessible by name. With a missing
        // service or another implementation, the lists stay as they are.
        if (GameStateService is not Varnolo.Save.GameStateService { ProvidersByName: { } providers }) return;
        // Clearing first makes a repeated call replace the providers instead of adding them twice.
        _providers.Clear();
        _providers.AddRange(providers.Values);
        // Relies on the keys coming in the same order as the values added above.
        _providerNames = [.. providers.Keys];
        LogOperation($"Found {_providers.Count} save data providers");
    }

    private static void DrawStatus(string name, IService? service)
    {
        Gui.Label($"{name}:");
        Gui.Beside();
        Gui.Label(service == null ? "Not Found" : "Found", service == null ? Gui.Red : Gui.Green);
    }

    private static void DrawRow(string title, params (string Name, Func<Task> Run)[] operations)
    {
        Gui.Bold(title);
        // A null Run means that there is nothing to start. The task is discarded because drawing
        // can't wait for it, and its outcome arrives through the log.
        if (Gui.Buttons(operations, static operation => operation.Name).Run is { } run) _ = run();
    }

    /// <summary>
    /// The title doubles as the ImGui identifier of the scroll area, so each text on the page needs
    /// its own.
    /// </summary>
    private static void DrawText(string title, string text, float height)
    {
        Gui.Bold(title);
        ImGui.BeginChild(title, new(0, height), true);
        Gui.Paragraph(text);
        ImGui.EndChild();
    }

    /// <summary>
    /// The first name is for the start message and the second for the outcome: "Starting cloud
    /// save..." is followed by "Cloud save result: SUCCESS".
    /// </summary>
    private async Task Try(string operation, string name, Func<ISaveGameService, Task<Result<ISaveResult>>> run)
    {
        LogOperation($"Starting {operation}...");
        if (SaveGameService == null || _providers.Count == 0)
        {
            LogOperation("ERROR: SaveGameService or providers not available");
            return;
        }
        try
        {
            // Invoked inside the try block, so exceptions thrown before a task is even returned
            // are logged too.
            var result = await run(SaveGameService);
            LogOperation($"{name} result: {(result.IsSuccess ? "SUCCESS" : "FAILED")}");
            if (!result.IsSuccess) LogOperation($"{name} error: {result.Error}");
        }
        catch (Exception failure)
        {
            LogOperation($"{name} exception: {failure.Message}");
        }
    }

    private void View(Func<string> read)
    {
        try
        {
            _rawJson = read();
        }
        catch (Exception failure)
        {
            LogOperation($"Error reading data: {failure.Message}");
            _rawJson = $"Error: {failure.Message}";
        }
        // Set after success and failure alike, so that an error becomes visible even if the viewer
        // was hidden.
        _showsRawJson = true;
    }

    /// <summary>
    /// Appends to the text on the page, which grows until "Clear Log" is pressed, and also writes
    /// to the game's log, which that button doesn't touch.
    /// </summary>
    private void LogOperation(string message)
    {
        _log += $"[{DateTime.Now:HH:mm:ss}] {message}\n";
        Log.Info($"[DebugSaveSystem] {message}");
    }
}
