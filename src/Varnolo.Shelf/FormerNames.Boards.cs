using Varnolo.Boards;
using Varnolo.LegacyBoard.Flow;
using Varnolo.Match.Older.Sync;
using static Varnolo.Core.Utilities.CoreU;

namespace Varnolo;

/// <summary>Former names of members, so that older code still works. New code uses the members that these call.</summary>
internal static partial class FormerNames
{
    extension(SlotAgent slot)
    {
        public void ShowYNWAHint() => slot.StartBlinking();
        public void ResetYNWAHints() => slot.StopBlinking();
        public void ShowYNWAStoneHop() => slot.StartHopping();
        public void ResetYNWAStoneAnimations() => slot.StopStones();
    }

    extension(Standings standings) { public bool IsGameOverIfIncremented(Player player) => standings.WinsGameWithRound(player); }
    extension(IBoardState board) { public string? ActivePlayedId => board.ActivePlayerId; }
}
