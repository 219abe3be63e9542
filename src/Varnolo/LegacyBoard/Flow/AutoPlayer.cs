using Varnolo.Core.Utilities;
using Varnolo.Match.Older;

namespace Varnolo.LegacyBoard.Flow;

/// <summary>
/// Makes moves for a player whose time has run out. After a move that earns an extra turn, the player gets a moment to take over.
/// </summary>
internal sealed class AutoPlayer(BoardFlow flow, FlowScheduler scheduler)
{
    private bool _isActive;

    /// <summary>Stops making moves, because the player has moved themselves or their turn is over.</summary>
    public void Stop() => _isActive = false;

    public void Move(Player player)
    {
        _isActive = true;
        var stones = player.CountPits();
        int[] filledPits = [.. Enumerable.Range(0, stones.Length).Where(pit => stones[pit] > 0)];
        var pit = filledPits[ThreadSafeRandom.Range(0, filledPits.Length)];
        // Don't use the flow's SubmitMove, because that counts as the player's own move and would stop the automatic ones.
        flow.Exchange.Submit(new BoardMove(player.Id, pit));
    }

    /// <summary>Called when the player gets an extra turn.</summary>
    public void OnExtraTurn(Player player)
    {
        if (!_isActive) return;
        var turnNumber = flow.NumberOfTurns;
        var delay = flow.Terms!.AutoMoveDelay;
        scheduler.Wait(Random.Cosmetic(delay.Min, delay.Max), () =>
        {
            if (flow.IsTurn && turnNumber == flow.NumberOfTurns) Move(player);
        });
    }
}
