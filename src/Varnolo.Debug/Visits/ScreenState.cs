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
            var screen = string.Join(
                ' ', [$"{menu}", .. popup == PopupMenu.None ? Array.Empty<string>() : [$"{popup}"], .. Dialog.IsOpen ? ["Dialog"] : Array.Empty<string>()]);
            return new(screen, menu == GameMenu.Board && OwnMoves.IsPossible && Match.TryGetLastBoardState(out var board)
                ? string.Join(' ', board.Slots.Select(static slot => slot.StoneCount))
                : "");
        }
    }

    public static MatchData? Match => GameServices.Find<IBoardGameService>()?.VarnoloCoreService?.LastGameMatchData;

    public Difference? CompareScreen(ScreenState now) => Screen == "" || Screen == now.Screen ? null : new($"the screen {Screen}", $"the screen {now.Screen}");

    public Difference? CompareBoard(ScreenState now) =>
        Board == "" || Board == now.Board ? null : new($"the board {Board}", now.Board == "" ? "no board waiting for a move" : $"the board {now.Board}");
}
