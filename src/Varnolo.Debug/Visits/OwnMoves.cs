using Varnolo.Debug.Overlay;
using Varnolo.Match.Engine;
using Varnolo.Match.Session;

namespace Varnolo.Debug.Visits;

/// <summary>A move of the player.</summary>
/// <param name="Slot">The pit from which the player sowed, or null for a boost.</param>
/// <param name="BoardBefore">The stones on the board before the move, as in <see cref="ScreenState.Board"/>.</param>
internal sealed record OwnMove(int? Slot, string BoardBefore);

/// <summary>The player's own moves in the current match, on either board.</summary>
internal static class OwnMoves
{
    public static int Count => OlderMoves.Board is { } older ? OlderMoves.FindAll(older).Count : FindAll().Count;

    /// <summary>Whether the board is waiting for the player's move and no stones are moving.</summary>
    public static bool IsPossible
    {
        get
        {
            if (OlderMoves.Board is { } older) return older.IsOwnTurn;
            var match = ScreenState.Match;
            if (match == null || match.IsMatchCompleted() || !match.TryGetLastTurn(out var turn)) return false;
            var areStonesMoving = GameServices.Find<IBoardGameService>()?.VarnoloCoreService?.AreListenersBusy() != false;
            return match.IsPlayedHere(turn.TurnPlayerId) && !areStonesMoving;
        }
    }

    /// <summary>The player's last move, or null before their first one.</summary>
    public static OwnMove? Last
    {
        get
        {
            if (OlderMoves.Board is { } older) return OlderMoves.FindAll(older).LastOrDefault();
            var all = FindAll();
            if (all.Count == 0) return null;
            var (turn, index) = all[^1];
            var sow = turn.Moves[index].MovePlayed.MoveData as SowMoveData;
            return new OwnMove(sow?.SlotIndex, ScreenState.Describe(ScreenState.CountStones(turn.GetBoardBefore(index))));
        }
    }

    /// <summary>Returns the turn of each move, and the move's index in it.</summary>
    private static List<(TurnData Turn, int Index)> FindAll()
    {
        var found = new List<(TurnData, int)>();
        var match = ScreenState.Match;
        if (match == null) return found;
        foreach (var turn in match.PlayedRounds.SelectMany(static round => round.Turns))
        {
            for (var i = 0; i < turn.Moves.Count; i++)
            {
                var move = turn.Moves[i].MovePlayed.MoveData;
                if (move is not (SowMoveData or BoostMoveData)) continue;
                if (match.IsPlayedHere(move.PlayerId)) found.Add((turn, i));
            }
        }
        return found;
    }
}
