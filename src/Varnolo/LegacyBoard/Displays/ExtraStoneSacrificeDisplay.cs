using Varnolo.Boards.Stones;
using Varnolo.Boards.Stones.Actions;
using Varnolo.Match.Engine;

namespace Varnolo.LegacyBoard.Displays;

/// <summary>Once a round with stars is decided, bursts the stones in both stores that exceed the target. They still count towards the score.</summary>
internal sealed class ExtraStoneSacrificeDisplay
{
    private readonly Board _board;
    private readonly StoneEntityAgentPool _stones;
    private bool _hasStars;

    private ExtraStoneSacrificeDisplay(Board board, StoneEntityAgentPool stones)
    {
        _board = board;
        _stones = stones;
    }

    /// <summary>Adds this effect to a board.</summary>
    public static void AddTo(Board board, StoneEntityAgentPool stones)
    {
        var display = new ExtraStoneSacrificeDisplay(board, stones);
        board.OnGameStarted += parameters => display._hasStars = parameters.Stars.Enabled;
        board.Animator.OnRoundDecided += display.Sacrifice;
    }

    private void Sacrifice()
    {
        // Without a target, there are no surplus stones.
        var target = _board.Flow.Standings.Target;
        if (!_hasStars || target == 0) return;
        foreach (var store in new[] { BoardStateData.PlayerStore, BoardStateData.OpponentStore })
        {
            var slot = _board.Animator.Skin.GetSlotAgent(store);
            foreach (var stone in slot.GetAllStoneIds().Skip(target))
                _stones.GetAgent(stone)?.SetAction(new StoneDestroyAction(slot, StoneSpeedConfig.Standard));
        }
    }
}
