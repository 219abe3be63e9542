using ImGuiNET;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Online;
using Varnolo.Online.Cloud;
using Varnolo.Save;
using Varnolo.Save.Data;

namespace Varnolo.Debug.Saves;

/// <summary>Shows the player's data in the cloud, which is loaded on request.</summary>
internal sealed partial class DebugScreenSave : DebugScreen
{
    private const float ListHeight = 300;

    private GameState? _gameState;
    private string _status = "Press the button to load game state.";
    private DateTime _lastLoadedTime;
    private ICloudSaveModule? _clearedModule;
    private bool _isClearing;

    [Injected] private partial ICloudSaveModule CloudSave { get; }
    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial CloudConditions Connection { get; }

    public override string GetName() => "Info/Save";

    public async Task LoadGameStateAsync()
    {
        if (_isClearing)
        {
            _status = "Cannot load game state while clearing cache. Please wait.";
            return;
        }
        _status = "Loading GameState...";
        try
        {
            var result = await ((CloudFirestoreSaveModule)CloudSave).ReadGameState();
            if (result.IsSuccess && result.Data != null)
            {
                _gameState = result.Data;
                _lastLoadedTime = DateTime.Now;
                _status = $"GameState loaded successfully at {_lastLoadedTime:g}.";
                return;
            }
        }
        catch (Exception failure)
        {
            Log.Exception(failure, "[DebugScreenSave] Could not read the game state from the cloud");
        }
        // The previously loaded state remains visible, with its own time.
        _status = _gameState == null ? "Failed to load GameState." : $"Failed to load GameState. Showing the state from {_lastLoadedTime:g}.";
    }

    /// <summary>Disconnects from the cloud until the game restarts. Nothing is deleted, because the cloud has the only copy.</summary>
    public async Task ClearFirestoreCache()
    {
        _status = "Clearing Firestore cache...";
        var client = await Firestore.TryGetFirebaseFirestore();
        if (!client.IsSuccess)
        {
            _status = $"Failed to clear Firestore cache: {client.Error}";
            Log.Error(_status);
            return;
        }
        _isClearing = true;
        _clearedModule = CloudSave;
        Connection.IsOffline = true;
        _gameState = null;
        _status = $"Firestore cache cleared successfully at {DateTime.Now:g}.";
    }

    public override void DrawGUI(int width, int height)
    {
        if (Gui.Button("(Re)Load GameState", isEnabled: !_isClearing)) _ = LoadGameStateAsync();
        Gui.Beside();
        if (Gui.Button(_isClearing ? "Clearing Cache..." : "Clear Firestore Cache", isEnabled: !_isClearing)) _ = ClearFirestoreCache();
        if (_isClearing) Gui.Paragraph("Please wait for cache clearing to complete, then restart the app.", Gui.Yellow);
        Gui.Paragraph(_status);
        if (_isClearing || _gameState == null) return;
        DrawSection(
            "Live Event Data",
            "First Display Tracking Events",
            _gameState.LiveEventData != null,
            _gameState.LiveEventData?.FirstDisplayTracking,
            static (tracking, n) =>
                $"Event {n}:\n    Live Event Type: {tracking.LiveEventType}\n    Variant ID: {tracking.VariantID}\n    First Display Time: {tracking.FirstDisplayTime.ToDateTime():g}\n    End Date Time: {tracking.EndDateTime.ToDateTime():g}");
        DrawSection("Payments Data", "Payment History", _gameState.TransactionsData != null, _gameState.TransactionsData?.Transactions, static (payment, n) =>
            $"Payment {n}:\n    {payment.PaymentData?.Type} {payment.PaymentData?.Id}\n    State: {payment.TransactionState} {payment.FailureReason}\n    Created: {payment.CreatedAt.ToDateTime():g}");
        DrawSection(
            "Wallet Data",
            "Wallet Items",
            _gameState.WalletData != null,
            _gameState.WalletData?.WalletItems,
            static (item, n) => $"Wallet Item {n}:\n    ID: {item.Id}\n    Amount: {item.Amount}");
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        if (_clearedModule != null && _clearedModule != CloudSave)
        {
            _isClearing = false;
            _clearedModule = null;
        }
    }

    private static void DrawSection<T>(string title, string listTitle, bool hasData, List<T>? entries, Func<T, int, string> describe)
    {
        Gui.Space(6);
        if (!hasData)
        {
            Gui.Label($"No {title} found.");
            return;
        }
        Gui.Bold($"{title}:");
        var isOpen = ImGui.CollapsingHeader(listTitle);
        if (entries == null) Gui.Label($"No {listTitle} found.");
        if (!isOpen || entries == null) return;
        ImGui.BeginChild(listTitle, new(0, ListHeight), true);
        for (var i = 0; i < entries.Count; i++) Gui.Label(describe(entries[i], i + 1));
        ImGui.EndChild();
    }
}
