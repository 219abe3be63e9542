/*
 * Draws a panel in which a tester edits a match draft and starts a match from it. The widgets
 * write straight into the fields of the draft by reference, so the draft is the only state to keep
 * in step, and nothing reaches the match controller until the start button builds the parameters.
 * Bot profiles are loaded when the services are resolved. Until then the bot section stays hidden.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Ai.Profiles;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Debug.Match;

/// <summary>Starts a match with any parameters, independently of the map and its levels.</summary>
internal sealed partial class DebugMatchParametersController : FloatingPanel
{
    private readonly MatchDraft _draft = new();
    private BotProfile[] _profiles = [];

    [Injected] private partial IMatchController MatchController { get; }
    [Injected] private partial IBotProfileDataProvider BotProfileData { get; }

    /// <summary>
    /// Built anew on each access, in the order of the loaded profiles.
    /// </summary>
    private string[] ProfileNames => [.. _profiles.Select(static profile => profile.Name)];

    protected override string Title => "Match parameters";
    protected override Key ToggleKey => Key.M;
    protected override Key HideKey => Key.N;

    protected override void DrawPanel()
    {
        if (Gui.Button("Start match"))
        {
            // The button is handled before the fields are drawn, so the match uses the values as
            // they were at the end of the previous frame.
            var parameters = _draft.Build();
            Log.Info("[DebugCanvasController] Match parameters updated");
            MatchController.StartMatch(parameters);
            SetOpen(false);
        }
        Text("Player", ref _draft.PlayerId);
        Text("Opponent", ref _draft.OpponentId);
        Text("Starting player", ref _draft.StartingPlayerId);
        Text("Player stones", ref _draft.PlayerStoneSkin);
        Text("Opponent stones", ref _draft.OpponentStoneSkin);
        Text("Board", ref _draft.BoardSkin);
        Gui.Number("Rounds", ref _draft.Rounds, 50);
        Gui.Beside();
        Gui.Number("Target score", ref _draft.TargetScore, 50);
        Gui.Choice("Mode", ref _draft.Mode, MatchDraft.Modes, 100);
        Gui.Toggle("Keep playing", ref _draft.KeepsPlaying);
        DrawLayout();
        Gui.Bold("Inventory of both players");
        // Iterates over a copy of the keys, because the body assigns to the inventory.
        foreach (var item in _draft.Inventory.Keys.ToArray())
        {
            var count = _draft.Inventory[item];
            // A negative entry is dropped, so the field shows the previous count again in the next
            // frame.
            if (Gui.Number($"{item}:", ref count, 50) && count >= 0) _draft.Inventory[item] = count;
        }
        if (_profiles.Length == 0) return;
        for (var i = 0; i < _draft.BotCount; i++) DrawBot(i);
    }

    partial void OnResolved(ServiceDependencyResolver dependencyResolver)
    {
        // Keeps the choices made in the draft if the services are resolved again after the
        // profiles were loaded.
        if (_profiles.Length > 0) return;
        _profiles = [.. new BotProfiles(BotProfileData).All];
        // Falls back to the first known profile, or to an empty name if there are none.
        var defaultProfile = ProfileNames.Contains(BotProfileNames.LegacyBot) ? BotProfileNames.LegacyBot : ProfileNames.FirstOrDefault("");
        foreach (var bot in _draft.Bots) ChooseProfile(bot, defaultProfile);
    }

    private static void Text(string name, ref string value) => Gui.Field(name, ref value, 140, nameWidth: 130);

    private void DrawLayout()
    {
        var layout = (int)_draft.Layout;
        if (Gui.Choice("Stones", ref layout, Enum.GetNames<DraftLayout>(), 100)) _draft.Layout = (DraftLayout)layout;
        if (_draft.Layout == DraftLayout.Random)
        {
            Gui.Number("From", ref _draft.MinStones, 50);
            Gui.Beside();
            Gui.Number("to", ref _draft.MaxStones, 50);
        }
        if (_draft.Layout != DraftLayout.Custom) return;
        // The two rows mirror the board: the opponent's store is to the left of pits 12 to 7, and
        // the player's store is to the right of pits 0 to 5.
        DrawSlots([BoardStateData.OpponentStore, .. BoardRows.OpponentPits]);
        DrawSlots([.. BoardRows.PlayerPits, BoardStateData.PlayerStore]);
        if (Gui.Button("Reset")) _draft.ResetCustomBoardToDefault();
    }

    private void DrawSlots(int[] slots)
    {
        foreach (var slot in slots)
        {
            if (slot != slots[0]) Gui.Beside();
            var count = _draft.SlotStoneCounts[slot];
            ImGui.SetNextItemWidth(36);
            // The label after ## is invisible but gives each slot its own ID. A step of 0 removes
            // the plus and minus buttons. Negative counts are ignored.
            if (ImGui.InputInt($"##slot {slot}", ref count, 0) && count >= 0) _draft.SlotStoneCounts[slot] = count;
        }
    }

    private void DrawBot(int index)
    {
        var bot = _draft.Bots[index];
        // The bots use the same labels, so the index keeps their fields apart. Each push needs the
        // matching PopID below.
        ImGui.PushID(index);
        Gui.Bold($"Bot {index + 1}");
        var profile = bot.Profile;
        if (Gui.Choice("Profile", ref profile, ProfileNames, 160)) ChooseProfile(bot, profile);
        Gui.Number("Waits from", ref bot.MinWait, 50);
        Gui.Beside();
        Gui.Number("to", ref bot.MaxWait, 50);
        Gui.Number("Search depth", ref bot.SearchDepth, 50);
        Gui.Number("Difficulty from", ref bot.MinDifficulty, 50);
        Gui.Beside();
        // ImGui identifies fields by their label. The trailing space distinguishes this one from the field above.
        Gui.Number("to ", ref bot.MaxDifficulty, 50);
        ImGui.PopID();
    }

    /// <summary>Gives the bot a profile, and the search depth that belongs to it.</summary>
    private void ChooseProfile(BotDraft bot, string profile)
    {
        bot.Profile = profile;
        // Overwrites a depth that was entered by hand. An unknown profile gets depth 1.
        bot.SearchDepth = Array.Find(_profiles, known => known.Name == profile)?.SearchDepth ?? 1;
    }
}
