using Varnolo.Core.Utilities;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>Moves for a player whose time is over. Where that wins him another move, he has a moment to come back.</summary>
/// <param name="submit">Makes a move.</param>
/// <param name="wait">Does something later.</param>
internal sealed class StandIn(BoardFlow board, Action<BoardMove> submit, Action<float, Action> wait)
{
    private bool _isNeeded;

    /// <summary>The player has moved himself, or his turn is over.</summary>
    public void Leave() => _isNeeded = false;

    public void Move(Player player)
    {
        _isNeeded = true;
        var stones = player.CountPits();
        int[] full = [.. Enumerable.Range(0, stones.Length).Where(pit => stones[pit] > 0)];
        submit(new(player.Id, full[ThreadSafeRandom.Range(0, full.Length)]));
    }

    /// <summary>The turn goes on.</summary>
    public void GoOn(Player player)
    {
        if (!_isNeeded) return;
        var turn = board.NumberOfTurns;
        var delay = board.Terms!.AutoMoveDelay;
        wait(Random.Cosmetic(delay.Least, delay.Most), () =>
        {
            if (board.IsTurn && turn == board.NumberOfTurns) Move(player);
        });
    }
}
