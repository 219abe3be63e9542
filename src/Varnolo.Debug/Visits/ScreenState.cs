using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;
using Varnolo.Ui.Navigation;
using Varnolo.Ui.Parts;

namespace Varnolo.Debug.Visits;

/// <summary>A difference between a recorded session and its replay.</summary>
internal sealed record Difference(string Expected, string Actual);

/// <summary>
/// What the game currently shows: the menu, the popup over it and, while the board is waiting for the player, the stones in all slots.
/// </summary>
internal sealed record ScreenState(string Screen, string Board)
{
    public static readonly ScreenState Unknown = new("", "");

    public static ScreenState Now
    {
        get
        {
            var screens = GameServices.Find<UIService>();
            var menu = screens?.CurrentMenu ?? GameMenu.None;
            var popup = screens?.CurrentPopup ?? PopupMenu.None;
            List<string> names = [$"{menu}"];
            if (popup != PopupMenu.None) names.Add($"{popup}");
            if (Dialog.IsOpen) names.Add("Dialog");
            var isBoardWaiting = menu == GameMenu.Board && OwnMoves.IsPossible;
            var board = isBoardWaiting && Stones is { } stones ? Describe(stones) : "";
            return new ScreenState(string.Join(' ', names), board);
        }
    }

    /// <summary>The stones in each slot of the board that is being played on, or null if there is none.</summary>
    public static int[]? Stones
    {
        get
        {
            if (OlderMoves.Board is { } older) return older.State.ToCounts();
            return Match.TryGetLastBoardState(out var board) ? CountStones(board) : null;
        }
    }

    public static int[] CountStones(BoardStateData board) => [.. board.Slots.Select(static slot => slot.StoneCount)];

    public static string Describe(int[] stones) => string.Join(' ', stones);

    /// <summary>The match on the newer board.</summary>
    public static MatchData? Match => GameServices.Find<IBoardGameService>()?.VarnoloCoreService?.LastGameMatchData;

    // If the recording doesn't say what to expect, anything is right.

    public Difference? CompareScreen(ScreenState now)
    {
        if (Screen == "" || Screen == now.Screen) return null;
        return new Difference($"the screen {Screen}", $"the screen {now.Screen}");
    }

    public Difference? CompareBoard(ScreenState now)
    {
        if (Board == "" || Board == now.Board) return null;
        return new Difference($"the board {Board}", now.Board == "" ? "no board waiting for a move" : $"the board {now.Board}");
    }
}
