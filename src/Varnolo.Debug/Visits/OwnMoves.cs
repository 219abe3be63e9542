using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Debug.Visits;

/// <summary>The player's own moves in the current match.</summary>
internal static class OwnMoves
{
    public static int Count => All.Count();

    /// <summary>Whether the board is waiting for the player's move and no stones are moving.</summary>
    public static bool IsPossible =>
        ScreenState.Match is { } match && match.TryGetLastTurn(out var turn) && match.IsPlayedHere(turn.TurnPlayerId) && !match.IsMatchCompleted()
        && GameServices.Find<IBoardGameService>()?.VarnoloCoreService?.AreListenersBusy() == false;

    /// <summary>The player's last move: its slot, or -1 for a boost, and the stones on the board before it. Null before their first move.</summary>
    public static (int Slot, string Board)? Last
    {
        get
        {
            foreach (var (turn, index) in All.Reverse())
            {
                var board = string.Join(' ', turn.GetBoardBefore(index).Slots.Select(static slot => slot.StoneCount));
                return (turn.Moves[index].MovePlayed.MoveData is SowMoveData sow ? sow.SlotIndex : -1, board);
            }
            return null;
        }
    }

    private static IEnumerable<(TurnData Turn, int Index)> All =>
        ScreenState.Match is not { } match ? [] :
        from round in match.PlayedRounds
        from turn in round.Turns
        from index in Enumerable.Range(0, turn.Moves.Count)
        where turn.Moves[index].MovePlayed.MoveData is SowMoveData or BoostMoveData && match.IsPlayedHere(turn.Moves[index].MovePlayed.MoveData!.PlayerId)
        select (turn, index);
}
