/*
 * Reads the current match and draws it as collapsible sections, from its parameters and board down
 * to rounds, turns and moves. DrawGUI first checks the feature flag, the core service and the
 * match in that order, and shows a message and stops at the first one that is missing. The drawing
 * methods keep no copy of the match, so what they show follows the data they are passed. A second,
 * independent screen loads the board scene.
 */
using ImGuiNET;
using Stagix;
using Varnolo.Boards;
using Varnolo.Config;
using Varnolo.Core.Services;
using Varnolo.Debug.Overlay;
using Varnolo.Match.Ai;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Debug.Match;

/// <summary>Shows the current match live: its parameters, the board and all moves so far.</summary>
internal sealed partial class DebugScreenMatch : DebugScreen
{
    /// <summary>The number of characters that each slot of the board takes up.</summary>
    private const int SlotWidth = 9;

    [Injected] private partial IFeaturesConfigProvider Features { get; }
    [Injected] private partial IBoardGameService BoardGameService { get; }

    public override string GetName() => "QA/Match Debugger";

    public override void DrawGUI(int width, int height)
    {
        if (!Features.GetFeatureState("boardRebuild"))
        {
            Gui.Bold("Match Debugger Unavailable");
            Gui.Label("The 'boardRebuild' feature flag must be enabled\nto use the match debugger.");
            return;
        }
        // Look up the board's services every frame, because they only exist once a match has started.
        if (BoardGameService.VarnoloCoreService is not { } core)
        {
            Gui.Bold("Match services not available");
            Gui.Label("Services will be available once a match starts");
            return;
        }
        if (!core.TryGetCurrentMatchData(out var match))
        {
            Gui.Bold("No active match");
            return;
        }
        if (Section("Match Information")) DrawParameters(match.MatchParameters);
        if (Section("Current Board State") && match.TryGetLastBoardState(out var board)) DrawBoard(board);
        if (Section("Round Modifiers & AI Config", isOpen: false)) DrawRoundParameters(match.MatchParameters.RoundParameters);
        // The count in the title changes during a match. The separate ID lets the section be
        // recognized regardless of the title, so that it doesn't fall back to its default state
        // after a new round.
        if (!Section($"Rounds ({match.PlayedRounds.Count})", id: "rounds")) return;
        for (var i = 0; i < match.PlayedRounds.Count; i++) DrawRound(match.PlayedRounds[i], i);
    }

    private static bool Section(string title, bool isOpen = true, string id = "") =>
        ImGui.CollapsingHeader(Gui.WithId(title, id), isOpen ? ImGuiTreeNodeFlags.DefaultOpen : ImGuiTreeNodeFlags.None);

    private static void DrawParameters(MatchParameters match)
    {
        Gui.Lines(
            $"Match ID: {match.MatchId}",
            $"Game Mode: {match.GameMode}",
            $"Player: {match.PlayerId}",
            $"Opponent: {match.OpponentId}",
            $"Starting Player: {match.StartingPlayerId}");
        if (match.Metadata is PvEMatchMetadata level) Gui.Label($"Saga Level: {level.SagaLevel}");
    }

    private static void DrawBoard(BoardStateData board)
    {
        // The code below indexes fixed slots, so a board of another size is not drawn.
        if (board.Slots.Length != BoardStateData.SlotCount) return;
        var playerScore = board.Slots[BoardStateData.PlayerStore].StoneCount;
        var opponentScore = board.Slots[BoardStateData.OpponentStore].StoneCount;
        Gui.Monospace(DescribeSlot(BoardStateData.OpponentStore) + DescribePits(BoardRows.OpponentPits), Gui.Red);
        // The blank column is as wide as the opponent's store above, which puts the player's pits
        // exactly under the opponent's.
        Gui.Monospace(new string(' ', SlotWidth) + DescribePits(BoardRows.PlayerPits) + DescribeSlot(BoardStateData.PlayerStore), Gui.Blue);
        Gui.Bold($"Player: {playerScore}  |  Opponent: {opponentScore}");

        string DescribePits(int[] slots) => string.Concat(slots.Select(DescribeSlot));

        // Padding keeps the columns aligned: "[3]: 4" has 6 characters and gets 3 spaces, and
        // "[12]: 10" has 8 and gets 1.
        string DescribeSlot(int slot) => $"[{slot}]: {board.Slots[slot].StoneCount}".PadRight(SlotWidth);
    }

