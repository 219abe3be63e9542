using Varnolo.Core.Utilities;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Makes moves for a player whose time has run out. After a move that earns an extra turn, the player gets a moment to take over.
/// </summary>
/// <param name="submit">Submits a move.</param>
/// <param name="wait">Runs an action after some seconds.</param>
internal sealed class AutoPlayer(BoardFlow board, Action<BoardMove> submit, Action<float, Action> wait)
{
    private bool _isNeeded;

    /// <summary>Called when the player has moved themselves or their turn is over.</summary>
    public void Leave() => _isNeeded = false;

    public void Move(Player player)
    {
        _isNeeded = true;
        var stones = player.CountPits();
        int[] full = [.. Enumerable.Range(0, stones.Length).Where(pit => stones[pit] > 0)];
        submit(new(player.Id, full[ThreadSafeRandom.Range(0, full.Length)]));
    }

    /// <summary>Called when the player gets an extra turn.</summary>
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
