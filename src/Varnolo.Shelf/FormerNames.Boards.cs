using Varnolo.Boards.Stones.Actions;
using Varnolo.Boards;
using Varnolo.LegacyBoard.Flow;
using Varnolo.LegacyBoard;
using Varnolo.Match.Older.Sync;
using Varnolo.Match.Older;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo;

/// <summary>Former names of members that concern boards, for older code that still uses them.</summary>
internal static partial class FormerNames
{
    extension(SlotAgent slot)
    {
        public void ShowYNWAHint() => slot.StartBlinking();
        public void ResetYNWAHints() => slot.StopBlinking();
        public void ShowYNWAStoneHop() => slot.StartHopping();
        public void ResetYNWAStoneAnimations() => slot.StopStones();
    }

    extension(Standings standings)
    {
        public bool IsGameOverIfIncremented(Player player) => standings.WinsGameWithRound(player);
    }

    extension(IBoardState board)
    {
        public string? ActivePlayedId => board.ActivePlayerId;
    }
}
