/*
 * Draws a debug page with the player's cloud game state, and lets a tester cut the game off from
 * the cloud. The buttons start tasks that DrawGUI doesn't await; these report back through
 * _gameState and _status, which later draws read. A successful load replaces the shown state,
 * whereas disconnecting clears it and remembers the current save module. While that module is
 * still the injected one, both buttons are disabled and the data sections are hidden.
 */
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
    /// <summary>
    /// Meaningful only while _gameState isn't null, since both are set together.
    /// </summary>
    private DateTime _lastLoadedTime;

    /// <summary>The save module that was disconnected last, or null.</summary>
    private ICloudSaveModule? _disconnectedModule;

    [Injected] private partial ICloudSaveModule CloudSave { get; }
    [Injected] private partial IFirestoreProvider Firestore { get; }
    [Injected] private partial CloudConditions Connection { get; }

    /// <summary>Whether the game is disconnected from the cloud until it restarts, which creates a new save module.</summary>
    private bool IsDisconnected => _disconnectedModule == CloudSave;

    public override string GetName() => "Info/Save";

    public async Task LoadGameStateAsync()
    {
        // Repeated here although the button is disabled, because the method is public and can be
        // called without it.
        if (IsDisconnected)
        {
            _status = "Cannot load game state while disconnected from the cloud.";
            return;
        }
        _status = "Loading GameState...";
        try
        {
            // ReadGameState is defined for the Firestore module only, hence the cast. It stands
            // inside the try block, so another implementation ends as a logged failure.
            var result = await ((CloudFirestoreSaveModule)CloudSave).ReadGameState();
            // A success without data isn't enough: it falls through to the failure status at the
            // end, as do unsuccessful results and caught exceptions.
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

    /// <summary>Disconnects the game from the cloud until it restarts.</summary>
    public async Task DisconnectFromCloud()
    {
        // Comes before the changes below, so that a failure here leaves the connection, the shown
        // state and the buttons as they were.
        var client = await Firestore.TryGetFirebaseFirestore();
        if (!client.IsSuccess)
        {
            _status = $"Failed to disconnect from the cloud: {client.Error}";
            Log.Error(_status);
            return;
        }
        Connection.IsOffline = true;
        // Storing the module rather than a flag lets IsDisconnected turn false by itself once a
        // different instance is injected.
        _disconnectedModule = CloudSave;
        _gameState = null;
        _status = $"Disconnected from the cloud at {DateTime.Now:g}.";
    }

    public override void DrawGUI(int width, int height)
    {
        // The task runs up to its first incomplete await before the call returns, so the status
        // drawn below can already be the new one.
        if (Gui.Button("(Re)Load GameState", isEnabled: !IsDisconnected)) _ = LoadGameStateAsync();
        Gui.Beside();
        if (Gui.Button("Disconnect from Cloud", isEnabled: !IsDisconnected)) _ = DisconnectFromCloud();
        if (IsDisconnected) Gui.Paragraph("The game stays offline until it restarts.", Gui.Yellow);
        Gui.Paragraph(_status);
        if (IsDisconnected || _gameState == null) return;
        var events = _gameState.LiveEventData;
        // The record's presence is passed separately, because the null-conditional access yields
        // null both for a missing record and for a record without a list. DrawSection words these
        // cases differently.
        DrawSection("Live Event Data", "First Display Tracking Events", events != null, events?.FirstDisplayTracking, static (tracking, number) => Gui.Lines(
            $"Event {number}:",
            $"    Live Event Type: {tracking.LiveEventType}",
            $"    Variant ID: {tracking.VariantID}",
            $"    First Display Time: {tracking.FirstDisplayTime.ToDateTime():g}",
            $"    End Date Time: {tracking.EndDateTime.ToDateTime():g}"));
        var payments = _gameState.TransactionsData;
        DrawSection("Payments Data", "Payment History", payments != null, payments?.Transactions, static (payment, number) => Gui.Lines(
            $"Payment {number}:",
            $"    {payment.PaymentData?.Type} {payment.PaymentData?.Id}",
            $"    State: {payment.TransactionState} {payment.FailureReason}",
            $"    Created: {payment.CreatedAt.ToDateTime():g}"));
        var wallet = _gameState.WalletData;
        DrawSection("Wallet Data", "Wallet Items", wallet != null, wallet?.WalletItems, static (item, number) => Gui.Lines(
            $"Wallet Item {number}:",
            $"    ID: {item.Id}",
            $"    Amount: {item.Amount}"));
    }

    /// <param name="drawEntry">Draws an entry, given with its number from 1.</param>
    private static void DrawSection<T>(string title, string listTitle, bool hasData, List<T>? entries, Action<T, int> drawEntry)
    {
        Gui.Space(6);
        // Without the record there is no header at all, for example just "No Wallet Data found."
        if (!hasData)
        {
            Gui.Label($"No {title} found.");
            return;
        }
        Gui.Bold($"{title}:");
        var isOpen = ImGui.CollapsingHeader(listTitle);
        // This message appears even while the header is closed. An empty list isn't reported as
        // missing: opening it shows an empty box.
        if (entries == null) Gui.Label($"No {listTitle} found.");
        if (!isOpen || entries == null) return;
        // The title also identifies the header and the scroll area to ImGui, so sections need
        // different list titles. A width of 0 takes the remaining space, and EndChild must follow
        // in every case.
        ImGui.BeginChild(listTitle, new(0, ListHeight), true);
        for (var i = 0; i < entries.Count; i++) drawEntry(entries[i], i + 1);
        ImGui.EndChild();
    }
}
