using System.Runtime.CompilerServices;
using Varnolo.Debug.Overlay;
using Varnolo.LegacyBoard;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Session.Games;

namespace Varnolo.Debug.Visits;

/// <summary>The player's own moves on the older board, which doesn't keep them itself.</summary>
internal static class OlderMoves
{
    // All games use the same board.
    private static readonly ConditionalWeakTable<GameTerms, List<OwnMove>> MovesByGame = [];

    /// <summary>The older board, or null if no game is being played on it.</summary>
    public static BoardFlow? Board =>
        GameServices.Find<GameModeManager>()?.CurrentGameMode?.Board is Board { Flow: { IsPlaying: true } flow } ? flow : null;

    /// <summary>Returns the moves since this was first called for the current game.</summary>
    public static IReadOnlyList<OwnMove> FindAll(BoardFlow board) => MovesByGame.GetValue(board.Terms!, game => Follow(board, game));

    private static List<OwnMove> Follow(BoardFlow board, GameTerms game)
    {
        List<OwnMove> moves = [];
        board.Exchange.OnMove += change =>
        {
            var move = change.StateUpdateAction;
            if (!ReferenceEquals(board.Terms, game) || move.PlayerId != board.LocalPlayer.Id) return;
            moves.Add(new OwnMove(move.IsSow ? move.SlotIndex : null, ScreenState.Describe(change.RootState.ToCounts())));
        };
        return moves;
    }
}