    private static void DrawRoundParameters(RoundParameters[] rounds)
    {
        for (var i = 0; i < rounds.Length; i++)
        {
            Gui.Bold($"Round {i} - Target: {rounds[i].TargetScore}");
            Gui.Label($"Board: {rounds[i].BoardLayout.GetType().Name}");
            // A round without modifiers may have null here, which counts as an empty list.
            foreach (var modifier in rounds[i].RoundModifiers ?? [])
                if (modifier.ModifierConfig is AIConfig ai) DrawAi(ai);
        }
    }

    private static void DrawAi(AIConfig ai)
    {
        Gui.Bold("AI Configuration:");
        // Only null means that there is no override. A depth of 0 would be shown as 0.
        var searchDepth = ai.SearchDepthOverride == null ? "default" : $"{ai.SearchDepthOverride}";
        Gui.Lines($"  Bot Profile: {ai.BotProfile ?? "default"}", $"  Search Depth: {searchDepth}");
        Gui.Lines(
            $"  Wait Time: {ai.MinimumWaitSeconds:F1}s - {ai.MaximumWaitSeconds:F1}s",
            $"  Difficulty Range: {ai.MinBotDifficulty:F2} - {ai.MaxBotDifficulty:F2}");
        // Leaves for null and for an empty list alike. After this line, filters has at least one
        // element.
        if (ai.MoveFilterConfigs is not { Count: > 0 } filters) return;
        Gui.Label($"  Move Filters: {filters.Count}");
        foreach (var filter in filters) Gui.Label($"    - {filter.GetType().Name}");
    }

    private static void DrawRound(RoundData round, int position)
    {
        // ImGui takes the ID only from the part starting at ###. The score in the title can
        // therefore change with each turn without closing the node.
        if (!ImGui.TreeNode($"Round {position}{DescribeScore(round)}###R{position}")) return;
        for (var i = 0; i < round.Turns.Count; i++) DrawTurn(round, round.Turns[i], i);
        // Only an open node may be popped, which is why the closed case returns earlier.
        ImGui.TreePop();
    }

    private static string DescribeScore(RoundData round)
    {
        if (round.Turns.Count == 0) return "";
        // The score is the content of the two stores in the last recorded turn, such as " (P:12
        // O:9)".
        var slots = round.Turns[^1].BoardStateData.Slots;
        return $" (P:{slots[BoardStateData.PlayerStore].StoneCount} O:{slots[BoardStateData.OpponentStore].StoneCount})";
    }

    private static void DrawTurn(RoundData round, TurnData turn, int position)
    {
        // The ID combines round and turn, because each round has a turn at position 0.
        if (!ImGui.TreeNode($"Turn {position} - {turn.TurnPlayerId}###R{round.Index}_T{position}")) return;
        var stones = turn.BoardStateData.Slots.Select(static slot => slot.StoneCount);
        Gui.Lines($"Board: [{string.Join(", ", stones)}]", $"Moves: {turn.Moves.Count}");
        foreach (var move in turn.Moves)
        {
            // Sowing shows the slot it starts from and a capture the slot where it landed. Other
            // moves show only their type.
            var slot = move.MovePlayed.MoveData switch
            {
                SowMoveData sow => $" (Slot {sow.SlotIndex})",
                CaptureMoveData capture => $" (Landing {capture.LandingSlotIndex})",
                _ => "",
            };
            Gui.Label($"  {move.Index}: {move.MoveType}{slot}");
        }
        ImGui.TreePop();
    }
}

/// <summary>Loads the scene that contains only the board, without menus.</summary>
internal sealed class DebugScreenMatchController : DebugScreen
{
    public override string GetName() => "Varnolo/Board Scene";

    public override void DrawGUI(int width, int height)
    {
        Gui.Space(20);
        // Centers the button, which is 200 wide: in a window of width 800 it starts at 300.
        ImGui.SetCursorPosX((width - 200) / 2f);
        if (!ImGui.Button("Load Board Scene", new(200, 60))) return;
        Stage.Scenes.Load(BoardScene.BuildIndex, additive: false);
        // Hides the debug screens so that they don't cover the board.
        Manager?.SetVisible(false);
    }
}
