/*
 * Draws a screen of buttons and fields with which testers change the player's state. OnResolved
 * starts to load the map, and DrawGUI checks at each draw whether that is done, so that ReadLevel
 * can fill in the current level. Most buttons act on the injected services directly, while the
 * table at the bottom passes its text to CheatBook.Call. Unlocking cosmetics or levels ends with
 * CheatBook.SaveAndRestart.
 */
using ImGuiNET;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Economy.Offers;
using Varnolo.Economy.Payments;
using Varnolo.Economy.Rewards;
using Varnolo.LiveOps.Notifications;
using Varnolo.Match.Session.Sagas;
using Varnolo.Players.Looks;
using Varnolo.Players.SaveGame;
using Varnolo.Save;
using Varnolo.Save.Providers;
using Varnolo.Settings;

namespace Varnolo.Debug.Cheats;

/// <summary>Lets testers edit the player's state. The game restarts after changes that open screens don't reflect.</summary>
internal sealed partial class DebugScreenCheat : DebugScreen
{
    private const int MaxDigits = 4, LastLevel = SagaProgression.LastLevel;

    /// <summary>
    /// Holds what has been typed for each cheat between draws. It's filled from the same array that
    /// DrawCheats goes through, so each lookup there finds an entry.
    /// </summary>
    private readonly Dictionary<Cheat, string> _arguments = CheatBook.All.ToDictionary(static cheat => cheat, static _ => "");
    private string _level = "";

    /// <summary>The player's next level when the tester opened the screen, or null until the map has loaded.</summary>
    private int? _currentLevel;
    /// <summary>
    /// DrawGUI looks at this task instead of awaiting it. If loading fails, the level stays null
    /// and UnlockToLevel does nothing.
    /// </summary>
    private Task _mapLoading = Task.CompletedTask;
    private bool _hasFocus;

    [Injected] private partial IInventoryAllocatorService Inventory { get; }
    [Injected] private partial ICosmeticItemsConfigProvider Cosmetics { get; }
    [Injected] private partial INotificationService Notifications { get; }
    [Injected] private partial ISagaService SagaService { get; }
    [Injected] private partial ITransactionModule Transactions { get; }
    [Injected] private partial IPaymentsDataProvider Payments { get; }
    [Injected] private partial RewardGranter Granter { get; }
    [Injected] private partial IGameStateService Saves { get; }
    [Injected] private partial IProgressDataProvider Progress { get; }

    public override string GetName() => "QA/Cheat";

    public override void DrawGUI(int width, int height)
    {
        if (_currentLevel == null && _mapLoading.IsCompletedSuccessfully) ReadLevel();
        if (Gui.Button("Unlock all cosmetics")) UnlockAllCosmetics();
        Gui.Space(4);
        // The field takes the focus at the first draw only. Otherwise it would take it back while
        // the tester types an argument further down.
        Gui.Field("Unlock to level: ", ref _level, 60, MaxDigits, takesFocus: !_hasFocus);
        _hasFocus = true;
        if (Gui.Button("Unlock to level")) UnlockToTypedLevel();
        Gui.Space(10);
        if (Gui.Button("Clear All Save Data")) SaveWipe.Run();
        Gui.Space(10);

        Gui.Bold("Notifications");
        // The values are cast to a nullable type so that null can mean that no button was pressed,
        // which the enum's default value couldn't express.
        if (Gui.Buttons(Enum.GetValues<NotificationType>().Cast<NotificationType?>(), static type => $"{type}") is { } notification)
            Notifications.FireDebugNotification(notification);
        Gui.Space(10);

        var tutorials = Progress.GetCompletedBoardRuleTutorials();
        Gui.Bold(tutorials.Count > 0 ? "Completed Tutorials (click to remove)" : "No completed tutorials");
        if (Gui.Buttons(tutorials, static key => key) is { } tutorial) RemoveTutorialProgress(tutorial);
        Gui.Space(10);

        // The caption changes between ON and OFF, so the button gets a fixed id that doesn't
        // depend on it.
        if (Gui.Button($"Debug Assign Reward Error: {(Transactions.DebugAssignRewardError ? "ON" : "OFF")}", id: "reward error"))
            Transactions.DebugAssignRewardError = !Transactions.DebugAssignRewardError;
        if (Gui.Button("Add 1000 Fake Transactions"))
        {
            FakePurchases.Add(Payments, Granter);
            Saves.ScheduleSave();
        }
        Gui.Space(10);
        DrawCheats();
    }

    public void UnlockAllCosmetics()
    {
        foreach (var cosmetic in Cosmetics.Data.Cosmetics) Inventory.AwardCustomization(cosmetic.ItemId ?? "");
        _ = CheatBook.SaveAndRestart();
    }

    /// <summary>Passes all levels before the given one, and restarts the game.</summary>
    public void UnlockToLevel(int level)
    {
        // Without a current level there is nothing to start from. A target below it is raised to
        // it by LevelJump.Pass: at level 40, typing 25 wins no level, but the game still restarts.
        if (_currentLevel is not { } firstLevel) return;
        // The current level is only read again after the restart, so a second call before it would pass as many levels again.
        LevelJump.Pass(firstLevel, Math.Min(level, LastLevel));
        _ = CheatBook.SaveAndRestart();
    }

    public void RemoveTutorialProgress(string key)
    {
        Progress.RemoveCompletedTutorial(key);
        Log.Info($"Removed tutorial progress: {key}");
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        // Forgetting the level makes DrawGUI read it again once this new load has succeeded.
        _currentLevel = null;
        _mapLoading = SagaService.Initialize();
    }

    private void ReadLevel()
    {
        _currentLevel = SagaService.MainSaga.NodeManager.CurrentChallengerLevel;
        // This replaces whatever was typed into the field before the map had loaded.
        _level = $"{_currentLevel}";
    }

    private void UnlockToTypedLevel()
    {
        // Text that isn't a number is replaced by the current level, or by nothing while that is
        // still unknown.
        if (int.TryParse(_level, out var level)) UnlockToLevel(level);
        else _level = $"{_currentLevel}";
    }

    private void DrawCheats()
    {
        Gui.Bold("Cheats");
        // When BeginTable returns false, EndTable must not be called, hence the early return.
        if (!ImGui.BeginTable("cheats", 3, ImGuiTableFlags.SizingFixedFit)) return;
        ImGui.TableSetupColumn("name");
        ImGui.TableSetupColumn("argument");
        ImGui.TableSetupColumn("effect", ImGuiTableColumnFlags.WidthStretch);
        foreach (var cheat in CheatBook.All)
        {
            // A dictionary entry can't be passed by reference, so the field edits a copy, which is
            // stored when it changes.
            var argument = _arguments[cheat];
            ImGui.TableNextColumn();
            // The text is parsed like any other call, so a comma in the argument starts another
            // cheat: "5, lives 3" beside gems runs both. Invalid text is only logged.
            if (Gui.Button(cheat.Name, 90)) _ = CheatBook.Call($"{cheat.Name} {argument}");
            ImGui.TableNextColumn();
            ImGui.SetNextItemWidth(130);
            // Cheats without an argument get no field. The ## hides the label but still gives each
            // field an id of its own.
            if (cheat.Argument != "" && ImGui.InputTextWithHint($"##{cheat.Name}", cheat.Argument, ref argument, 64)) _arguments[cheat] = argument;
            ImGui.TableNextColumn();
            ImGui.AlignTextToFramePadding();
            Gui.Paragraph(cheat.Effect);
        }
        ImGui.EndTable();
    }
}
